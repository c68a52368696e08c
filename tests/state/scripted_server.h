// A game server that gives the answers a test has prepared. The player is logged in from the start.
//
//   server.Answer<wire::HasNewGuildTeamsInfo>({.status = true});
//   engine::Engine::Run(GuildTeamData::CheckData());
//   server.Play();
#pragma once
#include <map>

#include "engine/scene/engine.h"
#include "net/game_client.h"
#include "proto/player.sproto.h"
#include "state/wire.h"
#include "tests/net/peer.h"

namespace state {

class ScriptedServer {
 public:
  ScriptedServer() {
    auto& client = net::GameClient::Instance();
    client.SetServerAddress("127.0.0.1", mListener.Port());
    client.Connect([](bool) {});
    engine::Engine::Step(0.01f);
    engine::Engine::Step(0.01f);
    mPeer = std::make_unique<net::Peer>(mListener.Accept());
    mPeer->Welcome(*mPeer->Read(), 1);
    Answer<wire::PlayerLogin>({});
    Play();
    client.SendAsync<wire::PlayerLogin>({}, [](auto*, auto) {});
    Play();
    calls.clear();
  }
  ~ScriptedServer() { engine::Engine::Reset(); }

  template <class Call>
  void Answer(typename Call::response response) {
    mAnswers[&Call::request::Type] = {&Call::response::Type, proto::Make(std::move(response))};
  }
  // Enough frames for a call, its answer and a call that follows.
  void Play() {
    for (int frame = 0; frame < 10; ++frame) {
      engine::Engine::Step(0.01f);
      while (auto call = mPeer->Read()) Take(*call);
    }
  }

  std::vector<std::string> calls;  // that came, by name

 private:
  void Take(const net::Frame& frame) {
    const proto::Payload payload(frame.payload);
    const proto::Call& call = *proto::QuillornProtocol::Find(payload.header.type);
    calls.emplace_back(call.name);
    if (auto answer = mAnswers.find(&call.request); answer != mAnswers.end()) {
      mPeer->Write(net::HEADER_RPC, proto::PackAnswer(answer->second, payload.header.session), ++mPackages);
    }
  }

  engine::TcpListener mListener{0};
  std::unique_ptr<net::Peer> mPeer;
  std::map<const proto::RecordType*, proto::AnyRecord> mAnswers;
  std::uint32_t mPackages = 500;
};

}  // namespace state
