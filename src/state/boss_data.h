#pragma once
#include "core/decimal.h"

namespace state {

class BossData {
 public:
  // Call UpdateAttributes() next.
  BossData(int id, int level, int star, int skillLevel) : Id(id), Level(level), Star(star), SkillLevel(skillLevel) {}

  int Id;  // row of the Boss table
  int Level;
  int Star;
  int SkillLevel;

  int HP = 0;
  int Damage = 0;
  int Armor = 0;
  int MagicDef = 0;
  core::Decimal Speed;
  core::Decimal AttackSpeed;
  core::Decimal AttackRadius;

  void UpdateAttributes();
};

struct TowerData {
  int Id;  // row of the Towers table
  int Level;
  int Star;
};

}  // namespace state
