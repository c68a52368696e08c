// Which battle the player has chosen. A home screen fills it in before it loads the battle scene.
#pragma once
#include <cstdint>
#include <string>

#include "state/levels/level_data.h"

namespace battle {

using ELevelType = state::LevelData::EType;

struct StartByHomeData {
  int LevelId = 0;                    // row of MapLevel; 0: none
  int AttackOnId = 0;                 // drill: row of PlayModeAttackOn
  int AttackOnSubLevelId = 0;         // its difficulty, from 1
  int CorpsBattleId = 0;              // corps trial: row of CorpsBattle
  int CrusadeChallengeId = 0;         // crusade: the level, from 1
  int CrusadeChallengeSelected = 0;   // the battle chosen there
  int ArenaRevengeBattleId = 0;       // 0: an ordinary arena battle
  std::int64_t ArenaBattleToken = 0;  // goes back to the server with the result

  ELevelType LevelType() const;  // looks it up in MapLevel; None without a level
  std::string ToString() const;
};

// The choice for the battle that is being fought. Simulation code reads it only to set a battle up: a running one has
// its terms (battle_terms.h).
//
// features::EnterBattle() fills it. It outlasts the battle, so that home can lead back to where the player came from;
// then HomeHUD::CheckPopups() clears the level, and with it LevelType(). The landing scene clears it whole.
inline StartByHomeData startByHomeData;

}  // namespace battle
