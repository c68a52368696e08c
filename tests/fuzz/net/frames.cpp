// A game server that says anything to a client which waits for an answer. Each input is a list of pieces: how to send
// it, its length, its bytes.
#include "../../net/peer.h"
#include "engine/base/log.h"
#include "engine/scene/engine.h"
#include "net/game_client.h"
#include "proto/pack.h"
#include "proto/player.sproto.h"

using namespace net;

static void Play(int frames) {
  while (frames-- > 0) engine::Engine::Step(0.01f);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static engine::TcpListener listener(0);
  engine::Log::printedFrom = engine::LogLevel(99);

  GameClient& client = GameClient::Instance();
  client.Connect("127.0.0.1", listener.Port(), [](bool) {});
  Play(1);
  Peer peer(listener.Accept());
  peer.Welcome(*peer.Read(), 1);
  Play(3);
  if (!client.IsConnected()) std::abort();
  client.SendAsync<QuillornSprotoType::PlayerLogin>({}, [](auto*, auto) {});
  const std::string header = proto::Encode(QuillornSprotoType::package{.session = 1});

  std::string_view input(reinterpret_cast<const char*>(data), size);
  for (int pieces = 0; input.size() >= 2 && pieces < 20; ++pieces) {
    const uint8_t how = uint8_t(input[0]);
    const std::string bytes(input.substr(2, uint8_t(input[1])));
    input.remove_prefix(2 + bytes.size());
    if (how == 0)
      peer.Write(bytes);
    else if (how == HEADER_HANDSHAKE)  // which no server sends
      peer.Write(HEADER_RPC, proto::Pack(header + bytes));
    else
      peer.Write(how, bytes);
    Play(2);
  }
  Play(3);
  engine::Engine::Reset();
  return 0;
}
