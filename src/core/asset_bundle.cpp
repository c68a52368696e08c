/*
 * Packs, checks and looks up patch bundles, and keeps the current one in memory and on the device.
 * Init() loads the stored file and hooks the bundle into the engine's resources; CheckExpire() may
 * then drop it and Save() may replace it. Lookups go through Load(), which finds nothing while no
 * bundle is held.
 */
#include "core/asset_bundle.h"

#include <boost/crc.hpp>

#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"
#include "engine/base/strings.h"

namespace core {

using engine::Files;

namespace {

constexpr std::string_view Mark = "BNDL";
constexpr std::string_view VERSION_FILE = "Version";

std::filesystem::path StoredFile() { return Files::DataDir() / "PATCH"; }

std::uint32_t Crc32(std::string_view bytes) {
  boost::crc_32_type crc;
  crc.process_bytes(bytes.data(), bytes.size());
  return crc.checksum();
}

}  // namespace

std::optional<AssetBundle> AssetBundle::Read(std::string_view bytes) try {
  AssetBundle bundle;
  engine::ByteReader in(bytes);
  if (in.Bytes(Mark.size()) != Mark) return {};
  bundle.mChecksum = in.Number<std::uint32_t>();
  // Checked before any entry is read, so damaged content is not parsed.
  if (Crc32(in.Left()) != bundle.mChecksum) return {};
  while (!in.Left().empty()) {
    // Read in its own statement, as the order of two reads within one call's arguments would be
    // unspecified. If names differ only in case, the first entry wins.
    std::string name = engine::LowerCase(in.Text());
    bundle.mFiles.try_emplace(std::move(name), in.Text());
  }
  return bundle;
} catch (const std::runtime_error&) {
  return {};
}

std::string AssetBundle::Write(const std::map<std::string, std::string>& files) {
  std::string content;
  for (const auto& [name, text] : files) {
    engine::PutText(content, name);
    engine::PutText(content, text);
  }
  std::string bytes(Mark);
  engine::PutNumber(bytes, Crc32(content));
  return bytes + content;
}

const std::string* AssetBundle::Find(std::string_view name) const {
  auto file = mFiles.find(engine::LowerCase(name));
  return file == mFiles.end() ? nullptr : &file->second;
}

void AssetBundleMgr::Init() {
  // Looks at the bundle anew on each call, so a later Save() or CheckExpire() takes effect without
  // another Init().
  engine::Resources::patched = [](std::string_view file) { return Load("assets/resources/" + std::string(file)); };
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
  // A bundle of the program's own version goes too: with 1.0.2 shipped, cached and offered, the
  // second test fails.
  if (serverVersion == cached && cached > GetLocalVersion()) return;
  mBundle.reset();
  Files::Remove(StoredFile());
}

AssetBundleMgr::SaveError AssetBundleMgr::Save(std::string_view bytes, std::uint32_t crc) {
  mBundle = AssetBundle::Read(bytes);
  // `crc` must equal the number in the header, which covers the entries and not the whole
  // download.
  if (mBundle && mBundle->Checksum() != crc) mBundle.reset();
  if (!mBundle) return SaveError::CrcFail;
  return Files::WriteWhole(StoredFile(), bytes) ? SaveError::None : SaveError::SaveFail;
}

}  // namespace core
