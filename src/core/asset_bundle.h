#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace core {

// Several files packed into one, found by name in any letter case. Numbers have 32 bits, little-endian:
//
//   "BNDL", CRC-32 of the rest, then for each file: length of its name, name, length of its content, content
class AssetBundle {
 public:
  // None unless the bytes are a whole, undamaged bundle.
  static std::optional<AssetBundle> Read(std::string_view bytes);
  static std::string Write(const std::map<std::string, std::string>& files);

  const std::string* Find(std::string_view name) const;  // null when there is none
  std::uint32_t Checksum() const { return mChecksum; }

 private:
  std::map<std::string, std::string, std::less<>> mFiles;  // names in lower case
  std::uint32_t mChecksum = 0;
};

// The patch: a bundle downloaded at start-up and kept on the device, whose files replace those that the program was
// shipped with. Callers that can be patched ask here first, by names like "assets/resources/CsvBin/Heroes.bytes".
// generators/pack_bundle makes such bundles.
struct AssetBundleMgr {
  enum class SaveError { None, CrcFail, SaveFail };

  static void Init();  // loads the stored bundle, unless it is damaged

  static const std::string* Load(std::string_view name);  // null when there is none; valid until the bundle changes
  static bool ContainsFile(std::string_view name) { return Load(name) != nullptr; }

  // Versions are compared as texts, so 1.0.10 comes before 1.0.9. Both are empty when there is none.
  static std::string GetLocalVersion();   // what the program was shipped with
  static std::string GetCachedVersion();  // of the bundle

  // Drops the bundle and its file unless it has exactly the version that the server offers and is newer than the
  // program's own.
  static void CheckExpire(std::string_view serverVersion);
  // Switches to a downloaded bundle and stores it. After CrcFail no bundle is in use and the stored file is unchanged;
  // after SaveFail the new bundle is used until the program ends.
  static SaveError Save(std::string_view bytes, std::uint32_t crc);

 private:
  static inline std::optional<AssetBundle> mBundle;
};

}  // namespace core
