// How a player chooses heroes who looks at his enemies first.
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

// The army of more than half of these troops; None if there is none.
inline EArmyType LeadingArmy(const std::vector<int>& troops) {
  std::map<EArmyType, int> groups;
  for (const int troop : troops)
    if (troop != 0) ++groups[UnitHelper::GetUnitArmyType(troop)];  // else it is a tower
  for (const auto& [army, count] : groups)
    if (2 * count > std::ssize(troops)) return army;
  return EArmyType::None;
}

// The army that leads a level's enemies.
inline EArmyType LeadingArmy(int level) {
  std::vector<int> troops;
  if (const std::vector<state::EnemyData>* const enemies = state::GameData::LevelEnemy(level))
    for (const state::EnemyData& enemy : *enemies) troops.push_back(enemy.Character);
  return LeadingArmy(troops);
}

// What a hero is worth against enemies whom an army leads, as a share of his might: more if his own beats it, less if
// it is beaten by it.
inline double WorthAgainst(EArmyType leading, int hero) {
  const EArmyType own = UnitHelper::GetUnitArmyType(data::HeroesCsvData::CharacterType(hero));
  return BattleHelper::IsPerferredArmyType(own, leading)   ? 1.25
         : BattleHelper::IsPerferredArmyType(leading, own) ? 0.8
                                                           : 1;
}

// The `most` heroes of `roster` who are worth most against such enemies. `might` gives a hero's fight power.
std::vector<int> ChooseHeroes(EArmyType leading, std::vector<int> roster, int most, auto&& might) {
  std::ranges::stable_sort(roster, std::ranges::greater(),
                           [&](int hero) { return WorthAgainst(leading, hero) * double(might(hero)); });
  roster.resize(std::min(roster.size(), size_t(most)));
  return roster;
}

}  // namespace battle
