/*
 * Checks that the save objects of an account survive restarts, damaged files, a blocked write and
 * a killed process. VellSave::Init selects the account and writes out the objects of the previous
 * one, so switching to another account and back acts out a restart. An object's file has a name
 * fixed by the object's name, which is also stored inside under "__#Name#__". Values are kept as
 * strings and become numbers only when asked for.
 */
#include "core/save_store.h"

#include <sys/wait.h>

#include "tests/core/data_folder.h"

namespace core {
namespace {

using engine::Files;

class SaveStore : public DataFolder {
 protected:
  SaveStore() { VellSave::Init("somebody"); }
  // This runs before the base class destructor, so the objects are written out while the fixture's
  // folder is still in place.
  ~SaveStore() override { VellSave::Init("nobody"); }
  static std::filesystem::path FileOf(std::string_view name) { return VellSave::NamespacePath() / name; }
  static void Restart() {
    VellSave::Init("somebody else");
    VellSave::Init("somebody");
  }
};

TEST_F(SaveStore, ObjectsOutliveTheRun) {
  engine::LogCapture log;
  VellSaveObject& game = VellSave::GetSaveObj(VellSave::GAME_SAVE);
  const std::string text = "\"Anna\"\n\\ /城😀\x01~\x7F";
  game.SetString("城", text);
  game.SetInt("count", -12);
  game.SetFloat("share", 1.2f);
  VellSave::Save(VellSave::GAME_SAVE);
  EXPECT_EQ(Files::Read(FileOf("0021c012002f8eae")), R"({"__#Name#__":"Game","count":"-12","share":"1.2",)"
                                                     R"("\u57CE":"\"Anna\"\n\\ /\u57CE\uD83D\uDE00\u0001~\u007F"})");
  VellSave::GetSaveObj(VellSave::QUEST_SAVE);
  Restart();
  const VellSaveObject& read = VellSave::GetSaveObj(VellSave::GAME_SAVE);
  EXPECT_EQ(read.GetString("城"), text);
  EXPECT_EQ(read.GetInt("count"), -12);
  EXPECT_EQ(read.GetFloat("share"), 1.2f);
  EXPECT_EQ(read.GetInt("missing", 5), 5);
  EXPECT_TRUE(std::filesystem::exists(FileOf("90d8eff1cad5c62f")));  // "Quests", written at the change of accounts
  EXPECT_TRUE(log.entries.empty());
}

TEST_F(SaveStore, AccountsAreApart) {
  VellSave::SetInt("coins", 7);
  VellSave::Init("other");
  EXPECT_FALSE(VellSave::HasKey("coins"));
  VellSave::DeleteKey("coins");
  VellSave::SaveAll();
  // Neither HasKey nor DeleteKey creates the default object, so SaveAll has nothing to write for
  // this account.
  EXPECT_TRUE(Files::List(VellSave::NamespacePath()).empty());  // asking makes no object
  VellSave::Init("");
  EXPECT_EQ(VellSave::NamespacePath().filename(), "7de58d86-d166-44ee-8e11-1f83f6f92564");
  VellSave::Init("somebody");
  // No Save was called for "coins"; leaving the account stored it.
  EXPECT_EQ(VellSave::GetInt("coins"), 7);
  VellSave::DeleteKey("coins");
  EXPECT_EQ(VellSave::GetInt("coins", 1), 1);
}

TEST_F(SaveStore, DamagedFilesHarmNoOther) {
  engine::LogCapture log;
  VellSave::GetSaveObj("good").SetInt("n", 1);
  VellSave::GetSaveObj("").SetInt("n", 2);
  VellSave::SaveAll();
  // Cut short, a value that is no string, the wrong kind of root, and bytes that are not UTF-8,
  // once in a key.
  const char* damaged[] = {"{\"a\":\"1\"", "{\"a\":1}", "[]", "null", "\xFF\xFE", "{\"a\":{}}", "{\"\xC3\":\"\"}"};
  for (int i = 0; const char* text : damaged) Files::WriteWhole(FileOf(fmt::format("damaged{}", i++)), text);
  Files::WriteWhole(FileOf("deep"), std::string(100'000, '['));
  std::filesystem::create_directory(FileOf("folder"));
  Restart();
  // One message for each damaged text and one for "deep"; the folder is passed over silently.
  EXPECT_EQ(log.entries.size(), std::size(damaged) + 1);
  EXPECT_TRUE(log.Contains("Broken save object file: " + FileOf("damaged0").string()));
  EXPECT_EQ(VellSave::GetSaveObj("good").GetInt("n"), 1);
  EXPECT_EQ(VellSave::GetSaveObj("").GetInt("n"), 2);
  // A file that can't be read stays as it was, so its content is not lost.
  EXPECT_EQ(Files::Read(FileOf("damaged0")), damaged[0]);
}

TEST_F(SaveStore, TwoFilesOfOneNameCountAsNone) {
  engine::LogCapture log;
  VellSave::GetSaveObj("twice").SetInt("n", 1);
  VellSave::Save("twice");
  Files::WriteWhole(FileOf("copy"), R"({"__#Name#__":"twice","n":"2"})");
  Files::WriteWhole(FileOf("empty"), " ");
  Restart();
  // The two files that share a name and the blank one lead to a single message together.
  EXPECT_EQ(log.entries.size(), 1u);
  EXPECT_FALSE(VellSave::GetSaveObj("twice").HasKey("n"));
}

TEST_F(SaveStore, NumbersAreNumbers) {
  VellSaveObject& object = VellSave::GetSaveObj("numbers");
  // The whole text must be a decimal integer within 32 bits; 2147483648 is one too many. A value
  // that doesn't parse throws, unlike a missing key, which yields the default. Blanks around the
  // number and a plus sign are accepted.
  for (const char* text : {"", "12a", "2147483648", "1.5", "--1", "0x1"}) {
    object.SetString("n", text);
    EXPECT_THROW(object.GetInt("n"), std::runtime_error) << text;
  }
  object.SetString("n", " +12\n");
  EXPECT_EQ(object.GetInt("n"), 12);
  object.SetInt("n", INT32_MIN);
  EXPECT_EQ(object.GetString("n"), "-2147483648");
}

TEST_F(SaveStore, ClearingKeepsTheObjects) {
  for (const char* name : {"one", "two"}) VellSave::GetSaveObj(name).SetInt("n", 1);
  VellSave::ClearAllSave("one");
  EXPECT_FALSE(VellSave::GetSaveObj("one").HasKey("n"));
  EXPECT_TRUE(VellSave::GetSaveObj("two").HasKey("n"));
  VellSave::ClearAllSave("");
  Restart();
  // The cleared object still exists after the restart, with nothing but its name.
  EXPECT_EQ(VellSave::GetSaveObj("two").Serialize(), R"({"__#Name#__":"two"})");
}

TEST_F(SaveStore, AFullDiskLeavesTheOldFile) {
  engine::LogCapture log;
  VellSave::SetInt("n", 1);
  VellSave::Save();
  VellSave::SetInt("n", 2);
  std::filesystem::create_directory(mFolder / "LocalSave/unfinished");  // in the way of the next write
  // A save is first written to "unfinished", which a folder now blocks. Save logs the failure
  // instead of throwing, and the new value stays in memory.
  VellSave::Save();
  EXPECT_TRUE(log.Contains("cannot be written"));
  EXPECT_EQ(VellSave::GetInt("n"), 2);
  // Clears the way again for the write that the fixture's destructor causes.
  Files::Remove(mFolder / "LocalSave/unfinished");
}

// A process that does nothing but save is killed at any moment: what it leaves is one of its versions, whole.
TEST_F(SaveStore, AKillLeavesTheOldOrTheNewSave) {
  const std::string filler(200'000, 'x');
  // The version is stored on both sides of the long filler, as the sorted keys put "first" before
  // and "second" after "middle". A half-written file would show two different versions or a short
  // filler.
  auto write = [&](int version) {
    VellSaveObject& object = VellSave::GetSaveObj("versions");
    object.SetInt("first", version);
    object.SetString("middle", filler);
    object.SetInt("second", version);
    VellSave::Save("versions");
  };
  write(0);
  // Reads the file directly, since the writer's objects live in another process. Taking the first
  // file works because the account has just one object.
  auto stored = [&] {
    return VellSaveObject(Files::Read(FileOf(Files::List(VellSave::NamespacePath()).at(0))).value());
  };
  int last = 0;
  for (int round = 1; round <= 20; ++round) {
    pid_t writer = fork();
    if (writer == 0) {
      // The child never leaves this loop, so it can't run on into the rest of the test. Starting
      // at round * 1000000 keeps its versions above those of earlier rounds.
      for (int version = round * 1'000'000;; ++version) write(version);
    }
    for (int i = 0; i < 50'000 && stored().GetInt("first") == last; ++i) usleep(100);  // until the writer is at work
    // The delay grows from 0.2 to 4 milliseconds, so the kill strikes at a different moment each
    // round.
    usleep(200 * round);
    kill(writer, SIGKILL);
    // The writer must be gone before its file is judged.
    waitpid(writer, nullptr, 0);
    VellSaveObject left = stored();
    EXPECT_EQ(left.GetInt("first"), left.GetInt("second"));
    EXPECT_EQ(left.GetString("middle").size(), filler.size());
    EXPECT_GE(left.GetInt("first"), last);
    last = left.GetInt("first");
    EXPECT_EQ(Files::List(VellSave::NamespacePath()).size(), 1u);  // nothing unfinished among the objects
  }
  EXPECT_GT(last, 0);
}

TEST_F(DataFolder, HasOneHolderAtATime) {
  {
    const engine::FolderLock first(mFolder);
    EXPECT_FALSE(first.IsRefused());
    // The lock also holds against a second attempt from the same process, and it reports a refusal
    // instead of throwing or waiting.
    EXPECT_TRUE(engine::FolderLock(mFolder).IsRefused());
    EXPECT_TRUE(engine::FolderLock(mFolder).IsRefused()) << "a refused start does not release the first";
  }
  EXPECT_FALSE(engine::FolderLock(mFolder).IsRefused());
}

}  // namespace
}  // namespace core
