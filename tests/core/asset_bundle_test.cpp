/*
 * Checks how a downloaded patch is stored, found again at the next start, dropped when it no
 * longer fits, and refused when damaged. AssetBundleMgr keeps its state in static members, so the
 * tests play a restart by calling Init() again, which reads the file PATCH from the data folder.
 * Save() stores bytes after comparing their checksum, and CheckExpire() decides whether the patch
 * stays. The last test runs the packing program and expects the very bytes that
 * AssetBundle::Write() gives.
 */
#include "core/asset_bundle.h"

#include "tests/core/data_folder.h"

namespace core {
namespace {

using engine::Files;
using SaveError = AssetBundleMgr::SaveError;

class Patch : public DataFolder {
 protected:
  // DataFolder's constructor has already run, so mFolder is in use as data folder. With this root
  // the built-in version is the one that SetBuiltIn() writes; DataFolder puts the old roots back.
  Patch() { engine::Resources::Roots() = {mFolder / "resources"}; }
  ~Patch() override { AssetBundleMgr::Save("", 0); }  // removes the patch for the next test
  void SetBuiltIn(std::string_view version) const { Files::WriteWhole(mFolder / "resources/Version.txt", version); }
  static std::string Bundle(const std::string& version) {
    return AssetBundle::Write({{"Version", version}, {"assets/resources/IMG_AD/Summer.png", "picture"}});
  }
  // Passes the checksum that the bytes really have, so a failure here has another cause than the
  // checksum. Tests of a wrong one call AssetBundleMgr::Save() directly.
  static SaveError Save(const std::string& bytes) {
    std::optional<AssetBundle> bundle = AssetBundle::Read(bytes);
    return AssetBundleMgr::Save(bytes, bundle ? bundle->Checksum() : 0);
  }
  bool IsStored() const { return std::filesystem::exists(mFolder / "PATCH"); }
};

TEST_F(Patch, ServesFilesAfterTheNextStartToo) {
  AssetBundleMgr::Init();
  AssetBundleMgr::CheckExpire("1.2");
  EXPECT_FALSE(AssetBundleMgr::ContainsFile("Version"));
  EXPECT_EQ(AssetBundleMgr::GetCachedVersion(), "");
  EXPECT_EQ(AssetBundleMgr::GetLocalVersion(), "");

  EXPECT_EQ(Save(Bundle("1.2")), SaveError::None);
  AssetBundleMgr::Init();
  EXPECT_EQ(AssetBundleMgr::GetCachedVersion(), "1.2");
  // Upper and lower case make no difference in names, but the full path does: without
  // "assets/resources/" the same picture is not found.
  ASSERT_TRUE(AssetBundleMgr::ContainsFile("Assets/Resources/IMG_AD/summer.png"));
  EXPECT_EQ(*AssetBundleMgr::Load("assets/resources/IMG_AD/Summer.png"), "picture");
  EXPECT_EQ(AssetBundleMgr::Load("IMG_AD/Summer.png"), nullptr);
}

TEST_F(Patch, StaysOnlyWhenTheServerOffersItAndItIsNewer) {
  const struct {
    const char *builtIn, *cached, *server;
    bool stays;
  } cases[] = {
      {"1.1", "1.2", "1.2", true},          {"1.1", "1.2", "1.3", false},   {"1.1", "1.2", "", false},
      {"1.2", "1.2", "1.2", false},         {"1.1", "1.2\n", "1.2", false}, {"1.0.9", "1.0.10", "1.0.10", false},
      {"1.0.09", "1.0.10", "1.0.10", true},
  };
  // The patch stays if its version equals the server's to the letter and comes after the built-in
  // one in the order of texts. So 1.0.10 loses against 1.0.9, since '1' sorts before '9', but wins
  // against 1.0.09, since '1' sorts after '0'.
  for (auto [builtIn, cached, server, stays] : cases) {
    SetBuiltIn(builtIn);
    ASSERT_EQ(Save(Bundle(cached)), SaveError::None);
    AssetBundleMgr::CheckExpire(server);
    EXPECT_EQ(AssetBundleMgr::ContainsFile("Version"), stays) << cached << " for " << server;
    EXPECT_EQ(IsStored(), stays);
  }
}

TEST_F(Patch, AFailedDownloadKeepsTheStoredFile) {
  ExpectError("cannot be written");
  ASSERT_EQ(Save(Bundle("1.2")), SaveError::None);
  EXPECT_EQ(AssetBundleMgr::Save(Bundle("1.3"), 12345), SaveError::CrcFail);
  // The refused download leaves no patch in memory, while the file of 1.2 is untouched and comes
  // back with Init().
  EXPECT_EQ(AssetBundleMgr::GetCachedVersion(), "");
  AssetBundleMgr::Init();
  EXPECT_EQ(AssetBundleMgr::GetCachedVersion(), "1.2");

  // No folder can be made under /proc, so writing fails. The patch is nevertheless in use until
  // the program ends.
  Files::SetDataDir("/proc/nowhere");
  EXPECT_EQ(Save(Bundle("1.3")), SaveError::SaveFail);
  EXPECT_EQ(AssetBundleMgr::GetCachedVersion(), "1.3");
}

TEST_F(Patch, ADamagedFileIsNoBundle) {
  const std::string good = Bundle("1.2");
  // Tries every shorter beginning, the empty one included, and a changed bit in every single byte.
  for (std::size_t length = 0; length < good.size(); ++length) {
    EXPECT_FALSE(AssetBundle::Read(good.substr(0, length)));
    std::string flipped = good;
    flipped[length] ^= 1;
    EXPECT_FALSE(AssetBundle::Read(flipped));
  }
  Files::WriteWhole(mFolder / "PATCH", good.substr(1));
  AssetBundleMgr::Init();
  EXPECT_FALSE(AssetBundleMgr::ContainsFile("Version"));

  // Lengths are checked although the checksum is right.
  EXPECT_FALSE(AssetBundle::Read("BNDL" + std::string(8, '\xFF')));
}

TEST_F(Patch, ThePackerMirrorsAFolder) {
  // Holds no Version file: the packer adds that entry from its argument and puts
  // "assets/resources/" before the paths.
  Files::WriteWhole(mFolder / "patch/IMG_AD/Summer.png", "picture");
  std::string command =
      fmt::format("'{}' 1.2 '{}' '{}'", PACK_BUNDLE, (mFolder / "patch").string(), (mFolder / "file").string());
  FILE* output = popen(command.c_str(), "r");
  char line[200] = "";
  EXPECT_TRUE(fgets(line, sizeof line, output));
  // Waits for the packer to end, so the file is complete before the next line reads it.
  EXPECT_EQ(pclose(output), 0);
  EXPECT_EQ(Files::Read(mFolder / "file"), Bundle("1.2"));
  std::string answer = fmt::format("\"version\":\"1.2\",\"size\":{},\"crc\":{}\n", Bundle("1.2").size(),
                                   AssetBundle::Read(Bundle("1.2"))->Checksum());
  EXPECT_EQ(line, answer);
}

}  // namespace
}  // namespace core
