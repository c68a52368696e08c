#pragma once

namespace state {

// What the chest behind a level of the crusade, from 1, brings a player. VIP players get more gold.
struct CrusadeChest {
  static CrusadeChest Of(int level, int playerLevel, int vip);
  int gold = 0, battleSoul = 0, coins = 0;
};

}  // namespace state
