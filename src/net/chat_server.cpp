#include "net/chat_server.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"

namespace net {

using engine::Log;
using engine::Routine;
using nlohmann::json;
using MsgInfo = ChatServer::MsgInfo;
using ProtoMessage = ChatServer::ProtoMessage;

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(MsgInfo, Type, UserName, Level, Head, HeadFrame, Role)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ProtoMessage, channel, body, t, parameters)

bool ChatServer::SetAddress(const std::string& playerId, const std::string& host, int port) {
  if (std::tie(playerId, host, port) == std::tie(mPlayerId, mServerIp, mServerPort)) return false;
  Disconnect();
  std::tie(mPlayerId, mServerIp, mServerPort) = std::tie(playerId, host, port);
  return true;
}

void ChatServer::Connect() {
  if (mState == EState::Disconnected && !mServerIp.empty()) mOwner.Run(OpenConnection());
}

Routine<> ChatServer::OpenConnection() {
  mState = EState::Connecting;
  mConn = std::make_shared<Connection>();
  co_await mConn->Open(mServerIp, mServerPort, mPlayerId, TIMEOUT);
  mState = mConn->IsReady() ? EState::Connected : EState::Disconnected;
  if (mState == EState::Connected)
    OnConnectedEvent.Raise();
  else
    Log::Warning("No connection to the chat server: {}", mConn->GetLastError());
}

void ChatServer::Disconnect() {
  if (mState == EState::Disconnected) return;
  mOwner.StopRoutines();
  mConn->Disconnect();
  mState = EState::Disconnected;
  mChannels.clear();
  mResponseHandlers.clear();
}

void ChatServer::Ping(engine::Callback<bool> done) {
  if (mState == EState::Connected)
    mOwner.Run(PingConnection(std::move(done)));
  else
    done(false);
}

Routine<> ChatServer::PingConnection(engine::Callback<bool> done) { done(co_await mConn->Ping(PING_TIMEOUT)); }

void ChatServer::Update() {
  if (!mConn) return;
  if (mConn->IsConnected() && !mConn->Update()) {
    Log::Info("Disconnected from the chat server: {}", mConn->GetLastError());
    if (mState == EState::Connected) Disconnect();
    mConn->Disconnect();  // one that is still opening notices by itself
  }
  if (const auto payload = mConn->GetRPCPackage()) Dispatch(*payload);
}

void ChatServer::Join(EChannel channel, const std::string& name) {
  if (mChannels[channel].name == name) return;
  Leave(channel);
  mChannels[channel].name = name;
  Request("join", name, [=, this](const json& answer) { Joined(channel, name, answer); });
}

void ChatServer::Joined(EChannel channel, const std::string& name, const json& answer) {
  if (mChannels[channel].name != name) return;  // left meanwhile
  if (!answer.value("ok", false)) {
    mChannels.erase(channel);
    return;
  }
  mChannels[channel].joined = true;
  // Some servers write an empty list as an empty object.
  const json history = answer.value("history", json::array());
  OnReceiveHistoryEvent.Raise(channel,
                              history.empty() ? std::vector<ProtoMessage>() : history.get<std::vector<ProtoMessage>>());
}

void ChatServer::Leave(EChannel channel) {
  if (const std::string name = mChannels[channel].name; !name.empty()) Request("leave", name, {});
  mChannels.erase(channel);
}

std::string ChatServer::GetChannelName(EChannel channel) const {
  const auto found = mChannels.find(channel);
  return found != mChannels.end() && found->second.joined ? found->second.name : std::string();
}

void ChatServer::Publish(EChannel channel, ProtoMessage message) {
  message.channel = GetChannelName(channel);
  if (message.channel.empty()) return;
  json sent = message;
  sent["proto"] = "msg";
  Send(sent);
}

void ChatServer::Request(const char* action, const std::string& channel, Answered answered) {
  Send({{"proto", "req"}, {"action", action}, {"session", ++mSessionId}, {"channel", channel}});
  if (answered) mResponseHandlers[mSessionId] = std::move(answered);
}

void ChatServer::Send(const json& message) {
  mConn->Send(message.dump(-1, ' ', false, json::error_handler_t::replace));
}

// A null value counts as absent, and every number becomes a whole one, which any field can take.
static bool Tidy(int, json::parse_event_t, json& value) {
  if (value.is_number_float()) value = std::abs(value.get<double>()) < 1e15 ? int64_t(value.get<double>()) : 0;
  return !value.is_null();
}

void ChatServer::Dispatch(const std::string& payload) try {
  const json message = json::parse(payload, Tidy);
  const std::string proto = message.value("proto", "");
  if (proto == "res") {
    if (const auto handler = mResponseHandlers.extract(message.value("session", int64_t{}))) handler.mapped()(message);
  } else if (proto == "msg") {
    const auto received = message.get<ProtoMessage>();
    if (received.channel == "world")
      OnReceiveMessageEvent.Raise(World, received);
    else if (!received.channel.empty() && received.channel == GetChannelName(Guild))
      OnReceiveMessageEvent.Raise(Guild, received);
  }
} catch (const json::exception& error) {
  Log::Debug("Unreadable chat message: {}", error.what());
}

}  // namespace net
