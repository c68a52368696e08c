/*
 * Keeps the running skills in one list and takes each through Init, GameUpdate and Deinit. Making,
 * stepping and ending run inside GuardSkill, so an error in one skill leaves the others at work.
 */
#include "battle/skills/skill_manager.h"

#include "battle/core/guard_record.h"
#include "battle/skills/skill_factory.h"

namespace battle {
namespace {

bool GuardSkill(int rid, auto&& work) { return GuardRecord("skill", rid, work); }

void EndSkill(BaseSkill& skill) {
  GuardSkill(skill.RID, [&] { skill.Deinit(); });
}

}  // namespace

BaseSkill* SkillManager::CreateSkill(int rid, Unit& caller) {
  const bool made = GuardSkill(rid, [&] { Add(SkillTable::AllSkills().CreateInstance(rid, caller)); });
  // Add appends only after Init, so a skill that was started inside Init stands before this one,
  // and back() is the skill just made.
  return made ? mActiveSkills.back() : nullptr;
}

void SkillManager::Add(BaseSkill& skill) {
  skill.Init(++mCurrentUsedId);
  mActiveSkills.push_back(&skill);
}

void SkillManager::GameUpdate() {
  std::vector<BaseSkill*> ended;
  // By index, so that a skill may start another. That one waits for the next pass.
  for (std::size_t i = 0, count = mActiveSkills.size(); i < count; ++i) {
    BaseSkill& skill = *mActiveSkills[i];
    // Stays false if the step throws, so a failing skill is ended in the same pass.
    bool goesOn = false;
    GuardSkill(skill.RID, [&] {
      skill.GameUpdate();
      goesOn = !skill.IsFinished() && !skill.IsInterrupt;
    });
    if (!goesOn) ended.push_back(&skill);
  }
  for (BaseSkill* const skill : ended) {
    EndSkill(*skill);
    std::erase(mActiveSkills, skill);
  }
}

void SkillManager::Reset() {
  // The list is emptied first, so a Deinit that adds a skill cannot disturb this loop.
  for (BaseSkill* const skill : std::exchange(mActiveSkills, {})) EndSkill(*skill);
  Clear();
}

void SkillManager::Clear() {
  mActiveSkills.clear();
  mCurrentUsedId = 0;
}

void SkillManager::Walk(StateWalk& walk) {
  for (const BaseSkill* const skill : mActiveSkills) skill->Walk(walk);
}

}  // namespace battle
