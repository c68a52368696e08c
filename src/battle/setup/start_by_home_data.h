// Which battle the player has chosen. A home screen fills it in before it loads the battle scene.
#pragma once
#include <cstdint>
#include <string>

#include "state/levels/level_data.h"

namespace battle {

using ELevelType = state::LevelData::EType;

struct StartByHomeData {
  int LevelId = 0;                    // row of MapLevel; 0: none
  int AttackOnId = 0;                 // troops challenge: row of PlayModeAttackOn
  int AttackOnSubLevelId = 0;         // its difficulty, from 1
  int CorpsBattleId = 0;              // corps challenge: row of CorpsBattle
  int CrusadeChallengeId = 0;         // crusade: the level, from 1
  int CrusadeChallengeSelected = 0;   // the battle chosen there
  int ArenaRevengeBattleId = 0;       // 0: an ordinary arena battle
  std::int64_t ArenaBattleToken = 0;  // goes back to the server with the result

  ELevelType LevelType() const;  // looks it up in MapLevel; None without a level
  std::string ToString() const;
};

// Of the battle that is being fought. It stays until the next one is chosen, or the game returns to the landing scene.
inline StartByHomeData startByHomeData;

}  // namespace battle
