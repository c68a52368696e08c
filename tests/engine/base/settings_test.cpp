/*
 * Runs Settings against real files in a temporary directory. Settings and Files keep static state,
 * so each test begins by emptying the directory, pointing Files at it and calling Reload. The
 * tests then follow one path: Set changes the values in memory, Flush writes them to
 * settings.json, and Reload forgets the memory and reads the file again. Most of the tests spoil
 * one step of that path and check that a file Settings could not take in is kept.
 */
#include "engine/base/settings.h"

#include <gtest/gtest.h>
#include <limits.h>

#include <cstring>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "tests/locked_file.h"

namespace engine {
namespace {

struct SettingsTest : testing::Test {
  // The order matters: Reload reads from the directory that Files names at that moment, and with
  // the directory gone it starts with no values from the test before.
  void SetUp() override {
    std::filesystem::remove_all(dir);
    Files::SetDataDir(dir);
    Settings::Reload();
  }
  void TearDown() override { std::filesystem::remove_all(dir); }
  std::filesystem::path dir = std::filesystem::path(testing::TempDir()) / "settings_test";
};

TEST_F(SettingsTest, OutliveTheRunOnceWritten) {
  // The value is JSON itself, with quotes, a backslash escape, a line break and a three-byte UTF-8
  // character, so it survives only if writing and reading escape it exactly.
  const std::string accounts = "{\"a\":\"\\u0022\"}\n\xE5\xB0\x8F";
  Settings::Set("ACCOUNTS", accounts);
  Settings::Set("BGM", 0);
  Settings::Set("gone", 1);
  Settings::Remove("gone");
  Settings::Flush();
  Settings::Reload();
  EXPECT_EQ(Settings::Text("ACCOUNTS"), accounts);
  // The fallback 1 differs from the stored 0, so a lost value can't pass for a kept one.
  EXPECT_EQ(Settings::Number("BGM", 1), 0);
  EXPECT_EQ(Settings::Number("gone", 7), 7);
  EXPECT_EQ(Settings::Number("ACCOUNTS", 7), 7);  // its value is a text
  EXPECT_EQ(Settings::Text("BGM", "none"), "none");
}

TEST_F(SettingsTest, ADamagedFileIsKeptAsideAndReported) {
  LogCapture log;
  // One text is cut off, one is valid JSON but no object, and one is empty. Each round replaces
  // the file that the round before has flushed.
  for (const char* damaged : {"{\"ACCOUNT\": \"mar", "[1]", ""}) {
    Files::WriteWhole(dir / "settings.json", damaged);
    Settings::Reload();
    EXPECT_EQ(Settings::Text("ACCOUNT", "none"), "none");
    Settings::Set("ACCOUNT", "new");
    EXPECT_TRUE(Settings::Flush());
  }
  EXPECT_EQ(log.entries.size(), 3u);
  EXPECT_EQ(Files::Read(dir / "settings.damaged-1"), "{\"ACCOUNT\": \"mar");
  EXPECT_EQ(Files::Read(dir / "settings.damaged-2"), "[1]");
  Settings::Reload();
  EXPECT_EQ(Settings::Text("ACCOUNT"), "new");
}

// As after a start with sudo.
TEST_F(SettingsTest, AnotherUsersFileStaysAsItIs) {
  LogCapture log;
  const std::string theirs = "{\"LANGUAGE\": \"en\"}";
  Files::WriteWhole(dir / "settings.json", theirs);
  {
    const LockedFile file(dir / "settings.json");
    Settings::Reload();
    EXPECT_EQ(Settings::Text("LANGUAGE", "none"), "none");
    EXPECT_TRUE(log.Contains("settings.json cannot be read"));
    Settings::Set("LANGUAGE", "cn");
    // Flush has to refuse while the file is unreadable, or the new value alone would replace
    // settings that were never read.
    EXPECT_FALSE(Settings::Flush());
  }
  EXPECT_EQ(Files::Read(dir / "settings.json"), theirs);
  // A single entry means that no copy was set aside and no half-written file was left.
  EXPECT_EQ(Files::List(dir).size(), 1u);
}

// A link to itself can't be opened.
TEST_F(SettingsTest, AShareThatIsAwayForAMomentCostsNothing) {
  LogCapture log;
  const std::filesystem::path file = dir / "settings.json", away = dir / "away";
  const std::string before = "{\"LANGUAGE\": \"en\"}";
  Files::WriteWhole(away, before);
  std::filesystem::create_symlink(file, file);
  Settings::Reload();
  EXPECT_EQ(Settings::Text("LANGUAGE", "none"), "none");
  EXPECT_TRUE(Files::writeError) << "the title tells the player";
  // The rename replaces the link, so the file is readable from here on. Flush must refuse all the
  // same, because the values in memory never included what it holds.
  std::filesystem::rename(away, file);
  Settings::Set("LANGUAGE", "cn");
  EXPECT_FALSE(Settings::Flush());
  EXPECT_EQ(Files::Read(file), before);
  EXPECT_EQ(Files::List(dir).size(), 1u);
}

// In a path of this length the file can be read and replaced, but the name for a damaged one is too long.
TEST_F(SettingsTest, WhatCannotBeKeptAsideIsNotOverwritten) {
  LogCapture log;
  const size_t length = PATH_MAX - std::strlen("/settings.damaged-1");
  std::filesystem::path deep = dir;
  while (deep.native().size() + 200 < length) deep /= std::string(100, 'x');
  // The loop stops with 100 to 200 characters to go, so after the separator this last name has at
  // most 199, below the usual limit of 255 for one name.
  deep /= std::string(length - deep.native().size() - 1, 'x');
  Files::SetDataDir(deep);
  ASSERT_TRUE(Files::WriteWhole(deep / "settings.json", "{\"LANG"));
  Settings::Reload();
  Settings::Set("LANGUAGE", "cn");
  EXPECT_TRUE(Files::writeError) << "the title tells the player";
  EXPECT_FALSE(Settings::Flush());
  EXPECT_EQ(Files::Read(deep / "settings.json"), "{\"LANG");
}

TEST_F(SettingsTest, WhatCannotBeWrittenIsTriedAgain) {
  LogCapture log;
  Settings::Set("LANGUAGE", "en");
  // Directories can't be created below /proc, not even by root, so this write fails for any user.
  Files::SetDataDir("/proc/nowhere");
  EXPECT_FALSE(Settings::Flush());
  Files::SetDataDir(dir);
  // Nothing is set in between, so the failed Flush must have left the change marked as unwritten.
  EXPECT_TRUE(Settings::Flush());
  Settings::Reload();
  EXPECT_EQ(Settings::Text("LANGUAGE"), "en");
}

}  // namespace
}  // namespace engine
