#include "localserver/world/store.h"

#include <signal.h>
#include <sys/wait.h>

#include "tests/localserver/server_test.h"

namespace localserver {
namespace {

using engine::Files;

struct StoreTest : WorldTest {
  static void Count(World& world) { world.ladder.assign(3000, NewId(world)); }
  const std::filesystem::path file = folder / "world.bin";
};

// The child tells each change that it has flushed, and goes on writing until it is killed.
TEST_F(StoreTest, LoadsAfterBeingKilledAtAnyMoment) {
  for (int round = 0; round < 12; ++round) {
    int pipeEnds[2];
    ASSERT_EQ(pipe(pipeEnds), 0);
    const pid_t child = fork();
    if (child == 0) {
      Store store(file);
      store.Change(Count);
      store.Flush();
      const int64_t flushed = store.Read().lastId;
      if (write(pipeEnds[1], &flushed, sizeof flushed) < 0) _exit(1);
      while (true) store.Change(Count);
    }
    close(pipeEnds[1]);
    int64_t flushed = 0;
    EXPECT_GT(read(pipeEnds[0], &flushed, sizeof flushed), 0);
    close(pipeEnds[0]);
    usleep(round * 700);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const Store store(file);
    EXPECT_GE(store.Read().lastId, flushed);
    EXPECT_EQ(store.Read().ladder.at(2999), store.Read().lastId);
  }
}

TEST_F(StoreTest, WritesWithoutBeingAskedAgain) {
  Store store(file);
  store.Change(Count);
  for (int wait = 0; wait < 5000 && !std::filesystem::exists(file); ++wait) usleep(1000);
  EXPECT_EQ(Store(file).Read().lastId, 1);
}

TEST_F(StoreTest, KeepsAsideWhatItCannotRead) {
  Store(file).Change(Count);
  const std::string good = Files::Read(file).value();
  std::string flipped = good;
  flipped[flipped.size() / 2] ^= 1;
  Store(file).Change([](World& world) { world.version += 1; });
  int kept = 0;
  for (const std::string& bad : {Files::Read(file).value(), flipped, good.substr(0, 100), std::string()}) {
    Files::WriteWhole(file, bad);
    Store store(file);
    EXPECT_TRUE(store.WasDamaged());
    store.Change(Count);
    EXPECT_EQ(Files::Read(folder / fmt::format("world.damaged-{}", ++kept)), bad);
  }
  errors.entries.clear();
}

}  // namespace
}  // namespace localserver
