// Heroes and maps for trials.
#pragma once
#include <vector>

#include "battle/core/kinds.h"
#include "battle/setup/files/map_file.h"
#include "core/random.h"

namespace battle {

BattleFile MapFileOf(int level);  // a row of MapLevel

// Different heroes of the roster who lead one of these armies; None allows any.
std::vector<int> PickHeroes(int count, EArmyType armies, core::LCG& random);

// Heroes with the stars, promotions and gear that are usual at their levels.
class Lineup {
 public:
  // Takes them in until they have that power together; when all are in, raises one after the other.
  static Lineup OfPower(const std::vector<int>& heroes, int power);
  // Of a player who reaches this level of the first chapter and has done only what the tutorials ask for.
  static Lineup OfNewcomer(int mapLevel, int most);

  std::vector<int> Ids() const;
  BattleFile File() const;

 private:
  struct Member {
    int id, level;
  };
  int Power() const;
  std::vector<Member> mMembers;
};

// The map with these heroes, at its own level and without its drill, in place of its enemies.
BattleFile DuelMap(const BattleFile& map, const std::vector<int>& heroes);
BattleFile WithEnemiesScaled(const BattleFile& map, float share);

}  // namespace battle
