// The chat of the whole game: it holds the connection and the last messages of each channel, whatever scene runs, and
// feeds the chat panel while there is one.
#pragma once
#include <deque>
#include <string>

#include "engine/scene/singleton.h"
#include "net/chat_server.h"

namespace net {

// The chat panel of the home screen. It calls ChatManager::Submit() and Expanded().
class ChatView : public engine::Component {
 public:
  using EChannel = ChatServer::EChannel;
  using ProtoMessage = ChatServer::ProtoMessage;
  virtual void Push(EChannel channel, const ProtoMessage& message) = 0;
  virtual void Push(EChannel channel, const std::vector<ProtoMessage>& messages) = 0;  // earlier ones first
  virtual void ClearChannelMessage(EChannel channel) = 0;
};

class ChatManager : public engine::Singleton<ChatManager> {
 public:
  using EChannel = ChatServer::EChannel;
  using ProtoMessage = ChatServer::ProtoMessage;
  static constexpr size_t MAX_MSG = 50;  // kept for each channel

  // Called when the home screen opens: shows the kept messages in its panel, or connects the chat, which brings its
  // history. After a change of player or server the old messages are dropped.
  void EnterHome(ChatView& panel, const std::string& playerId, const std::string& host, int port);

  void Connect() { mChatServer.Connect(); }
  void Disconnect() { mChatServer.Disconnect(); }  // also for a restart of the game
  bool IsConnected() const { return mChatServer.State() == ChatServer::EState::Connected; }
  void Ping(engine::Callback<bool> done) { mChatServer.Ping(std::move(done)); }

  // Called whenever the player's guild changes: joins the guild's channel, or leaves it when he is in no guild.
  void JoinGuildChat();
  void LeaveGuildChat();

  // Sends a text that the panel has checked. False when there is no connection; the player has been told.
  bool Submit(EChannel channel, const std::string& text);
  void Expanded();                    // the panel was opened: tries again to connect
  void PushFakeChat(int chatDataId);  // a scripted line, as if it had come in
  void Receive(EChannel channel, const ProtoMessage& message);

  void Created() override;
  void Update() override { mChatServer.Update(); }

 private:
  void ReceiveHistory(EChannel channel, const std::vector<ProtoMessage>& messages);
  void Keep(EChannel channel, const ProtoMessage& message);
  void Clear(EChannel channel);
  engine::Routine<> FakeChat();

  ChatServer mChatServer{*this};
  engine::Ref<ChatView> mPanel;           // null outside the home screen
  std::deque<ProtoMessage> mChatMsgs[2];  // by channel, the oldest first
};

}  // namespace net
