#include "core/asset_bundle.h"

#include <bit>
#include <boost/crc.hpp>
#include <cstring>

#include "engine/base/files.h"
#include "engine/base/resources.h"

namespace core {

using engine::Files;

namespace {

constexpr std::string_view Mark = "BNDL";
constexpr std::string_view VERSION_FILE = "Version";

std::filesystem::path StoredFile() { return Files::DataDir() / "PATCH"; }

std::string LowerCase(std::string_view name) {
  std::string lower(name);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return lower;
}

std::uint32_t Crc32(std::string_view bytes) {
  boost::crc_32_type crc;
  crc.process_bytes(bytes.data(), bytes.size());
  return crc.checksum();
}

static_assert(std::endian::native == std::endian::little);

void Append(std::string& out, std::uint32_t number) {
  out.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// Takes parts off the front of bytes that may be anything.
struct Parts {
  std::string_view left;
  bool isWhole = true;  // false once a part reached beyond the end; parts are empty then

  std::string_view Take(std::size_t count) {
    isWhole = isWhole && count <= left.size();
    std::string_view part = left.substr(0, isWhole ? count : 0);
    left.remove_prefix(part.size());
    return part;
  }
  std::uint32_t TakeNumber() {
    std::uint32_t number = 0;
    std::string_view bytes = Take(sizeof number);
    std::memcpy(&number, bytes.data(), bytes.size());
    return number;
  }
  std::string_view TakeText() { return Take(TakeNumber()); }
};

}  // namespace

std::optional<AssetBundle> AssetBundle::Read(std::string_view bytes) {
  AssetBundle bundle;
  Parts parts{bytes};
  if (parts.Take(Mark.size()) != Mark) return {};
  bundle.mChecksum = parts.TakeNumber();
  if (!parts.isWhole || Crc32(parts.left) != bundle.mChecksum) return {};
  while (parts.isWhole && !parts.left.empty()) {
    std::string_view name = parts.TakeText();
    bundle.mFiles.try_emplace(LowerCase(name), parts.TakeText());
  }
  return parts.isWhole ? std::optional(std::move(bundle)) : std::nullopt;
}

std::string AssetBundle::Write(const std::map<std::string, std::string>& files) {
  std::string content;
  for (const auto& file : files) {
    for (const std::string& text : {file.first, file.second}) {
      Append(content, static_cast<std::uint32_t>(text.size()));
      content += text;
    }
  }
  std::string bytes(Mark);
  Append(bytes, Crc32(content));
  return bytes + content;
}

const std::string* AssetBundle::Find(std::string_view name) const {
  auto file = mFiles.find(LowerCase(name));
  return file == mFiles.end() ? nullptr : &file->second;
}

void AssetBundleMgr::Init() {
  if (std::optional<std::string> bytes = Files::Read(StoredFile())) mBundle = AssetBundle::Read(*bytes);
}

const std::string* AssetBundleMgr::Load(std::string_view name) { return mBundle ? mBundle->Find(name) : nullptr; }

std::string AssetBundleMgr::GetLocalVersion() { return engine::Resources::Text(VERSION_FILE).value_or(""); }

std::string AssetBundleMgr::GetCachedVersion() {
  const std::string* version = Load(VERSION_FILE);
  return version ? *version : "";
}

void AssetBundleMgr::CheckExpire(std::string_view serverVersion) {
  if (!mBundle) return;
  std::string cached = GetCachedVersion();
  if (serverVersion == cached && cached > GetLocalVersion()) return;
  mBundle.reset();
  Files::Remove(StoredFile());
}

AssetBundleMgr::SaveError AssetBundleMgr::Save(std::string_view bytes, std::uint32_t crc) {
  mBundle = AssetBundle::Read(bytes);
  if (mBundle && mBundle->Checksum() != crc) mBundle.reset();
  if (!mBundle) return SaveError::CrcFail;
  return Files::WriteWhole(StoredFile(), bytes) ? SaveError::None : SaveError::SaveFail;
}

}  // namespace core
