#include "localserver/connection/chat_room.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "localserver/connection/door.h"
#include "localserver/connection/game_server.h"
#include "localserver/guild/guild.h"
#include "localserver/realm.h"
#include "localserver/world/clock.h"
#include "localserver/world/persons.h"
#include "localserver/world/texts.h"
#include "net/chat_server.h"

namespace localserver {

using nlohmann::json;

// Together they fit the one frame that answers a join.
static constexpr std::size_t LinesKept = 30, LongestMessage = 2000;
static constexpr std::string_view WorldChannel = "world";

// A line as all hear it. Only its words come from the speaker, so he can speak neither for another nor for the system.
static json ChatMessage(const World& world, const std::string& channel, const SavedLine& line) {
  const Person person = PersonOf(world, line.speaker);
  const auto guild = FindGuild(world, line.speaker);
  const json parameters = {{"Type", net::ChatServer::MESSAGE},
                           {"UserName", person.name},
                           {"Level", std::to_string(person.level)},
                           {"Head", person.head},
                           {"HeadFrame", person.frame},
                           {"Role", guild ? RoleOf(*guild, line.speaker) : 0}};
  return {{"proto", "msg"},
          {"channel", channel},
          {"body", Text({line.text, line.words})},
          {"t", +line.time},
          {"parameters", parameters}};
}

// What was said before `guest` came. In a guild only its invented members talk.
static Records<SavedLine> SmallTalk(const World& world, int64_t guest, const std::string& channel) {
  constexpr int64_t Pause = 190;  // seconds between two lines
  const bool isWorld = channel == WorldChannel;
  Ids talkers;
  if (isWorld) {
    for (const int64_t number : {840, 2650, 120, 2650, 1310, 17}) talkers.push_back(InventedId(number));
  } else {
    for (const int64_t member : IdsOf(FindGuild(world, guest)->members))
      if (IsInvented(member) && member != InventedId(AbsentNumber)) talkers.push_back(member);
  }
  const int first = isWorld ? LOC_SERVER_WORLD_TALK_1 : LOC_SERVER_GUILD_TALK_1;
  const int last = isWorld ? LOC_SERVER_WORLD_TALK_6 : LOC_SERVER_GUILD_TALK_3;
  Records<SavedLine> said;
  for (int text = first; text <= last && said.size() < talkers.size(); ++text)
    said.push_back(
        Make<SavedLine>({.text = text, .speaker = talkers[said.size()], .time = Now() - (last - text + 1) * Pause}));
  return said;
}

static Records<SavedLine> EarlierLines(const World& world, int64_t guest, const std::string& channel) {
  if (channel != WorldChannel)
    if (const auto guild = FindGuild(world, guest); !guild->chat.empty()) return guild->chat;
  return SmallTalk(world, guest, channel);
}

void ChatRoom::Admit() {
  const auto claim = [](const Guest& guest) { return std::pair(!guest.channels.empty(), guest.link.lastHeard); };
  OpenDoor(mListener, mGuests, claim,
           [this](auto socket) { return Guest{.link = Link(std::move(socket), ++mLastId, faults)}; });
}

void ChatRoom::Step() {
  for (Guest& guest : mGuests)
    if (guest.link.IsOpen()) Serve(guest);
  for (Guest& guest : mGuests) guest.link.Flush();
  mGuests.remove_if([](const Guest& guest) { return !guest.link.IsOpen(); });
}

void ChatRoom::Serve(Guest& guest) try {
  guest.link.Receive();
  while (const auto frame = guest.link.Next())
    if (frame->type == net::HEADER_RPC) Hear(guest, frame->payload);
} catch (const std::exception& error) {
  engine::Log::Warning("The local chat server hangs up: {}", error.what());
  guest.link.Close();
}

bool ChatRoom::MayUse(const Guest& guest, const std::string& channel) const {
  if (channel == WorldChannel) return true;
  const auto account = Find(mGame.GetRealm().store.Read().accounts, mGame.PlayerOf(guest.link.clientDigest));
  const int64_t guild = account ? +account->player->guildId : 0;
  return guild != 0 && channel == fmt::format("guild_{}", guild);
}

void ChatRoom::Tell(const std::string& channel, const SavedLine& line) {
  Store& store = mGame.GetRealm().store;
  const std::string message = ChatMessage(store.Read(), channel, line).dump();
  if (message.size() > LongestMessage) return;
  Records<SavedLine>& history = mHistory[channel];
  Append(history, Make(line), LinesKept);
  if (channel != WorldChannel) store.Change([&](World& world) { FindGuild(world, line.speaker)->chat = history; });
  for (Guest& guest : mGuests)
    if (guest.channels.contains(channel) && MayUse(guest, channel)) guest.link.Write(net::HEADER_RPC, message);
}

void ChatRoom::Hear(Guest& guest, const std::string& text) {
  if (text.size() > LongestMessage) return;
  const World& world = mGame.GetRealm().store.Read();
  const int64_t player = mGame.PlayerOf(guest.link.clientDigest);
  const json message = json::parse(text);
  const std::string channel = message.at("channel");
  if (message.at("proto") == "msg") {
    if (player != 0 && guest.channels.contains(channel) && MayUse(guest, channel))
      Tell(channel, {.words = message.at("body").get<std::string>(), .speaker = player, .time = Now()});
    return;
  }
  json answer = {{"proto", "res"}, {"session", message.at("session")}, {"ok", true}, {"error", ""}};
  if (message.at("action") == "leave") {
    guest.channels.erase(channel);
  } else if (faults.refuseJoin || !MayUse(guest, channel)) {
    answer["ok"] = false;
  } else {
    guest.channels.insert(channel);
    if (!mHistory.contains(channel)) mHistory[channel] = EarlierLines(world, player, channel);
    answer["history"] = json::array();
    for (const auto& line : mHistory[channel]) answer["history"].push_back(ChatMessage(world, channel, *line));
  }
  guest.link.Write(net::HEADER_RPC, answer.dump());
}

}  // namespace localserver
