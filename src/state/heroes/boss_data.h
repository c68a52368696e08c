#pragma once
#include "state/heroes/attribute.h"

namespace state {

// A boss at the level and star that a battle gives him.
class BossData : public FighterValues {
 public:
  // Call UpdateAttributes() next.
  BossData(int id, int level, int star, int skillLevel) : Id(id), Level(level), Star(star), SkillLevel(skillLevel) {}

  int Id;  // row of the Boss table
  int Level;
  int Star;
  int SkillLevel;

  void UpdateAttributes();
};

struct TowerData {
  int Id;  // row of the Towers table
  int Level;
  int Star;
};

}  // namespace state
