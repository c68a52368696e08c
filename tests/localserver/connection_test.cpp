// Logging in, and everything that can happen to a connection.
#include <fcntl.h>
#include <sys/stat.h>

#include "data/tables/texts_server.h"
#include "data/tables/texts_system.h"
#include "localserver/realm.h"
#include "net/dev_client.h"
#include "proto/battles.sproto.h"
#include "proto/heroes.sproto.h"
#include "proto/quests.sproto.h"
#include "tests/localserver/server_test.h"
#include "tests/locked_file.h"
#include "tests/small_disk.h"

namespace localserver {
namespace {

using namespace QuillornSprotoType;
using net::Errors;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Runs a client against a server in the same process, through logins, broken connections, full
// disks, crowds and the turn of the day. Greet makes a call that the server counts, its outcome
// lands in told, and Told hands the list over and empties it, so a check sees only what came since
// the last one. Tests set faults or take the files away, greet, and compare the count with the
// calls that should have happened. Where errors are expected, they clear errors.entries or call
// Seen before they go on.
struct ConnectionTest : ServerTest {
  // Sends a call whose answer tells how many of its kind there have been, so that a lost or doubled one shows.
  void Greet() {
    client->Send<HomeClaimPromotePlayerReward>(
        {}, engine::Unowned([this](const auto& response) {
          // The unary plus makes a plain number of the field, as the minus does for the code, so
          // both branches have one type.
          told.push_back(response.HasError() ? -response.error->code : +response.claimPromotePlayerRewardCount);
        }),
        engine::Unowned([this] { told.push_back(0); }));
    Play();
  }
  std::vector<int64_t> Told() { return std::exchange(told, {}); }
  std::vector<int64_t> told;  // the numbers in the answers; 0 when a call has failed, and minus the error's code
};

TEST_F(ConnectionTest, KnowsAccountsByTheirPassword) {
  Connect();
  EXPECT_EQ(LogIn().error->code, Errors::PLAYER_NOT_EXISTS);
  EXPECT_EQ(Begin("secret")->level, 1);
  EXPECT_EQ(Ask<PlayerCreate>({.accountId = "anna"}).error->code, Errors::PLAYER_EXISTS);
  // A wrong password gets the same code as an account that does not exist, so the answer does not
  // tell which of the two it was.
  EXPECT_EQ(LogIn("wrong").error->code, Errors::PLAYER_NOT_EXISTS);
  EXPECT_EQ(LogIn().error->code, Errors::PLAYER_NOT_EXISTS);
  EXPECT_EQ(Ask<PlayerLogin>({.accountId = "bob"}).error->code, Errors::CLIENT_ERROR);  // the handshake said anna
  EXPECT_EQ(LogIn("secret").player->level, 1);
}

TEST_F(ConnectionTest, KeepsAccountsInAFile) {
  Begin("secret");
  Do<PlayerChangeName>({.name = "Marla"});
  // The old server has to go first. The assignment alone would build the new one on the same
  // folder while the old one still lived.
  server.reset();
  server = std::make_unique<Server>(folder);
  std::string bytes;
  // Both files are searched as one text: the name may stand in either, and the password must stand
  // in neither.
  for (const char* file : {"world.bin", "world.twin"}) bytes += engine::Files::Read(folder / file).value();
  EXPECT_THAT(bytes, HasSubstr("Marla"));
  EXPECT_THAT(bytes, Not(HasSubstr("secret")));
  client->SetServerAddress("127.0.0.1", server->game.Port());
  Connect();
  const auto me = LogIn("secret").player;
  EXPECT_EQ(me->name, "Marla");
  EXPECT_EQ(me->heroes.size(), 1u);
}

TEST_F(ConnectionTest, KnowsThePasswordOnceTheSaveIsUnlocked) {
  Begin("secret");
  server.reset();
  {
    // The lock lasts to the end of this block, and the server starts under it. It is not started
    // again afterwards, so the second login shows that the same server reads the save once it can.
    const LockedFile locked(folder / "world.twin");
    server = std::make_unique<Server>(folder);
    client->SetServerAddress("127.0.0.1", server->game.Port());
    Connect();
    EXPECT_EQ(LogIn("secret").error->msg, data::Loc::Str(data::ERId::LOC_SAVE_UNREADABLE));
  }
  errors.entries.clear();
  EXPECT_FALSE(LogIn("secret").HasError());
}

TEST_F(ConnectionTest, MakesThePasswordsKeyBesideTheFrames) {
  Begin("secret");
  server->game.GetRealm().usesThreads = true;
  // Any other call is answered within four frames. On a busy machine the password's key may be ready as soon, so there
  // are several tries.
  int frames = 0;
  // The loop stops at the first try that took more than four frames, and frames keeps that number
  // for the check below. An answer after seven frames leaves 7 and ends it; twenty quick answers
  // leave 4 or less, and the test fails.
  for (int tries = 0; tries < 20 && frames <= 4; ++tries) {
    std::optional<bool> isIn;
    client->SendAsync<PlayerLogin>(
        {.accountId = "anna", .password = "secret"},
        engine::Unowned([&](const auto* response, auto) { isIn = response && !response->HasError(); }));
    // isIn stays empty until the callback runs, so this counts the frames up to the answer. A
    // missing response sets it to false, which ends the loop too.
    for (frames = 0; !isIn; ++frames) Play(1, 0);
    EXPECT_TRUE(*isIn);
  }
  EXPECT_GT(frames, 4);
}

// The files are pipes here: whoever writes into one waits until somebody opens its other end, and then fails.
TEST_F(ConnectionTest, FramesGoOnWhileTheDiskWorks) {
  Begin();
  Greet();
  EXPECT_THAT(Told(), ElementsAre(1));
  const std::filesystem::path files[] = {folder / "world.bin", folder / "world.twin"};
  for (const auto& file : files) {
    // The real files are kept under another name, to be put back once the pipes have done their
    // work.
    std::filesystem::rename(file, file.string() + ".kept");
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
  }
  server->game.GetRealm().usesThreads = true;
  Greet();
  // Play has returned although nobody reads the pipes, and the call has neither been answered nor
  // failed.
  EXPECT_THAT(Told(), IsEmpty());
  // With O_NONBLOCK a pipe opens for reading at once, without waiting for a writer, and reading an
  // empty one returns instead of blocking. So the loop below can empty both in turn and still get
  // to Play. Opening them is also what lets a waiting writer go on.
  const int ends[] = {open(files[0].c_str(), O_RDONLY | O_NONBLOCK), open(files[1].c_str(), O_RDONLY | O_NONBLOCK)};
  for (char taken[4096]; told.empty(); Play(1, 0))
    for (const int end : ends)
      while (read(end, taken, sizeof taken) > 0) continue;
  EXPECT_THAT(Told(), ElementsAre(-Errors::CLIENT_ERROR));
  errors.entries.clear();
  for (const int end : ends) close(end);
  // Renaming onto the pipe replaces it, so the next write finds an ordinary file again.
  for (const auto& file : files) std::filesystem::rename(file.string() + ".kept", file);
  Greet();
  while (told.empty()) Play(1, 0);
  // 2 and not 3: the greeting that could not be saved was not counted.
  EXPECT_THAT(Told(), ElementsAre(2));
}

// What only notes that a player was here is not worth a write.
TEST_F(ConnectionTest, WritesOnlyWhatHasChanged) {
  Begin();
  Greet();
  // Joins both files, so that a write to either of them shows.
  const auto written = [] {
    return engine::Files::Read(folder / "world.bin").value() + engine::Files::Read(folder / "world.twin").value();
  };
  const std::string before = written();
  Pass(60);
  Do<MailFetchNew>();
  // Compared inside EXPECT_TRUE, so that a failure does not print two binary files.
  EXPECT_TRUE(written() == before);
  Greet();
  EXPECT_FALSE(written() == before);
}

TEST_F(ConnectionTest, OnlyRefusalsTakeTheirTimeAfterWrongPasswords) {
  Begin("1234");
  server->game.loginsMayWait = true;
  // Returns the seconds until the answer.
  const auto logIn = [&](const std::string& password, int64_t expectedError) {
    std::optional<int64_t> error;
    client->SendAsync<PlayerLogin>({.accountId = "anna", .password = password},
                                   engine::Unowned([&](const auto* response, auto) {
                                     error = response->HasError() ? +response->error->code : 0;
                                   }));
    int seconds = 0;
    // The eight frames before the first second let an answer that is not held back count as 0.
    // After that each round moves the clock by one second, so an answer held back for three
    // seconds gives 3.
    for (Play(8, 0); !error; ++seconds) {
      Pass(1);
      Play(8, 0);
    }
    EXPECT_EQ(error, expectedError);
    return seconds;
  };
  // Five wrong passwords are refused at once and the sixth after three seconds. The right one is
  // never held back, and it clears the count: the wrong one after it is refused at once again.
  for (int tries = 0; tries < 5; ++tries) EXPECT_EQ(logIn("1111", Errors::PLAYER_NOT_EXISTS), 0) << tries;
  EXPECT_EQ(logIn("1111", Errors::PLAYER_NOT_EXISTS), 3);
  EXPECT_EQ(logIn("1234", 0), 0);
  EXPECT_EQ(logIn("1111", Errors::PLAYER_NOT_EXISTS), 0);
}

// As many connections as there are places are logged in and stay. Then two newcomers come at once.
TEST_F(ConnectionTest, NewcomersTakeThePlacesOfThoseWhoAreSilentLongest) {
  std::vector<std::shared_ptr<net::Client>> others;
  const auto play = [&](const std::shared_ptr<net::Client>& other) {
    // Play does not move these extra clients, so each needs a Process of its own after every
    // frame.
    for (int i = 0; i < 8; ++i) Play(1, 0), other->Process();
  };
  const auto isAnswered = [&](const std::shared_ptr<net::Client>& other) {
    bool heard = false;
    // Asking also ends the other's silence. That is why others[0], asked once all 32 are in, is no
    // longer among those silent longest.
    if (other->IsConnected()) other->Send<Synchronize>({}, [&](const auto&) { heard = true; });
    play(other);
    return heard;
  };
  const auto connect = [&] {
    const auto other = others.emplace_back(std::make_shared<net::Client>());
    // The name comes from the size after the insertion, so others[0] is "other1". logIn computes
    // the same name from the same size and therefore has to follow its own connect, before the
    // next one.
    engine::Engine::Run(other->Open("127.0.0.1", server->game.Port(), fmt::format("other{}", others.size()), 15));
    play(other);
  };
  const auto logIn = [&] {
    others.back()->Send<PlayerCreate>({.accountId = fmt::format("other{}", others.size())},
                                      [&](const auto& response) { EXPECT_FALSE(response.HasError()); });
    play(others.back());
  };
  for (int i = 0; i < 32; ++i) connect(), logIn();
  EXPECT_TRUE(isAnswered(others[0]));
  // Both newcomers are connected before either logs in. They need two places, which cost others[1]
  // and others[2] theirs, while others[3] keeps his.
  Connect();
  connect();
  EXPECT_TRUE(Ask<PlayerCreate>({.accountId = "anna"}).player);
  logIn();
  EXPECT_TRUE(isAnswered(others[0]));
  for (const size_t silent : {1, 2}) EXPECT_FALSE(isAnswered(others[silent]));
  EXPECT_TRUE(isAnswered(others[3]));
}

TEST_F(ConnectionTest, StrangersKeepNobodyOut) {
  std::list<engine::TcpSocket> strangers;
  const auto crowd = [&] {
    // 150 rounds at three ports make 450 strangers for each crowd, 900 after both; fewer than 100
    // of them may be left at the end.
    for (int i = 0; i < 150; ++i) {
      for (const int port : {server->game.Port(), server->chat.Port(), server->gateway.Port()}) {
        engine::TcpSocket& stranger = strangers.emplace_back();
        stranger.Connect("127.0.0.1", port);
        while (stranger.Connecting()) server->Step();
      }
      Play(1, 0);
    }
  };
  Connect();
  crowd();
  EXPECT_TRUE(Ask<PlayerCreate>({.accountId = "anna"}).player);
  EXPECT_TRUE(LogIn().player);
  // The first crowd came between connecting and logging in, this one comes after the login. The
  // greeting below shows that the player's connection has outlasted both.
  crowd();
  // A connection that the server has closed is readable: its end can be read.
  const auto isLeft = [](engine::TcpSocket& stranger) { return !stranger.Readable(); };
  EXPECT_LT(std::ranges::count_if(strangers, isLeft), 100);
  Greet();
  EXPECT_THAT(Told(), ElementsAre(1));
  client->Disconnect();
  Connect();
  EXPECT_EQ(LogIn().player->level, 1);
}

TEST_F(ConnectionTest, WaitsForNobodyWhoDoesNotListen) {
  engine::TcpSocket deaf;
  deaf.Connect("127.0.0.1", server->game.Port());
  while (deaf.Connecting()) server->Step();
  const std::string pings = [] {
    std::string frames;
    for (uint32_t i = 0; i < 1000; ++i) frames += net::PackFrame(net::HEADER_PING, i, std::string(60, 'x'));
    return frames;
  }();
  size_t sent = 0;
  // Nothing is ever read from this socket, so the answers pile up. The limit on the bytes sent
  // ends the loop if the server never hangs up.
  for (; deaf.Connected() && sent < 100'000'000; server->Step()) {
    // SendSome may take only a part, so the next piece starts where the last one ended, even in
    // the middle of a frame. The server thus gets an unbroken row of whole pings.
    const size_t from = sent % pings.size();
    sent += deaf.SendSome(std::string_view(pings).substr(from));
  }
  EXPECT_FALSE(deaf.Connected()) << "after " << sent;
}

TEST_F(ConnectionTest, SaysWhyNothingCanBeSaved) {
  Begin();
  Greet();
  EXPECT_THAT(Told(), ElementsAre(1));
  {
    const SmallDisk disk(5000);
    Greet();
    EXPECT_THAT(Told(), ElementsAre(-Errors::CLIENT_ERROR));
    Pass(3600);
    Play();
    EXPECT_EQ(LogIn().error->msg, data::Loc::Str(data::ERId::LOC_SAVE_DISK_FULL));
  }
  errors.entries.clear();
  LogIn();
  Greet();
  // The greeting on the full disk was refused and has not counted, so this one is the second.
  EXPECT_THAT(Told(), ElementsAre(2));
}

TEST_F(ConnectionTest, ForgivesLostAnswersToBackgroundCalls) {
  Begin();
  server->game.faults.out = 5;
  // The callback ignores its response, which may be missing; the point is that the player gets no
  // message about it.
  client->SendAsync<Synchronize>({}, [](const auto*, auto) {});
  Play();
  client->Disconnect();
  Greet();
  Play();
  EXPECT_THAT(Told(), ElementsAre(1));
  EXPECT_THAT(Seen(), IsEmpty());
}

// The accounts of these tests are made at midnight, five hours before their day ends.
struct NewDayTest : ConnectionTest {
  NewDayTest() {
    server->game.newPlayersAreHome = true;
    Begin();
    client->OnReceiveNotify.Add(engine::Unowned([this](uint64_t code) { pushed.push_back(code); }));
    // One minute of the day is left: 50 seconds later it is still the same day, and 10 more reach
    // the next.
    Pass(5 * 3600 - 60);
  }
  std::vector<uint64_t> PushesAfter(int64_t seconds) {
    Pass(seconds);
    Play();
    return std::exchange(pushed, {});
  }
  std::vector<uint64_t> pushed;
};

TEST_F(NewDayTest, SendsThePlayerToTheTitleOnceADay) {
  EXPECT_THAT(PushesAfter(50), IsEmpty());
  EXPECT_THAT(PushesAfter(10), ElementsAre(1));
  EXPECT_THAT(PushesAfter(3600), IsEmpty());
  EXPECT_EQ(LogIn().player->dailyInfo->continuousLogin->totalDays, 2);
  EXPECT_THAT(PushesAfter(3600), IsEmpty());
  EXPECT_THAT(PushesAfter(86400), ElementsAre(1));
}

// However the battle began: a second try at a level, for one, sends no start.
TEST_F(NewDayTest, WaitsUntilHeIsHomeFromABattle) {
  Ask<Synchronize>();
  bool isInBattle = true;
  server->game.isInBattle = [&] { return isInBattle; };
  // The day turned one minute into these four hours, but the push is held back while isInBattle
  // says so.
  EXPECT_THAT(PushesAfter(4 * 3600), IsEmpty());
  client->Disconnect();  // the report of the battle gets through on a new connection too
  int64_t battlesToday = 0;
  client->Send<LevelEndBattle>({.levelId = 101, .star = 3},
                               engine::Unowned([&](const auto& response) { battlesToday = response.levelEntry; }));
  Play(20);
  // The battle began before the turn of the day and is reported after it, so it is the first of
  // the new day.
  EXPECT_EQ(battlesToday, 1);
  EXPECT_THAT(PushesAfter(3600), IsEmpty()) << "the result is left standing";
  isInBattle = false;
  Ask<Synchronize>();
  EXPECT_THAT(PushesAfter(0), ElementsAre(1));
}

TEST_F(ConnectionTest, ANewDayDoesNotInterruptTheGuidedStart) {
  Begin();
  // This account was made without newPlayersAreHome, so it is still in the guided start, and any
  // push at all fails the test.
  client->OnReceiveNotify.Add([](uint64_t) { ADD_FAILURE(); });
  Pass(86400);
  Ask<Synchronize>();
}

TEST_F(NewDayTest, IsToldToAPlayerWhoHadNoConnection) {
  client->Disconnect();
  EXPECT_THAT(PushesAfter(60), IsEmpty());
  Greet();
  Play();
  EXPECT_THAT(Told(), ElementsAre(0));
  EXPECT_THAT(Seen(), ElementsAre(data::Loc::Str(data::ERId::LOC_SERVER_NEW_DAY), "restart"));
}

TEST_F(ConnectionTest, SendsTheEarlierDeviceAway) {
  Begin();
  const auto other = std::make_shared<net::Client>();
  const auto play = [&] {
    for (int i = 0; i < 6; ++i) Play(1), other->Process();
  };
  engine::Engine::Run(other->Open("127.0.0.1", server->game.Port(), "anna", 15));
  play();
  bool isIn = false;
  other->Send<PlayerLogin>({.accountId = "anna"}, [&](const auto& response) { isIn = !response.HasError(); });
  play();
  EXPECT_TRUE(isIn);
  Greet();
  EXPECT_THAT(Told(), ElementsAre(-Errors::PLAYER_KICKOFF));
  Connect();
  EXPECT_EQ(LogIn().player->seqNum, 1);  // the refused greeting has not counted
}

// The connection breaks after any number of bytes, in either direction. A call that the player is told has happened
// must have happened exactly once.
TEST_F(ConnectionTest, NeitherLosesNorDoublesACall) {
  Begin();
  Pass(3600);
  int64_t done = 0;
  const size_t longest = 80;
  // Pointers to members let one loop serve both directions: first what reaches the server is cut
  // off, then what it sends.
  for (const auto broken : {&Faults::in, &Faults::out}) {
    int resumed = 0;
    for (size_t bytes = 0; bytes <= longest; ++bytes) {
      SCOPED_TRACE(fmt::format("{} after {} bytes", broken == &Faults::in ? "in" : "out", bytes));
      // A round greets up to twice. With done at 18 it still fits, as 18 + 2 is 20; at 19 a new
      // day has to begin first, and the count starts again at 0.
      if (done + 2 > 20) {  // as many as a day allows
        Pass(86400);
        client->Disconnect();
        Connect();
        LogIn();
        done = 0;
      }
      server->game.faults.*broken = bytes;
      Greet();
      const bool answered = !told.empty();
      // Without an answer, 15.1 seconds go by in one frame and twelve more frames follow. By then
      // the call must have one outcome, a count or a failure.
      if (!answered) {
        Play(1, 15.1f);
        Play(12);
      }
      const std::vector<int64_t> result = Told();
      ASSERT_EQ(result.size(), 1u);
      // A 0 says the call failed, so done stays as it is. Had the call happened all the same, the
      // next greeting would be one too high and fail its check.
      if (result[0] != 0) {
        ASSERT_EQ(result[0], ++done);
        resumed += !answered;
      }
      server->game.faults.*broken = std::nullopt;
      Seen();
      Greet();
      ASSERT_THAT(Told(), ElementsAre(++done));
      ASSERT_THAT(Seen(), IsEmpty());
    }
    EXPECT_GT(resumed, broken == &Faults::out ? 10 : 0);  // a call that never arrived fails, and the player is told so
  }
}

TEST_F(ConnectionTest, SuffersFaultsOnRequest) {
  auto& faults = server->game.faults;
  Begin();
  faults.piece = 1;  // frames in pieces
  client->Send<HomeClaimPromotePlayerReward>(
      {}, engine::Unowned([this](const auto& response) { told.push_back(response.claimPromotePlayerRewardCount); }));
  Play(200);
  EXPECT_THAT(Told(), ElementsAre(1));
  faults.piece = 0;

  faults.hold = true;  // several at once
  int answers = 0;
  for (int i = 0; i < 3; ++i)
    client->SendAsync<Synchronize>(
        {}, engine::Unowned([&](const auto* response, auto) { answers += response != nullptr; }));
  Play();
  EXPECT_EQ(answers, 0);
  faults.hold = false;
  Play();
  EXPECT_EQ(answers, 3);

  faults.lostAnswers = 1;  // the answer is lost, and the client fetches it later
  Greet();
  Play(1, 15.1f);
  Play();
  EXPECT_THAT(Told(), ElementsAre(2));

  faults.lostAnswers = 1;  // the same, but the server doesn't know the client any more
  faults.refuseResume = true;
  Greet();
  Play(1, 15.1f);
  Play();
  EXPECT_THAT(Told(), ElementsAre(0));
  faults.refuseResume = false;
  Seen();
  Greet();  // one answer is missing, so client and server count their calls differently
  EXPECT_THAT(Told(), ElementsAre(0));
  EXPECT_THAT(Seen(), testing::Contains("restart"));
}

TEST_F(ConnectionTest, RefusesOnRequest) {
  server->game.faults.badHandshake = true;
  std::optional<bool> connected;
  client->Connect(engine::Unowned([&](bool isConnected) { connected = isConnected; }));
  Play();
  // An empty optional does not equal false, so this also fails when the callback never came.
  EXPECT_EQ(connected, false);
  errors.entries.clear();
  server->game.faults.badHandshake = false;
  Begin();
  // A set error refuses one call only: the first login gets the code, and the second succeeds
  // without the test taking it back.
  for (const int64_t code : {5, 100, 101, 102, 200}) {
    server->game.faults.error = code;
    EXPECT_EQ(LogIn().error->code, code);
    EXPECT_FALSE(LogIn().HasError());
  }
  std::vector<uint64_t> pushed;
  client->OnReceiveNotify.Add(engine::Unowned([&](uint64_t code) { pushed.push_back(code); }));
  server->game.Push(1001);
  Play();
  EXPECT_THAT(pushed, ElementsAre(1001));
}

}  // namespace
}  // namespace localserver
