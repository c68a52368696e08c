// A full treasure for the inn's tests.
#pragma once
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "proto/shared.sproto.h"
#include "state/game_data.h"

namespace features {

inline proto::Records<state::wire::Reward> TenCardsAndABonus() {
  using namespace data::ERId;
  using namespace state::wire;
  proto::Records<Reward> rewards;
  for (const int hero : {HERO_BAREN, HERO_THEO})
    rewards.push_back(proto::Make(Reward{.hero = proto::Make(Hero{.id = hero})}));
  for (const int item : {ITEM_EMBLEM_DRAGON, ITEM_EMBLEM_WOLER, ITEM_RUNE, ITEM_EMBLEM_BLACE,
                         ITEM_CORPS_BREAK_KNIGHT_PURPLE_1, ITEM_CORPS_BREAK_INFANTRY_PURPLE_2, ITEM_GOLD_PACKAGE_2,
                         ITEM_BATTLE_SOUL_PACKAGE_1, ITEM_CORPS_BREAK_ARCHER_WHITE_1})
    rewards.push_back(proto::Make(Reward{.id = item, .count = 30}));
  return rewards;
}

}  // namespace features
