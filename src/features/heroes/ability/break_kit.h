// The kit that a hero needs for his next promotion: up to five pieces, by his army type and break level.
#pragma once
#include "state/heroes/hero_data.h"

namespace features {

struct BreakPiece {
  static constexpr int Places = 5;

  int item = -1;  // below 0: no piece belongs here at this break level
  int needed = 0, held = 0;
  int heroLevel = 0;  // the level that the hero needs for this piece
  bool isOfLevel = false, fitted = false;
  std::string heroAttribute, troopAttribute;  // what it raises, and by how much
  int heroGain = 0, troopGain = 0;

  bool IsUsed() const { return item >= 0; }
  bool IsHeld() const { return held >= needed; }
  bool CanEquip() const { return IsUsed() && !fitted && IsHeld() && isOfLevel; }
};

BreakPiece BreakPieceOf(const state::HeroData& hero, int place);

int PassiveSkillLearntAt(int heroId, int breakLevel);  // 0: none

}  // namespace features
