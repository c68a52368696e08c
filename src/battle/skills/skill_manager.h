// The skills that are at work in the battle. They are stepped after the groups and before the projectiles, so a skill
// takes its first step in the battle step of its cast.
#pragma once
#include <vector>

namespace battle {

class BaseSkill;
class StateWalk;
class Unit;

struct SkillManager {
  static void Init() { Clear(); }
  // Makes the skill, numbers it and adds it. A skill that cannot be made is logged and gives null.
  static BaseSkill* CreateSkill(int rid, Unit& caller);
  static void Add(BaseSkill& skill);  // numbers it and runs its OnCreate
  // Steps each skill, then ends those that have finished or were interrupted. An error ends its skill alone.
  static void GameUpdate();
  static const std::vector<BaseSkill*>& FindAll() { return mActiveSkills; }

  static void Reset();  // ends every skill
  static void Deinit() { Reset(); }
  static void Clear();  // forgets them without their Deinit

  static void Walk(StateWalk& walk);

 private:
  static inline std::vector<BaseSkill*> mActiveSkills;  // as they were made
  static inline int mCurrentUsedId = 0;
};

}  // namespace battle
