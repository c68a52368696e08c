/*
 * Checks that files are written whole or not at all, that failed writes are reported, and that
 * names can't leave their root. The tests work in a temporary folder that is emptied before and
 * after each one. Failure state and resource roots are shared by the whole program, so tests that
 * change them put them right at the end.
 */
#include "engine/base/files.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "tests/small_disk.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using namespace std::string_literals;

struct FilesTest : testing::Test {
  fs::path dir = fs::path(testing::TempDir()) / "files_test";
  void SetUp() override { fs::remove_all(dir); }
  void TearDown() override { fs::remove_all(dir); }
};

TEST_F(FilesTest, AFileIsReplacedWholeOrStaysAsItWas) {
  // The s suffix keeps the zero byte, where a plain literal would end the string.
  const std::string first = "one\0two"s, second(100'000, 'x');
  EXPECT_TRUE(Files::WriteWhole(dir / "saves" / "a", first));
  EXPECT_EQ(Files::Read(dir / "saves" / "a"), first);
  EXPECT_TRUE(Files::WriteWhole(dir / "saves" / "a", second));
  EXPECT_EQ(Files::Read(dir / "saves" / "a"), second);
  EXPECT_EQ(Files::List(dir / "saves"), std::vector<std::string>{"a"});

  LogCapture log;
  // A folder with content can't be replaced by a file, so this write must fail and leave nothing
  // behind.
  fs::create_directories(dir / "taken" / "inside");
  EXPECT_FALSE(Files::WriteWhole(dir / "taken", "text"));
  EXPECT_TRUE(log.Contains("taken"));
  EXPECT_EQ(Files::List(dir), (std::vector<std::string>{"saves", "taken"}));
  EXPECT_EQ(Files::Read(dir / "taken"), std::nullopt);
  EXPECT_EQ(Files::Read(dir / "none"), std::nullopt);
}

TEST_F(FilesTest, SaysOnceThatNothingCanBeWritten) {
  LogCapture log;
  Referable owner;
  std::vector<bool> told;
  Files::writeFailed.Add(&owner, [&] { told.push_back(Files::IsDiskFull(Files::writeError)); });
  const int before = Files::failedWrites;
  Files::WriteWhole(dir / "a", "first");
  {
    const SmallDisk disk(1000);
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(Files::WriteWhole(dir / "a", std::string(2000, 'x')));
  }
  EXPECT_EQ(Files::Read(dir / "a"), "first");
  // Two writes failed, but only the first of a series is told. A successful write starts a new
  // series.
  EXPECT_EQ(told, std::vector<bool>{true});
  EXPECT_EQ(Files::failedWrites, before + 2);
  EXPECT_TRUE(Files::WriteWhole(dir / "a", "second"));
  EXPECT_FALSE(Files::WriteWhole(dir / "a" / "b", "not a folder"));
  EXPECT_EQ(told, (std::vector<bool>{true, false}));
  // Ends the series of failures, so the next first failure is told again.
  Files::WriteWhole(dir / "a", "third");
}

TEST_F(FilesTest, NamesNeverLeadOutOfTheirRoot) {
  for (const std::string& bad : {""s, "/etc/passwd"s, ".."s, "../a"s, "a/../../b"s, "a/.."s, "a\0b"s})
    EXPECT_EQ(Files::Below("/root", bad), std::nullopt) << bad;
  EXPECT_EQ(Files::Below("/root", "a/b..c"), fs::path("/root/a/b..c"));
}

TEST_F(FilesTest, ResourcesComeFromTheFirstRootThatHasTheirKind) {
  const auto roots = std::exchange(Resources::Roots(), {dir / "own", dir / "made"});
  Files::WriteWhole(dir / "own/SFX/Knock.txt", "a text");
  Files::WriteWhole(dir / "made/SFX/Knock.wav", "a sound");
  Files::WriteWhole(dir / "made/SFX/Knock.txt", "hidden by the other root");
  Files::WriteWhole(dir / "secret.txt", "");
  EXPECT_EQ(Resources::Text("SFX/Knock"), "a text");
  // The first root has this name only as a text, so the search goes on to the second.
  EXPECT_EQ(Resources::Find("SFX/Knock", Resources::Kind::Sound), dir / "made/SFX/Knock.wav");
  EXPECT_EQ(Resources::Find("SFX/Knock", Resources::Kind::Picture), std::nullopt);
  for (const char* none : {"SFX/knock", "SFX", "../secret", "SFX/Knock.txt", ""})
    EXPECT_EQ(Resources::Text(none), std::nullopt);
  EXPECT_EQ(Resources::List("SFX", Resources::Kind::Text), std::vector<std::string>{"SFX/Knock"});
  Resources::Roots() = roots;
}

}  // namespace
}  // namespace engine
