// How many connections a listening port keeps.
#pragma once
#include <algorithm>
#include <list>

namespace localserver {

// Makes room for one more guest, and returns whether there is any. Whoever has been there longest of those who `mayGo`
// gives up his place: connections that say nothing can neither use up the program's files nor keep a player out.
template <class Guest, class MayGo>
bool MakeRoom(std::list<Guest>& guests, MayGo mayGo) {
  constexpr std::size_t MostGuests = 32;
  if (guests.size() < MostGuests) return true;
  const auto idle = std::ranges::find_if(guests, mayGo);
  if (idle == guests.end()) return false;
  guests.erase(idle);
  return true;
}

}  // namespace localserver
