// How a player chooses heroes who reads what a level shows: its enemies' plates.
#pragma once
#include <algorithm>
#include <map>
#include <vector>

#include "battle/core/battle_helper.h"
#include "battle/units/unit_helper.h"
#include "data/tables/Heroes.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"

namespace battle {

// The army of more than half of a level's groups; None if there is none.
inline EArmyType LeadingArmy(int level) {
  const std::vector<state::EnemyData>* const enemies = state::GameData::LevelEnemy(level);
  std::map<EArmyType, int> groups;
  for (const state::EnemyData& enemy : enemies ? *enemies : std::vector<state::EnemyData>())
    if (enemy.Character != 0) ++groups[UnitHelper::GetUnitArmyType(enemy.Character)];  // else it is a tower
  for (const auto& [army, count] : groups)
    if (2 * count > std::ssize(*enemies)) return army;
  return EArmyType::None;
}

// What a hero is worth on a level, as a share of his might: more if his army beats the one that leads the enemies, less
// if it is beaten by them.
inline double WorthAgainst(EArmyType leading, int hero) {
  const EArmyType own = UnitHelper::GetUnitArmyType(data::HeroesCsvData::CharacterType(hero));
  return BattleHelper::IsPerferredArmyType(own, leading)   ? 1.25
         : BattleHelper::IsPerferredArmyType(leading, own) ? 0.8
                                                           : 1;
}

// The `most` heroes of `roster` who are worth most on a level. `might` gives a hero's fight power.
std::vector<int> ChooseHeroes(int level, std::vector<int> roster, int most, auto&& might) {
  const EArmyType leading = LeadingArmy(level);
  std::ranges::stable_sort(roster, std::ranges::greater(),
                           [&](int hero) { return WorthAgainst(leading, hero) * double(might(hero)); });
  roster.resize(std::min(roster.size(), size_t(most)));
  return roster;
}

}  // namespace battle
