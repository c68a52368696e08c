#pragma once
#include <memory>

#include "engine/base/ref.h"
#include "state/heroes/attribute.h"

namespace state {

class HeroData;
class SkillTreeData;

// A troop kind with its level and the numbers that a battle takes from it. A hero's troop follows his level, breaks and
// stars; one without a hero keeps those that it was made with.
class CharacterData : public FighterValues {
 public:
  // Makes a hero's troop. The hero's UpdateAttributes() also computes the troop's.
  CharacterData(int id, HeroData* hero, std::shared_ptr<SkillTreeData> skillTree);
  // Call UpdateAttributes() next.
  CharacterData(int id, int level, int star, int breakCount, std::shared_ptr<SkillTreeData> skillTree);

  int Id;  // row of the Characters table
  int Level = 0;
  int Break = 0;
  int Star = 0;
  engine::Ref<HeroData> Hero;
  std::shared_ptr<SkillTreeData> SkillTree;  // of the army type; null: none

  void UpdateAttributes();
  void UpdateSkillTreeData(std::shared_ptr<SkillTreeData> skillTree);
  void SetHero(HeroData* hero);           // recomputes nothing
  void PrintUpdateAttributesLog() const;  // the computation step by step, for the debug log
};

}  // namespace state
