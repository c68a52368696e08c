#include "localserver/chat_room.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "localserver/holdings.h"

namespace localserver {

using nlohmann::json;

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

void ChatRoom::Hear(Guest& guest, const std::string& text) {
  json message = json::parse(text);
  const std::string channel = message.at("channel");
  if (message.at("proto") == "msg") {
    message["t"] = Now();
    const std::string said = message.dump();
    for (Guest& other : mGuests)
      if (other.channels.contains(channel)) other.link.Write(net::HEADER_RPC, said);
    return;
  }
  json answer = {{"proto", "res"}, {"session", message.at("session")}, {"ok", true}, {"error", ""}};
  if (message.at("action") == "leave") {
    guest.channels.erase(channel);
  } else if (faults.refuseJoin) {
    answer["ok"] = false;
  } else {
    guest.channels.insert(channel);
    answer["history"] = json::array();
    for (int i = 0; i < faults.history; ++i)
      answer["history"].push_back({{"proto", "msg"},
                                   {"channel", channel},
                                   {"body", std::to_string(i)},
                                   {"t", Now()},
                                   {"parameters", json::object()}});
  }
  guest.link.Write(net::HEADER_RPC, answer.dump());
}

}  // namespace localserver
