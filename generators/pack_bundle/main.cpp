// Packs a patch for the gateway to offer:
//
//   pack_bundle VERSION FOLDER FILE
//
// The folder mirrors resources/ ("IMG_AD/summer.png"). The program prints what the gateway's answer needs to say.
#include "core/asset_bundle.h"
#include "engine/base/files.h"

using core::AssetBundle;
using engine::Files;

static std::string Pack(const std::string& version, const std::filesystem::path& folder) {
  std::map<std::string, std::string> files = {{"Version", version}};
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    std::string name = "assets/resources/" + entry.path().lexically_relative(folder).generic_string();
    files[name] = Files::Read(entry.path()).value();
  }
  return AssetBundle::Write(files);
}

int main(int count, char** arguments) {
  if (count != 4) {
    fmt::print(stderr, "pack_bundle VERSION FOLDER FILE\n");
    return 2;
  }
  try {
    std::string bundle = Pack(arguments[1], arguments[2]);
    if (!Files::WriteWhole(arguments[3], bundle)) return 1;
    fmt::print("\"version\":\"{}\",\"size\":{},\"crc\":{}\n", arguments[1], bundle.size(),
               AssetBundle::Read(bundle)->Checksum());
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
