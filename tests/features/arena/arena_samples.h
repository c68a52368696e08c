// Records as the server sends them, with long names and large numbers.
#pragma once
#include "features/profile/player_icons.h"
#include "proto/arena.sproto.h"

namespace features {

// Levels fall from 80 while battle power rises from 1000, so the first hero leads by level and the
// last by power. With five heroes brk runs 9, 7, 5, 3, 1; a sixth would get -1. A count of 0 gives
// an empty list.
inline HeroBases SampleHeroes(int first, int count = 5) {
  HeroBases heroes;
  for (int i = 0; i < count; ++i)
    heroes.push_back(proto::Make<state::wire::HeroBase>(
        {.id = first + i, .lv = 80 - i, .evl = 8 - i, .brk = 9 - 2 * i, .battlePower = 1000 + i}));
  return heroes;
}

// Ranks grow with the cube of the index, 1, 38, 297 and 1000, which fills the label with one to
// four digits. The hero ids start one higher for each opponent, so neighbours differ in their
// first hero.
inline state::wire::ArenaRefreshOpponents::response SampleOpponents(int count = 4) {
  state::wire::ArenaRefreshOpponents::response offer{.arenaRank = 40, .arenaPoint = 1234567, .battlePower = 7654321};
  for (int i = 0; i < count; ++i)
    offer.opponents.push_back(proto::Make<state::wire::ArenaPlayer>({.id = 10 + i,
                                                                     .name = i % 2 ? "[ff0000]Rolf" : "Wollaston·Wilma",
                                                                     .level = 80,
                                                                     .heroes = SampleHeroes(104 + i),
                                                                     .battlePower = 1234567,
                                                                     .arenaPoint = 1234567,
                                                                     .arenaRank = 1 + i * i * i * 37,
                                                                     .winPoint = 30,
                                                                     .head = 1002 + i,
                                                                     .frame = 2004 + i}));
  return offer;
}

}  // namespace features
