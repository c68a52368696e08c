// How many connections a listening port keeps.
#pragma once
#include <algorithm>
#include <list>

#include "engine/device/tcp.h"

namespace localserver {

// Lets in whoever is waiting. When all places are taken, the one whose `claim` is the smallest gives up his; of equals,
// whoever came first. So connections can neither use up the program's files nor keep a player out. Those who come
// together don't take each other's places, as none of them has said yet who he is.
template <class Guest, class Claim, class Welcome>
void OpenDoor(engine::TcpListener& door, std::list<Guest>& guests, Claim claim, Welcome welcome) {
  constexpr std::size_t Places = 32;
  std::list<Guest> newcomers;
  while (newcomers.size() < Places) {
    auto socket = door.Accept();
    if (!socket) break;
    newcomers.push_back(welcome(std::move(socket)));
    if (guests.size() + newcomers.size() > Places) guests.erase(std::ranges::min_element(guests, {}, claim));
  }
  guests.splice(guests.end(), newcomers);
}

}  // namespace localserver
