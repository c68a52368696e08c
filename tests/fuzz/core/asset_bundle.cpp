// Bytes behind a right checksum are refused, or hold whole files.
#include "core/asset_bundle.h"

#include <boost/crc.hpp>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  boost::crc_32_type crc;
  crc.process_bytes(data, size);
  std::uint32_t checksum = crc.checksum();
  // The sum is computed here because random bytes would hardly ever carry a matching one, and Read
  // would stop there.
  std::string bytes = "BNDL";
  bytes.append(reinterpret_cast<const char*>(&checksum), sizeof checksum)
      .append(reinterpret_cast<const char*>(data), size);
  if (auto bundle = core::AssetBundle::Read(bytes)) {
    const std::string* version = bundle->Find("Version");
    // A file cut from the input cannot be longer than it.
    if (version && version->size() > size) std::abort();
  }
  return 0;
}
