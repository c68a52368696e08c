/*
 * Plays a client and its server against each other in one process: the client under test talks
 * over a local socket to a Peer, and both move on only as the test plays engine frames. Calls go
 * out through the client, TakeCall() reads them at the Peer, and Answer() sends a reply with the
 * same session and plays the frames in which it arrives. Outcomes collect in `told`, and what the
 * player would see collects in Screen; Told() and Seen() empty these, so each check covers what is
 * new since the last. Most tests begin with LogIn(), which leaves a welcomed `peer` behind.
 */
#include "net/game_client.h"

#include "net/dev_client.h"
#include "net/errors.h"
#include "net/ports.h"
#include "proto/heroes.sproto.h"
#include "proto/player.sproto.h"
#include "proto/shops.sproto.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using namespace QuillornSprotoType;
using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Writes down what the player sees, one line for each thing.
struct Screen : ScreenPort {
  void BeginWork() override { ++work; }
  void EndWork() override { --work; }
  void ShowBox(const std::string& text, const std::string&, std::function<void()> closed) override {
    seen.push_back(text);
    // The box counts as closed at once, so whatever the client does on closing is noted straight
    // after the text.
    if (closed) closed();
  }
  void RestartGame() override { seen.push_back("restart"); }
  void UploadUserLog(const std::string& type, const std::string& log) override { uploaded = type + "\n" + log; }
  int work = 0;
  std::vector<std::string> seen;
  std::string uploaded;
};

struct Player : PlayerPort {
  std::string AccountId() override { return "anna"; }
  std::string Password() override { return "secret"; }
  int SeqNum() override { return seqNum; }
  void IncSeqNum() override { ++seqNum; }
  // A start other than 0 shows that the client reports this number and not a count of its own.
  int seqNum = 100;
};

struct GameClientTest : NetTest {
  struct Call {
    std::string name;
    int64_t session;
    // Number of the frame that brought the call; a resume asks for the lost answer by it.
    uint32_t packageId;
    std::string record;
  };

  GameClientTest() {
    // Ports own both objects; the raw pointers are for the tests and hold until the destructor
    // puts plain ports back.
    Ports::screen.reset(screen = new Screen);
    Ports::player.reset(player = new Player);
    client = &GameClient::Instance();
    client->SetServerAddress("127.0.0.1", listener.Port());
    client->SetClientKey("anna");
  }
  ~GameClientTest() override {
    // Each BeginWork() needs its EndWork() by the end of a test. This has to come before the port
    // is replaced, which deletes `screen`.
    EXPECT_EQ(screen->work, 0);
    Ports::screen = std::make_unique<ScreenPort>();
    Ports::player = std::make_unique<PlayerPort>();
  }

  // The server takes the next connection and answers its handshake.
  void Welcome() {
    // The client needs frames to dial and send its handshake before Accept() can find a socket.
    Play(2);
    auto next = Accept();
    // A failed assertion leaves this helper but not the test, which then goes on with the former
    // `peer`.
    ASSERT_TRUE(next);
    peer = std::move(next);
    peer->Welcome(*peer->Read(), ++connections);
    Play();
  }
  // Connects and logs in.
  void LogIn() {
    client->Connect([](bool) {});
    Welcome();
    client->SendAsync<PlayerLogin>({.accountId = "anna"}, [](auto*, auto) {});
    Answer(TakeCall("PlayerLogin"), PlayerLogin::response{});
  }
  Call TakeCall(std::string_view name) {
    const auto frame = peer->Read();
    if (!frame || frame->type != HEADER_RPC) {
      ADD_FAILURE() << "No " << name << " came";
      return {};
    }
    const proto::Payload payload(frame->payload);
    Call call{std::string(proto::QuillornProtocol::Find(payload.header.type)->name), payload.header.session,
              frame->packageId, std::string(payload.Record())};
    EXPECT_EQ(call.name, name);
    return call;
  }
  void Answer(const Call& call, proto::RecordRef response) {
    // The session pairs an answer with its call, so answers may come in another order than the
    // calls.
    peer->Write(HEADER_RPC, proto::PackAnswer(response, call.session), ++packages);
    Play();
  }
  // Sends a guarded call, and notes its outcome in `told`.
  void Upgrade() {
    client->Send<HeroUpgrade>({.heroId = 100}, tell, engine::Unowned([this] { told.push_back("failed"); }));
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }
  std::vector<std::string> Seen() { return std::exchange(screen->seen, {}); }

  GameClient* client;
  Screen* screen;
  Player* player;
  std::unique_ptr<Peer> peer;
  uint32_t connections = 0, packages = 500;
  std::vector<std::string> told;
  engine::Callback<const HeroUpgrade::response&> tell =
      engine::Unowned([this](const auto& response) { told.push_back(fmt::format("level {}", response.heroLevel)); });
  const HeroUpgrade::response levelTwo{.heroLevel = 2};
};

TEST_F(GameClientTest, SendsOneGuardedCallAtATime) {
  LogIn();
  EXPECT_EQ(player->seqNum, 100);  // logging in doesn't count
  Upgrade();
  EXPECT_EQ(screen->work, 1);
  // The first call is still open, so this one fails before Send() returns and no frame goes out
  // for it, as the last check of the test shows.
  Upgrade();
  EXPECT_THAT(Told(), ElementsAre("failed"));

  std::string background;
  client->SendAsync<Synchronize>(
      {}, engine::Unowned([&](const Synchronize::response* r, auto) { background = r ? "answered" : "lost"; }));
  const Call upgrade = TakeCall("HeroUpgrade");
  Answer(TakeCall("Synchronize"), Synchronize::response{});
  EXPECT_EQ(background, "answered");
  // The callbacks are Unowned, so the open call still reports its level after the scene that it
  // began in is gone.
  ChangeScene();
  Answer(upgrade, levelTwo);
  EXPECT_THAT(Told(), ElementsAre("level 2"));
  // Three calls followed the login, but the refused one never reached the server: 100 + 2.
  EXPECT_EQ(player->seqNum, 102);
  EXPECT_FALSE(peer->Read());
}

TEST_F(GameClientTest, LogsInAgainAfterALostConnection) {
  LogIn();
  peer->Close();
  Play();
  EXPECT_FALSE(client->IsConnected());
  // Without a connection the call itself makes the client dial, and the client logs in again by
  // itself before it sends the call.
  Upgrade();
  Welcome();
  const Call login = TakeCall("PlayerReLogin");
  EXPECT_FALSE(peer->Read());  // the call waits
  PlayerReLogin::request request;
  proto::Decode(login.record, request);
  EXPECT_EQ(request.accountId, "anna");
  EXPECT_EQ(request.password, "secret");
  // The waiting upgrade is not counted yet when the login goes out.
  EXPECT_EQ(request.seqNum, 100);
  Answer(login, PlayerReLogin::response{});
  Answer(TakeCall("HeroUpgrade"), levelTwo);
  EXPECT_THAT(Told(), ElementsAre("level 2"));
  EXPECT_THAT(Seen(), IsEmpty());
}

TEST_F(GameClientTest, RestartsWhenTheLoginIsRefused) {
  // Both answers carry the message "banned", so "out of sync" has to come from the code and not
  // from the server's message.
  const std::pair<int64_t, std::string> cases[] = {{Errors::OUT_OF_SYNC, "out of sync"},
                                                   {Errors::PLAYER_BAN_LOGIN, "banned"}};
  for (const auto& [code, text] : cases) {
    LogIn();
    peer->Close();
    Play();
    // Otherwise the log from the first case would still be here in the second, which expects none.
    screen->uploaded.clear();
    Upgrade();
    Welcome();
    Answer(TakeCall("PlayerReLogin"),
           PlayerReLogin::response{.error = proto::Make(Error{.code = code, .msg = "banned"s})});
    EXPECT_THAT(Told(), ElementsAre("failed"));
    EXPECT_THAT(Seen(), ElementsAre(text, "restart"));
    EXPECT_FALSE(client->IsConnected());
    EXPECT_EQ(screen->uploaded.empty(), code != Errors::OUT_OF_SYNC);
    EXPECT_THAT(screen->uploaded, Not(HasSubstr("secret")));
  }
}

// The server has handled a call, and the connection breaks after any number of bytes of the answer.
TEST_F(GameClientTest, FetchesALostAnswer) {
  LogIn();
  // A frame is 7 bytes longer than its payload. The loop runs from no byte at all to the whole
  // frame.
  const size_t length = 7 + proto::PackAnswer(levelTwo, 1).size();
  for (size_t sent = 0; sent <= length; ++sent) {
    SCOPED_TRACE(sent);
    const int seqNum = player->seqNum;
    Upgrade();
    const Call call = TakeCall("HeroUpgrade");
    const std::string answer = proto::PackAnswer(levelTwo, call.session);
    // Enciphered by hand, because the frame is cut before it is sent; the plain `answer` is needed
    // again for the resume.
    std::string enciphered = answer;
    peer->cipher->Encode(enciphered);
    peer->Write(PackFrame(HEADER_RPC, ++packages, enciphered).substr(0, sent));
    peer->Close();
    Play();
    // Measured again with the real session, whose size can differ from that of session 1.
    if (sent < 7 + answer.size()) {
      EXPECT_THAT(Told(), IsEmpty());
      // The five frames before took 0.05 seconds, so this one brings the call past 15. The client
      // then dials again and asks for the answer instead of failing the call.
      Play(1, 15);
      Welcome();
      const auto resume = peer->Read();
      EXPECT_EQ(resume->type, HEADER_FIX);
      EXPECT_EQ(engine::ByteReader(resume->payload.substr(4)).Number<uint32_t>(), call.packageId);
      // The byte 1 announces an answer, which follows packed but not enciphered, as Peer enciphers
      // HEADER_RPC frames only.
      peer->Write(HEADER_FIX_RES, "\1" + answer, ++packages);
      Play();
    } else {
      Play();
      // The answer came whole before the break, so nothing is resumed, but the connection is gone
      // and has to be made anew.
      LogIn();
    }
    EXPECT_THAT(Told(), ElementsAre("level 2"));
    // Fetching the answer a second time must not count the call twice.
    EXPECT_EQ(player->seqNum, seqNum + 1);
    EXPECT_THAT(Seen(), IsEmpty());
  }
}

TEST_F(GameClientTest, ARequestThatCannotBeEncodedFailsAndLocksNothing) {
  ExpectError("SellItem");
  LogIn();
  SellItem::request request;
  // A null in a list has no record to write, so encoding throws. The failure is told within
  // Send(), without a frame played.
  request.items.Set().push_back(nullptr);
  client->Send<SellItem>(request, {}, engine::Unowned([this] { told.push_back("failed"); }));
  EXPECT_THAT(Told(), ElementsAre("failed"));
  EXPECT_EQ(screen->work, 0);
}

TEST_F(GameClientTest, LogsInAgainAfterAFailedResume) {
  ExpectError("resumed answer");
  // In turn: no answer to be had, an answer announced but absent, one that can't be read, and a
  // sound one for a session that nobody waits for. The suffix s keeps the zero byte, at which a
  // plain literal would end.
  const std::string replies[] = {"\0"s, "\1"s, "\1damaged"s, "\1" + proto::PackAnswer(levelTwo, 12345)};
  for (const std::string& reply : replies) {
    LogIn();
    Upgrade();
    TakeCall("HeroUpgrade");
    // No frame has passed since the call, and exactly 15 seconds is not yet too late, hence the
    // extra 0.1.
    Play(1, 15.1f);
    Welcome();
    peer->Read();
    peer->Write(HEADER_FIX_RES, reply);
    Play();
    EXPECT_THAT(Told(), ElementsAre("failed"));
    EXPECT_THAT(Seen(), ElementsAre("no answer"));

    // The connection outlives the failed resume but the login doesn't: a background call fails at
    // once, while a guarded one first logs in again, over the same connection and without a new
    // handshake.
    EXPECT_TRUE(client->IsConnected());
    std::string background;
    client->SendAsync<Synchronize>({}, engine::Unowned([&](auto*, std::string_view error) { background = error; }));
    EXPECT_EQ(background, "Disconnect");
    Upgrade();
    Answer(TakeCall("PlayerReLogin"), PlayerReLogin::response{});
    Answer(TakeCall("HeroUpgrade"), levelTwo);
    EXPECT_THAT(Told(), ElementsAre("level 2"));
  }
}

TEST_F(GameClientTest, GivesUpWithoutAServer) {
  // Counts on nobody listening at this port.
  client->SetServerAddress("127.0.0.1", 1);
  Upgrade();
  Play();
  EXPECT_THAT(Told(), ElementsAre("failed"));
  EXPECT_THAT(Seen(), ElementsAre("no connection"));
  EXPECT_EQ(screen->work, 0);
}

TEST_F(GameClientTest, TimesOutTheOldestCallEachFrame) {
  LogIn();
  int late = 0;
  for (int i = 0; i < 3; ++i)
    client->SendAsync<Synchronize>({},
                                   engine::Unowned([&](auto*, std::string_view error) { late += error == "Timeout"; }));
  // Exactly 15 seconds is still in time. The three calls share one deadline, yet each further
  // frame ends just one of them, so `late` goes 1, 2, 3.
  Play(1, 15);
  EXPECT_EQ(late, 0);
  for (int i = 1; i <= 3; ++i) {
    Play(1);
    EXPECT_EQ(late, i);
  }
  Answer(TakeCall("Synchronize"), Synchronize::response{});  // nobody waits any more
  EXPECT_EQ(late, 3);
}

TEST_F(GameClientTest, ForgetsCallsWhenTheGameRestarts) {
  LogIn();
  Upgrade();
  client->Reset();
  EXPECT_EQ(screen->work, 0);
  // 60 seconds, far beyond the 15 that a call may take: had the client kept the upgrade, it would
  // report "failed" beside the "level 2" below.
  Play(3, 20);
  LogIn();
  Upgrade();
  Answer(TakeCall("HeroUpgrade"), levelTwo);
  EXPECT_THAT(Told(), ElementsAre("level 2"));
}

TEST_F(GameClientTest, HasABareSibling) {
  const auto bare = std::make_shared<Client>();
  // Without GameClient around it, the client reports a refused call as a status: DISCONNECT before
  // it is open, PENDING while another call is under way.
  const auto send = [&] { return bare->Send<HeroUpgrade>({.heroId = 100}, tell); };
  EXPECT_EQ(send(), Client::Status::DISCONNECT);
  engine::Engine::Run(bare->Open("127.0.0.1", listener.Port(), "Test-0", 15));
  Play(2);
  peer = Accept();
  peer->Welcome(*peer->Read(), 1);
  const auto pump = [&] {
    // Nobody else calls Process() for this client, so each frame needs it here, also after
    // Answer(), whose frames alone don't deliver the level.
    for (int i = 0; i < 4; ++i) bare->Process(), Play(1);
  };
  pump();
  EXPECT_EQ(send(), Client::Status::OK);
  EXPECT_EQ(send(), Client::Status::PENDING);
  Answer(TakeCall("HeroUpgrade"), levelTwo);
  pump();
  EXPECT_THAT(Told(), ElementsAre("level 2"));
  EXPECT_EQ(send(), Client::Status::OK);
}

TEST_F(GameClientTest, RaisesPushesOneAFrame) {
  LogIn();
  std::vector<uint64_t> codes;
  client->OnReceiveNotify.Add(engine::Unowned([&](uint64_t code) { codes.push_back(code); }));
  for (const uint64_t code : {1001, 1002}) {
    std::string payload;
    engine::PutNumber(payload, code);
    peer->Write(HEADER_NOTIFY, payload);
  }
  // Both pushes were sent before these frames, yet the second waits for a frame of its own.
  Play(2);
  EXPECT_THAT(codes, ElementsAre(1001));
  Play(1);
  EXPECT_THAT(codes, ElementsAre(1001, 1002));
}

}  // namespace
}  // namespace net
