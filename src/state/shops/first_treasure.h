// What lies in every player's first treasure. A tutorial shows it before the server gives it, so both read it here.
#pragma once
#include <utility>

#include "data/tables/Heroes.h"
#include "data/tables/Item.h"

namespace state {

constexpr int FirstTreasureHeroes[] = {data::ERId::HERO_BAREN, data::ERId::HERO_THEO};

constexpr std::pair<int, int> FirstTreasureItems[] = {{data::ERId::ITEM_EMBLEM_DRAGON, 3},
                                                      {data::ERId::ITEM_EMBLEM_WOLER, 4},
                                                      {data::ERId::ITEM_EMBLEM_GEERS, 3},
                                                      {data::ERId::ITEM_EMBLEM_BLACE, 5},
                                                      {data::ERId::ITEM_CORPS_BREAK_KNIGHT_PURPLE_1, 30},
                                                      {data::ERId::ITEM_CORPS_BREAK_INFANTRY_PURPLE_2, 30},
                                                      {data::ERId::ITEM_GOLD_PACKAGE_2, 2},
                                                      {data::ERId::ITEM_BATTLE_SOUL_PACKAGE_1, 3},
                                                      {data::ERId::ITEM_CORPS_BREAK_ARCHER_WHITE_1, 200}};

}  // namespace state
