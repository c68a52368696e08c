// A chat server that sends any text.
#include "../../net/peer.h"
#include "engine/base/log.h"
#include "engine/scene/engine.h"
#include "net/chat_manager.h"

using namespace net;

// The chat needs a view to report to; this one drops whatever arrives.
struct Panel : ChatView {
  void Push(EChannel, const ProtoMessage&) override {}
  void Push(EChannel, const std::vector<ProtoMessage>&) override {}
  void ClearChannelMessage(EChannel) override {}
};

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // Port 0 lets the system choose a free one. It is static, so all inputs share one listener.
  static engine::TcpListener listener(0);
  engine::Log::printedFrom = engine::LogLevel(99);
  const auto play = [](int frames) {
    while (frames-- > 0) engine::Engine::Step(0.01f);
  };

  ChatManager& chat = ChatManager::Instance();
  chat.EnterHome(engine::Object::Make("panel").Add<Panel>(), "1", "127.0.0.1", listener.Port());
  // The client does its work within frames, so one has to run before Accept can find a connection.
  play(1);
  Peer peer(listener.Accept());
  peer.Welcome(*peer.Read(), 1);
  play(3);
  if (!chat.IsConnected()) std::abort();
  peer.Write(HEADER_RPC, std::string(reinterpret_cast<const char*>(data), std::min(size, size_t{60000})));
  play(3);
  engine::Engine::Reset();
  return 0;
}
