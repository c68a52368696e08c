#pragma once
#include "battle/core/kinds.h"
#include "battle/units/unit_helper.h"
#include "data/tables/PassiveSkill.h"

namespace battle {

// The trained skills that make a troop hit one kind of troop harder.
struct BattlePassiveSkill {
  // Returns the share that is added to the damage, such as 0.15, or 0 if the skill is not the one against that kind.
  static FInt GetDamageMadeFactor(int passiveSkillId, int characterType, bool isPvP) {
    constexpr int FirstSkill = data::ERId::PASSIVE_SKILL_BREAK_SWORDMAN;
    constexpr int Against[] = {chara::Swordman,    chara::HeavyWarrior, chara::Archer,
                               chara::Crossbowman, chara::MaceKnight,   chara::HolyKnight};
    if (passiveSkillId < FirstSkill || passiveSkillId >= FirstSkill + std::ssize(Against)) return 0;
    if (Against[passiveSkillId - FirstSkill] != characterType) return 0;
    return isPvP ? 0.05_fi : 0.15_fi;
  }
};

}  // namespace battle
