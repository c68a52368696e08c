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
static constexpr std::size_t MessagesKept = 30, LongestMessage = 2000;

// A message as all hear it. Only its words come from the sender, so he can speak neither for another nor for the
// system.
static std::string ChatMessage(const World& world, int64_t sender, const std::string& channel, const std::string& body,
                               int64_t time) {
  const Person person = PersonOf(world, sender);
  const auto guild = FindGuild(world, sender);
  const json parameters = {{"Type", net::ChatServer::MESSAGE},
                           {"UserName", person.name},
                           {"Level", std::to_string(person.level)},
                           {"Head", person.head},
                           {"HeadFrame", person.frame},
                           {"Role", guild ? RoleOf(*guild, sender) : 0}};
  return json{{"proto", "msg"}, {"channel", channel}, {"body", body}, {"t", time}, {"parameters", parameters}}.dump();
}

// What was said before `guest` came. In a guild only its invented members talk.
static std::deque<std::string> SmallTalk(const World& world, int64_t guest, const std::string& channel) {
  constexpr int64_t Pause = 190;  // seconds between two lines
  const bool isWorld = channel == "world";
  Ids talkers;
  if (isWorld) {
    for (const int64_t number : {840, 2650, 120, 2650, 1310, 17}) talkers.push_back(InventedId(number));
  } else {
    for (const int64_t member : IdsOf(FindGuild(world, guest)->members))
      if (IsInvented(member) && member != InventedId(AbsentNumber)) talkers.push_back(member);
  }
  const int first = isWorld ? LOC_SERVER_WORLD_TALK_1 : LOC_SERVER_GUILD_TALK_1;
  const int last = isWorld ? LOC_SERVER_WORLD_TALK_6 : LOC_SERVER_GUILD_TALK_3;
  std::deque<std::string> said;
  for (int text = first; text <= last && said.size() < talkers.size(); ++text)
    said.push_back(ChatMessage(world, talkers[said.size()], channel, Text(text), Now() - (last - text + 1) * Pause));
  return said;
}

void ChatRoom::Admit() {
  const auto mayGo = [](const Guest& guest) { return guest.channels.empty(); };
  while (auto socket = mListener.Accept())
    if (MakeRoom(mGuests, mayGo)) mGuests.push_back({.link = Link(std::move(socket), ++mLastId, faults)});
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
  if (channel == "world") return true;
  const auto account = Find(mGame.GetRealm().store.Read().accounts, mGame.PlayerOf(guest.link.clientDigest));
  const int64_t guild = account ? +account->player->guildId : 0;
  return guild != 0 && channel == fmt::format("guild_{}", guild);
}

void ChatRoom::Tell(const std::string& channel, const std::string& message) {
  if (message.size() > LongestMessage) return;
  std::deque<std::string>& history = mHistory[channel];
  history.push_back(message);
  if (history.size() > MessagesKept) history.pop_front();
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
      Tell(channel, ChatMessage(world, player, channel, message.at("body"), Now()));
    return;
  }
  json answer = {{"proto", "res"}, {"session", message.at("session")}, {"ok", true}, {"error", ""}};
  if (message.at("action") == "leave") {
    guest.channels.erase(channel);
  } else if (faults.refuseJoin || !MayUse(guest, channel)) {
    answer["ok"] = false;
  } else {
    guest.channels.insert(channel);
    if (!mHistory.contains(channel)) mHistory[channel] = SmallTalk(world, player, channel);
    answer["history"] = json::array();
    for (const std::string& said : mHistory[channel]) answer["history"].push_back(json::parse(said));
  }
  guest.link.Write(net::HEADER_RPC, answer.dump());
}

}  // namespace localserver
