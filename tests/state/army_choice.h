// How a player chooses heroes who reads what a level shows: its enemies' plates.
#pragma once
#include <algorithm>
#include <map>
#include <vector>

#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "state/game_data.h"
#include "state/heroes/army_type.h"
#include "state/levels/level_data.h"

namespace state {

inline EArmyType ArmyOfTroop(int character) {
  using enum EArmyType;
  constexpr EArmyType Numbered[] = {None, Melee, Rider, Ranged};  // as the sheets number them
  return Numbered[data::CharactersCsvData::ArmyType(character)];
}
inline EArmyType ArmyOfHero(int hero) { return ArmyOfTroop(data::HeroesCsvData::CharacterType(hero)); }

inline EArmyType WhoBeats(EArmyType army) {
  using enum EArmyType;
  return army == Melee ? Ranged : army == Ranged ? Rider : army == Rider ? Melee : None;
}

// The army of more than half of a level's groups; None if there is none.
inline EArmyType LeadingArmy(int level) {
  const std::vector<EnemyData>* const enemies = GameData::LevelEnemy(level);
  std::map<EArmyType, int> groups;
  for (const EnemyData& enemy : enemies ? *enemies : std::vector<EnemyData>())
    if (data::CharactersCsvData::Data.contains(enemy.Character))  // no tower or boss
      ++groups[ArmyOfTroop(enemy.Character)];
  for (const auto& [army, count] : groups)
    if (2 * count > std::ssize(*enemies)) return army;
  return EArmyType::None;
}

// What a hero is worth on a level, as a share of his might: more if his army beats the one that leads the enemies, less
// if it is beaten by them.
inline double WorthAgainst(EArmyType leading, int hero) {
  if (leading == EArmyType::None) return 1;
  const EArmyType own = ArmyOfHero(hero);
  return own == WhoBeats(leading) ? 1.25 : leading == WhoBeats(own) ? 0.8 : 1;
}

// The `most` heroes of `roster` who are worth most on a level. `might` gives a hero's fight power.
std::vector<int> ChooseHeroes(int level, std::vector<int> roster, int most, auto&& might) {
  const EArmyType leading = LeadingArmy(level);
  std::ranges::stable_sort(roster, std::ranges::greater(),
                           [&](int hero) { return WorthAgainst(leading, hero) * double(might(hero)); });
  roster.resize(std::min(roster.size(), size_t(most)));
  return roster;
}

}  // namespace state
