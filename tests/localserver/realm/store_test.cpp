// What the store finds on the disk after a kill, with a damaged file, and on a full disk.
#include "localserver/world/store.h"

#include <signal.h>
#include <sys/wait.h>

#include <random>

#include "tests/localserver/realm/random_calls.h"
#include "tests/localserver/realm/realm_test.h"
#include "tests/locked_file.h"
#include "tests/small_disk.h"

namespace localserver {
namespace {

using engine::Files;

// Count() makes one change and saves it, and Counted() opens the files anew, so it tells what the
// disk holds and not what an open store remembers. In a fresh folder lastId is the number of
// changes kept, which is why the tests compare it with plain numbers.
struct StoreTest : RealmTest {
  static void Count(Store& store) {
    // 3000 entries make the world too large for the SmallDisk(5000) of the tests below.
    store.Change([](World& world) { world.ladder.assign(3000, NewId(world)); });
    store.SaveNow();
  }
  void CountAfterAStart() const {
    Store store(file);
    Count(store);
  }
  int64_t Counted() const { return Store(file).Read().lastId; }

  // Saves take turns between the two, beginning with the twin in a new folder: after three changes
  // the twin holds 3 and the file 2.
  const std::filesystem::path file = folder / "world.bin", twin = folder / "world.twin";
  std::minstd_rand random{std::random_device()()};
};

// A child process makes random calls, one in each second of the server's time, while a thread saves. It reports the
// time of every call that has changed something and was answered, until it is killed. With --gtest_repeat=100 it is
// killed 500 times.
TEST_F(StoreTest, KeepsWhatWasAnsweredBeforeAKill) {
  Veteran();
  const std::string first = proto::Encode(realm.store.Read());
  Store store(file);
  // The veteran's world is copied into the file, because the child and the check after the kill
  // both start from there.
  store.Change([&](World& world) { proto::Decode(first, world); });
  store.SaveNow();
  const int64_t veteran = me;
  for (int round = 0; round < 5; ++round) {
    Pass(3600);
    int told[2];
    ASSERT_EQ(pipe(told), 0);
    const pid_t child = fork();
    if (child == 0) {
      // The realm is made after the fork, since a child inherits only the thread that called
      // fork() and a saving thread started earlier would be missing.
      Realm played(file);
      played.usesThreads = true;
      const auto draw = [&](size_t below) { return random() % below; };
      while (true) {
        // Each call gets a second of its own, so a reported time stands for exactly one call.
        Pass(1);
        const proto::Call& call = proto::QuillornProtocol::Calls[draw(proto::QuillornProtocol::Calls.size())];
        const auto request = call.request.make();
        RandomCalls(played.store.Read(), veteran, draw, false).Fill(call.request, request.get());
        const auto answer = played.Answer(veteran, call.tag, proto::Encode({call.request, request.get()}));
        // Whatever the call was, its answer is decoded as this one type, for only the error is
        // read from it.
        ShowedChapter::response outcome;
        proto::Decode(proto::Encode(answer), outcome);
        const int64_t time = Now();
        bool isSafe = false;
        played.Save([&](int refusal) { isSafe = refusal == None; });
        if (!played.store.IsSaving()) continue;
        // The loop waits for the save to end, because a time may be told only when its change is
        // on the disk, and the callback writes to isSafe, which lives for this round only.
        while (!played.store.Poll()) {
        }
        // A write this small enters a pipe whole or not at all, so the kill can't leave half a
        // time. _exit() keeps the child from running the parent's test cleanup.
        if (isSafe && !outcome.error && write(told[1], &time, sizeof time) < 0) _exit(1);
      }
    }
    // The parent must give up its own writing end, or the last read() below would wait forever
    // instead of returning 0.
    close(told[1]);
    int64_t last = 0;
    // This waits until the first change is reported, so there is something to check even if the
    // kill follows at once.
    EXPECT_GT(read(told[0], &last, sizeof last), 0);
    usleep(useconds_t(random() % 50'000));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    // What the child wrote before its death is still in the pipe. The final read() returns 0 and
    // leaves the latest time in last.
    while (read(told[0], &last, sizeof last) > 0) {
    }
    close(told[0]);
    // The child moved only its own copy of the clock, so the parent's is brought forward to the
    // last reported call.
    Pass(last - Now());
    Realm found(file);
    // It may be later than last: if the kill falls between the save of second 101 and its report,
    // last is 100 and the file holds 101.
    EXPECT_GE(found.FindAccount("veteran")->lastSeen, last);
    EXPECT_EQ(FaultOf(found.Snapshot(veteran)), "");
  }
}

TEST_F(StoreTest, ADamagedByteCostsOneChangeAtMost) {
  for (int i = 0; i < 3; ++i) CountAfterAStart();
  for (const auto& damaged : {file, twin}) {
    const std::string good = Files::Read(damaged).value();
    for (int i = 0; i < 200; ++i) {
      std::string bad = good;
      // One bit is flipped: if random() % 8 is 3, the mask is 1 << 3, which is 8.
      bad[random() % bad.size()] ^= char(1 << random() % 8);
      Files::WriteWhole(damaged, bad);
      // With the file damaged the twin still gives 3, and with the twin damaged the file gives 2.
      ASSERT_GE(Counted(), 2);
      ASSERT_FALSE(Store(file).WasDamaged());
    }
    // The good bytes return before the other one is damaged, since the promise holds for one bad
    // file at a time.
    Files::WriteWhole(damaged, good);
  }
  Files::WriteWhole(twin, "half a change");
  CountAfterAStart();  // goes on from the sound file
  // The twin held change 3, so the store falls back to 2 in the file and counts to 3 again.
  EXPECT_EQ(Counted(), 3);
}

TEST_F(StoreTest, KeepsAsideWhatItCannotUse) {
  for (int i = 0; i < 2; ++i) CountAfterAStart();
  {
    Store newer(file);
    // A version above the game's own makes this world unusable too, though its bytes are intact.
    // It is the third save, so it lands in the twin.
    newer.Change([](World& world) { world.version += 1; });
    newer.SaveNow();
  }
  const std::string other = Files::Read(twin).value();
  Files::WriteWhole(file, "");
  Store store(file);
  EXPECT_TRUE(store.WasDamaged());
  Count(store);
  // With neither of the two usable, counting starts over in a new world.
  EXPECT_EQ(Counted(), 1);
  EXPECT_EQ(Files::Read(folder / "world.damaged-1"), "");
  EXPECT_EQ(Files::Read(folder / "world.damaged-2"), other);

  for (const auto& huge : {file, twin, folder / "world.copy"}) {
    Files::WriteWhole(huge, "");
    // The cast is needed because 1 << 40 does not fit an int. The size is 2^40 bytes.
    std::filesystem::resize_file(huge, uintmax_t(1) << 40);  // takes no room, but would fill the memory
  }
  EXPECT_TRUE(Store(file).WasDamaged());
  EXPECT_FALSE(Store(file).HasOtherWorld());
  errors.entries.clear();
}

TEST_F(StoreTest, RefusesWhatItCannotSaveUntilItCan) {
  Store store(file);
  Count(store);
  {
    const SmallDisk disk(5000);
    for (int i = 0; i < 3; ++i) EXPECT_THROW(Count(store), Refused);
    // A refused change is undone in memory as well, so the store and the disk agree on 1. That is
    // why the next change that succeeds gets 2 and not 5.
    EXPECT_EQ(store.Read().lastId, 1);
    EXPECT_EQ(Counted(), 1);
  }
  EXPECT_EQ(errors.entries.size(), 1u) << "one line for all";
  errors.entries.clear();
  Count(store);
  EXPECT_EQ(Counted(), 2);
}

TEST_F(StoreTest, LeavesAnotherUsersFileAlone) {
  for (int i = 0; i < 2; ++i) CountAfterAStart();
  // The store is declared outside the block because it must outlive the lock and recover without
  // being opened again.
  std::optional<Store> store;
  {
    const LockedFile locked(twin);
    store.emplace(file);
    EXPECT_FALSE(store->WasDamaged());
    // The file with change 2 is readable, yet nothing is saved while the contents of the twin are
    // unknown.
    EXPECT_THROW(Count(*store), Refused);
    EXPECT_TRUE(errors.Contains("cannot be read"));
  }
  errors.entries.clear();
  Count(*store);
  EXPECT_EQ(store->Read().lastId, 3);
}

// A link to itself can't be opened. Reading the first bytes of this program's memory fails like a bad sector.
TEST_F(StoreTest, ADiskThatIsAwayForAWhileCostsNothing) {
  for (int i = 0; i < 2; ++i) CountAfterAStart();
  const std::filesystem::path away = folder / "away";
  for (const std::filesystem::path& target : {file, std::filesystem::path("/proc/self/mem")}) {
    std::filesystem::create_directory(away);
    for (const auto& good : {file, twin}) {
      std::filesystem::rename(good, away / good.filename());
      // With file as the target, the file points to itself and the twin points to the file, so
      // neither can be opened.
      std::filesystem::create_symlink(target, good);
    }
    Store store(file);
    EXPECT_FALSE(store.WasDamaged());
    EXPECT_THROW(Count(store), Refused);
    EXPECT_TRUE(errors.Contains("cannot be read"));
    // rename() replaces the link itself and does not follow it, so the real files are back in
    // place.
    for (const auto& good : {file, twin}) std::filesystem::rename(away / good.filename(), good);
    const int64_t before = Counted();
    Count(store);
    // The store that started without its files has to pick up their world before it changes
    // anything. Otherwise it would count from 1 and overwrite them.
    EXPECT_EQ(Counted(), before + 1);
  }
  errors.entries.clear();
}

// A game stands open on one machine, and somebody plays on another. A tool that synchronises both copies the files.
TEST_F(StoreTest, KeepsAsideWhatAnotherMachineWrote) {
  const std::filesystem::path there = folder / "there";
  const auto synchronise = [](const std::filesystem::path& from, const std::filesystem::path& to) {
    for (const char* name : {"world.bin", "world.twin"})
      std::filesystem::copy_file(from / name, to / name, std::filesystem::copy_options::overwrite_existing);
  };
  const auto others = [&] {
    std::vector<std::string> names = Files::List(folder);
    std::erase_if(names, [](const std::string& name) { return !name.starts_with("world.other-"); });
    return names;
  };
  for (int i = 0; i < 2; ++i) CountAfterAStart();
  Store open(file);
  EXPECT_FALSE(open.HasOtherWorld());
  // An odd and an even number of changes leave the other machine's newest world in different files
  // of the pair.
  for (const int changes : {1, 2, 5}) {
    std::filesystem::create_directories(there);
    synchronise(folder, there);
    int64_t counted = 0;
    for (int i = 0; i < changes; ++i) {
      Store other(there / "world.bin");
      // The 1000 tells the worlds apart: even when both machines reach the same lastId, their
      // ladders differ.
      other.Change([](World& world) { world.ladder.assign(3000, NewId(world) + 1000); });
      other.SaveNow();
      counted = other.Read().ladder[0];
    }
    synchronise(there, folder);
    {
      const SmallDisk disk(5000);  // without room to keep the other world, nothing takes its place
      EXPECT_THROW(Count(open), Refused);
      errors.entries.clear();
    }
    Count(open);
    EXPECT_EQ(Counted(), open.Read().lastId);
    ASSERT_THAT(others(), testing::Not(IsEmpty()));
    const std::filesystem::path restored = there / "restored.bin";
    std::filesystem::copy_file(folder / others().back(), restored);
    Store again(restored);
    EXPECT_EQ(again.Read().ladder[0], counted);
    Count(again);
    EXPECT_EQ(Store(restored).Read().lastId, again.Read().lastId);
    // The first save after restoring must go to a twin and leave the only copy untouched.
    // Comparing inside EXPECT_TRUE keeps a failure from printing both worlds.
    EXPECT_TRUE(Files::Read(restored) == Files::Read(folder / others().back())) << "a kill would have left nothing";
    // Without this the next round's copy_file() would throw, as restored.bin would already exist.
    std::filesystem::remove_all(there);
  }

  Store second(file);  // both write in the same folder
  for (int i = 0; i < 30; ++i) {
    // The two stores take turns, so each finds that the other has written since its own last save.
    Count(i % 2 ? open : second);
    EXPECT_EQ(Counted(), (i % 2 ? open : second).Read().lastId);
  }
  EXPECT_LE(others().size(), 2u) << "one an hour, and the hour may have turned";
  EXPECT_TRUE(Store(file).HasOtherWorld());
}

// Reading and writing the first bytes of this program's memory fails with the error of a bad sector.
TEST_F(StoreTest, TheTwinTakesOverFromABadSectorOrAFolder) {
  const auto breakFile = [](const std::filesystem::path& broken, bool isFolder) {
    std::filesystem::remove(broken);
    if (isFolder)
      std::filesystem::create_directory(broken);
    else
      std::filesystem::create_symlink("/proc/self/mem", broken);
  };
  for (const auto& broken : {file, twin}) {
    for (const bool isFolder : {false, true}) {
      SCOPED_TRACE(fmt::format("{} {}", broken.string(), isFolder));
      std::filesystem::remove_all(folder);
      for (int i = 0; i < 4; ++i) CountAfterAStart();
      breakFile(broken, isFolder);
      Store store(file);
      EXPECT_FALSE(store.WasDamaged());
      const int64_t counted = store.Read().lastId;
      // After four changes the file holds 4 and the twin 3, so losing either leaves at least 3.
      EXPECT_GE(counted, 3);
      // Two changes are made because saves alternate, and one of them would fall to the broken
      // place.
      for (int i = 0; i < 2; ++i) Count(store);
      EXPECT_EQ(Counted(), counted + 2);
    }
    Store store(file);
    breakFile(broken, false);  // while the game runs
    for (int i = 0; i < 2; ++i) Count(store);
    EXPECT_EQ(Counted(), store.Read().lastId);
  }
  errors.entries.clear();
}

// An older version of the game made the file. It kept only one.
TEST_F(StoreTest, TakesOverAnOlderWorld) {
  // The constructor of WorldTest deleted the folder, and copy_file() does not create it.
  std::filesystem::create_directories(folder);
  std::filesystem::copy_file(FIXTURES "/world.bin", file);
  Realm found(file);
  const int64_t anna = found.FindAccount("anna")->id;
  EXPECT_EQ(found.Snapshot(anna).name, "Marla");
  // Saving and opening again shows that the world survives being written by the present code, not
  // only being read.
  found.store.SaveNow();
  EXPECT_EQ(Realm(file).FindAccount("anna")->player->name, "Marla");
}

}  // namespace
}  // namespace localserver
