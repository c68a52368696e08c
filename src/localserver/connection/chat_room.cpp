#include "localserver/connection/chat_room.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "localserver/connection/game_server.h"
#include "localserver/world/clock.h"

namespace localserver {

using nlohmann::json;

// Together they fit the one frame that answers a join.
static constexpr std::size_t MessagesKept = 30, LongestMessage = 2000;

void ChatRoom::Admit() {
  while (auto socket = mListener.Accept()) mGuests.push_back({.link = Link(std::move(socket), ++mLastId, faults)});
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
  const std::int64_t guild = mGame.GuildOf(guest.link.clientDigest);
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
  json message = json::parse(text);
  const std::string channel = message.at("channel");
  if (message.at("proto") == "msg") {
    message["t"] = Now();
    if (guest.channels.contains(channel) && MayUse(guest, channel)) Tell(channel, message.dump());
    return;
  }
  json answer = {{"proto", "res"}, {"session", message.at("session")}, {"ok", true}, {"error", ""}};
  if (message.at("action") == "leave") {
    guest.channels.erase(channel);
  } else if (faults.refuseJoin || !MayUse(guest, channel)) {
    answer["ok"] = false;
  } else {
    guest.channels.insert(channel);
    answer["history"] = json::array();
    for (const std::string& said : mHistory[channel]) answer["history"].push_back(json::parse(said));
  }
  guest.link.Write(net::HEADER_RPC, answer.dump());
}

}  // namespace localserver
