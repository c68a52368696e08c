// The client of the chat server: JSON texts over a connection like the game server's. It joins channels, keeps no
// messages, and tells its owner, a component that runs its routines and calls Update() once a frame, what comes in.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/scene/component.h"
#include "net/connection.h"

namespace net {

class ChatServer {
 public:
  static constexpr float TIMEOUT = 10;  // seconds for connecting, and again for the handshake
  static constexpr float PING_TIMEOUT = 5;

  enum EChannel { World, Guild };
  enum class EState { Disconnected, Connecting, Connected };
  enum MsgTypeEnum { MESSAGE, SYSTEM, NOTICE };

  // Named as their JSON keys are.
  struct MsgInfo {
    int Type = MESSAGE;
    std::string UserName, Level;
    int Head = 0, HeadFrame = 0;
    int Role = 0;  // in the guild; 0: none
  };
  struct ProtoMessage {
    std::string channel, body;
    int64_t t = 0;  // seconds since 1970, UTC; the server sets it
    MsgInfo parameters;
  };

  explicit ChatServer(engine::Component& owner) : mOwner(owner) {}

  // Sets the user and the address. If either changes, it closes the connection and returns true.
  bool SetAddress(const std::string& playerId, const std::string& host, int port);
  void Connect();  // unless it is connecting or connected, or knows no address
  void Disconnect();
  EState State() const { return mState; }
  void Ping(engine::Callback<bool> done);
  void Update();

  // One channel of each kind at a time: joining another leaves the one before.
  void Join(EChannel channel, const std::string& name);
  void Leave(EChannel channel);
  // The joined channel's name; empty until the server has confirmed it.
  std::string GetChannelName(EChannel channel) const;
  // Dropped unless the channel is joined. The player sees his message when the server sends it back.
  void Publish(EChannel channel, ProtoMessage message);

  engine::Event<> OnConnectedEvent;
  engine::Event<EChannel, const std::vector<ProtoMessage>&> OnReceiveHistoryEvent;  // joined; earlier messages first
  engine::Event<EChannel, const ProtoMessage&> OnReceiveMessageEvent;

 private:
  using Answered = std::function<void(const nlohmann::json&)>;
  struct Channel {
    std::string name;  // asked for
    bool joined = false;
  };

  engine::Routine<> OpenConnection();
  engine::Routine<> PingConnection(engine::Callback<bool> done);
  void Request(const char* action, const std::string& channel, Answered answered);
  void Send(const nlohmann::json& message);
  void Dispatch(const std::string& payload);
  void Joined(EChannel channel, const std::string& name, const nlohmann::json& answer);

  engine::Component& mOwner;
  std::string mPlayerId, mServerIp;
  int mServerPort = 0;
  std::shared_ptr<Connection> mConn;  // null before the first
  EState mState = EState::Disconnected;
  int64_t mSessionId = 0;                         // of the last request; goes on across connections
  std::map<int64_t, Answered> mResponseHandlers;  // by session
  std::map<EChannel, Channel> mChannels;
};

}  // namespace net
