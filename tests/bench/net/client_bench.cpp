// What the clients cost in a frame in which nothing arrives, and a call beside the same bytes on bare sockets.
#include <benchmark/benchmark.h>
#include <poll.h>
#include <sys/socket.h>

#include "engine/scene/engine.h"
#include "net/chat_manager.h"
#include "net/game_client.h"
#include "proto/heroes.sproto.h"
#include "proto/player.sproto.h"
#include "tests/bench/net/bare_sockets.h"
#include "tests/net/peer.h"

namespace net {
namespace {

using namespace QuillornSprotoType;

// Both clients, connected to servers that say nothing by themselves.
struct Clients {
  // Brings one client through its greeting. The first step lets it send its opening frame, which
  // the peer reads and answers; the four steps after that give the client frames in which to take
  // in the answer.
  std::unique_ptr<Peer> Welcome() {
    engine::Engine::Step(0.01f);
    auto peer = std::make_unique<Peer>(listener.Accept());
    peer->Welcome(*peer->Read(), 1);
    for (int i = 0; i < 4; ++i) engine::Engine::Step(0.01f);
    return peer;
  }
  // Both clients dial the same listener, and Welcome() accepts whichever connection is next. So
  // the game must be through its greeting before the chat connects, or the two peers could be
  // swapped.
  Clients() {
    game.Connect("127.0.0.1", listener.Port(), [](bool) {});
    server = Welcome();
    game.SendAsync<PlayerLogin>({.accountId = "anna"}, [](auto*, auto) {});
    Answer(PlayerLogin::response{});
    struct Panel : ChatView {
      void Push(EChannel, const ProtoMessage&) override {}
      void Push(EChannel, const std::vector<ProtoMessage>&) override {}
      void ClearChannelMessage(EChannel) override {}
    };
    chat.EnterHome(engine::Object::Make("panel").Add<Panel>(), "1", "127.0.0.1", listener.Port());
    chatServer = Welcome();
  }
  ~Clients() { engine::Engine::Reset(); }

  // Plays the server for one call: reads the request, takes the session number from its header and
  // answers under that number, by which the client finds the waiting callback.
  void Answer(proto::RecordRef response) {
    const proto::Payload call(server->Read()->payload);
    server->Write(HEADER_RPC, proto::PackAnswer(response, call.header.session));
    for (int i = 0; i < 2; ++i) game.Update();  // receives, then handles the frame
  }

  engine::TcpListener listener{0};
  GameClient& game = GameClient::Instance();
  ChatManager& chat = ChatManager::Instance();
  std::unique_ptr<Peer> server, chatServer;
};

void IdleFrame(benchmark::State& state) {
  Clients clients;
  for (auto _ : state) {
    clients.game.Update();
    clients.chat.Update();
  }
  // Checked after the loop, because a client that lost its connection would have less to do in
  // Update() and give a time that means nothing.
  if (!clients.game.IsConnected() || !clients.chat.IsConnected()) state.SkipWithError("not connected");
}
BENCHMARK(IdleFrame);

void IdleFrameOfTwoBareSockets(benchmark::State& state) {
  Clients clients;
  int pair[2];
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, pair) != 0) return state.SkipWithError("no sockets");
  // Nothing is ever written to pair[1], so pair[0] never becomes readable, and the timeout of 0
  // makes poll() return at once. Two polls make one iteration, as IdleFrame updates two clients.
  pollfd wanted{pair[0], POLLIN, 0};
  for (auto _ : state)
    for (int i = 0; i < 2; ++i) benchmark::DoNotOptimize(poll(&wanted, 1, 0));
}
BENCHMARK(IdleFrameOfTwoBareSockets);

// CallAndAnswer and SameBytesOnBareSockets share these two records, so their times belong to the
// same payloads.
const HeroUpgrade::request Question{.heroId = 100};
const HeroUpgrade::response Reply{.heroLevel = 2, .heroExp = 345, .battleSoulBalance = 6789};

void CallAndAnswer(benchmark::State& state) {
  Clients clients;
  int answered = 0;
  for (auto _ : state) {
    // The callback refers to the local counter. That holds because Answer() delivers the reply
    // within the same iteration.
    clients.game.Send<HeroUpgrade>(Question, engine::Unowned([&](const auto&) { ++answered; }));
    clients.Answer(Reply);
  }
  if (answered != state.iterations()) state.SkipWithError("lost an answer");
}
BENCHMARK(CallAndAnswer);

void SameBytesOnBareSockets(benchmark::State& state) { SendBytesBothWays(state, Question, Reply); }
BENCHMARK(SameBytesOnBareSockets);

}  // namespace
}  // namespace net
