#pragma once
#include "battle/core/kinds.h"

namespace battle {

// The trained skills that make a troop hit one kind of troop harder.
struct BattlePassiveSkill {
  // Returns the share that is added to the damage, such as 0.15, or 0 if the skill is not the one against that kind.
  static FInt GetDamageMadeFactor(int passiveSkillId, int characterType, bool isPvP) {
    constexpr int FirstSkill = 109;
    constexpr int Against[] = {1, 7, 2, 9, 4, 8};
    if (passiveSkillId < FirstSkill || passiveSkillId >= FirstSkill + std::ssize(Against)) return 0;
    if (Against[passiveSkillId - FirstSkill] != characterType) return 0;
    return isPvP ? 0.05_fi : 0.15_fi;
  }
};

}  // namespace battle
