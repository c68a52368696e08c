// How many connections a listening port keeps.
#pragma once
#include <algorithm>
#include <list>

namespace localserver {

// Makes room for one more guest. When all places are taken, the one whose `claim` is the smallest gives up his; of
// equals, whoever came first. So connections can neither use up the program's files nor keep a player out.
template <class Guest, class Claim>
void MakeRoom(std::list<Guest>& guests, Claim claim) {
  constexpr std::size_t MostGuests = 32;
  if (guests.size() >= MostGuests) guests.erase(std::ranges::min_element(guests, {}, claim));
}

}  // namespace localserver
