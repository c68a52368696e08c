#include "net/chat_manager.h"

#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Chat.h"
#include "data/tables/ChatData.h"
#include "data/tables/Localization.h"
#include "engine/base/random.h"
#include "net/ports.h"

namespace net {

using data::Loc;
using engine::Random;
using enum ChatServer::EChannel;
using enum ChatServer::MsgTypeEnum;

void ChatManager::Created() {
  mChatServer.OnConnectedEvent.Add(this, [this] {
    mChatServer.Join(World, "world");
    JoinGuildChat();
  });
  mChatServer.OnReceiveHistoryEvent.Add(this, &ChatManager::ReceiveHistory);
  mChatServer.OnReceiveMessageEvent.Add(this, &ChatManager::Receive);
}

void ChatManager::EnterHome(ChatView& panel, const std::string& playerId, const std::string& host, int port) {
  mPanel = &panel;
  if (mChatServer.SetAddress(playerId, host, port))
    for (auto& messages : mChatMsgs) messages.clear();
  if (!IsConnected()) return Connect();  // which brings the history
  for (const EChannel channel : {World, Guild})
    panel.Push(channel, {mChatMsgs[channel].begin(), mChatMsgs[channel].end()});
}

void ChatManager::JoinGuildChat() {
  const int64_t guild = Ports::player->GuildId();
  if (guild <= 0)
    LeaveGuildChat();
  else if (IsConnected())
    mChatServer.Join(Guild, fmt::format("guild_{}", guild));
}

void ChatManager::LeaveGuildChat() {
  mChatServer.Leave(Guild);
  Clear(Guild);
}

void ChatManager::Keep(EChannel channel, const ProtoMessage& message) {
  auto& messages = mChatMsgs[channel];
  messages.push_back(message);
  if (messages.size() > MAX_MSG) messages.pop_front();
}

void ChatManager::Clear(EChannel channel) {
  mChatMsgs[channel].clear();
  if (mPanel) mPanel->ClearChannelMessage(channel);
}

void ChatManager::Receive(EChannel channel, const ProtoMessage& message) {
  Keep(channel, message);
  if (mPanel) mPanel->Push(channel, message);
}

void ChatManager::ReceiveHistory(EChannel channel, const std::vector<ProtoMessage>& messages) {
  Clear(channel);
  for (const ProtoMessage& message : messages) Keep(channel, message);
  if (mPanel) mPanel->Push(channel, messages);
  if (channel == World) Run(FakeChat());
}

bool ChatManager::Submit(EChannel channel, const std::string& text) {
  if (!IsConnected()) {
    Ports::screen->RedMessage(Loc::Str(data::ERId::LOC_OFFLINE));
    Connect();
    return false;
  }
  PlayerPort& player = *Ports::player;
  ProtoMessage message{.body = text};
  message.parameters = {.UserName = player.Name(),
                        .Level = std::to_string(player.Level()),
                        .Head = player.Head(),
                        .HeadFrame = player.HeadFrame()};
  mChatServer.Publish(channel, std::move(message));
  return true;
}

void ChatManager::Expanded() { Connect(); }

// The line that a player of this level hears next.
static int DrawLine(const data::ChatRecord& row) {
  const std::pair<int, int> lines[] = {{row.Chat1, row.Chat1weight},
                                       {row.Chat2, row.Chat2weight},
                                       {row.Chat3, row.Chat3weight},
                                       {row.Chat4, row.Chat4weight},
                                       {row.Chat5, row.Chat5weight}};
  int total = 0;
  for (const auto& [id, weight] : lines) total += weight;
  int drawn = Random::Int(0, total);
  for (const auto& [id, weight] : lines)
    if ((drawn -= weight) <= 0) return id;  // "at most": the first one can win with a weight of 0
  return lines[4].first;
}

engine::Routine<> ChatManager::FakeChat() {
  const std::vector<data::ChatRecord>& rows = data::ChatCsvData::Data;
  while (!rows.empty()) {
    const int level = Ports::player->Level();
    const auto fits = [=](const data::ChatRecord& row) { return row.LevelMin <= level && level <= row.LevelMax; };
    const auto found = std::ranges::find_if(rows, fits);
    const data::ChatRecord& row = found != rows.end() ? *found : rows.back();
    PushFakeChat(DrawLine(row));
    co_await engine::RealSeconds(float(Random::Int(row.TimeMin, row.TimeMax)));
  }
}

void ChatManager::PushFakeChat(int chatDataId) {
  struct Kind {
    std::string_view type;
    EChannel channel;
    ChatServer::MsgTypeEnum message;
  };
  static constexpr Kind kinds[] = {{"CHAT", World, MESSAGE},
                                   {"GUILDCHAT", Guild, MESSAGE},
                                   {"SYSTEM", World, SYSTEM},
                                   {"ANNOUNCEMENT", World, NOTICE}};
  using data::ChatDataCsvData;
  const auto kind = std::ranges::find(kinds, ChatDataCsvData::Type(chatDataId), &Kind::type);
  if (kind == std::end(kinds)) return;
  ProtoMessage message{.channel = mChatServer.GetChannelName(kind->channel),
                       .body = Loc::Str(ChatDataCsvData::ChatDetail(chatDataId)),
                       .t = core::TimeUtility::ToServerTime(core::TimeClock::Now())};
  message.parameters = {
      .Type = kind->message, .UserName = Loc::Str(ChatDataCsvData::ChatName(chatDataId)), .Level = "1"};
  Receive(kind->channel, message);
}

}  // namespace net
