/*
 * Holds one map from skill record ids to maker functions, built on the first call of AllSkills,
 * and makes skills through it. An unknown id throws.
 */
#include "battle/skills/skill_factory.h"

#include "battle/hero_skills/hero_skills.h"
#include "battle/skills/generic_skills.h"
#include "data/tables/Skill.h"
#include "engine/base/log.h"

namespace battle {

const SkillTable& SkillTable::AllSkills() {
  static const SkillTable All = [] {
    SkillTable table;
    table.Add<TargetRecoverSkill>(data::ERId::SKILL_RECOVER_TARGET);
    AddHeroSkills(table);
    return table;
  }();
  return All;
}

BaseSkill& SkillTable::CreateInstance(int rid, Unit& caller) const {
  const auto found = mMakers.find(rid);
  if (found == mMakers.end()) throw std::runtime_error(fmt::format("Cann't find skill {}", rid));
  return *found->second(rid, caller);
}

void SkillTable::Add(int rid, Maker maker) {
  // emplace leaves an entry that is there already untouched and returns false, so the first class
  // keeps the id.
  if (!mMakers.emplace(rid, maker).second) throw std::runtime_error(fmt::format("Skill {} has two classes", rid));
}

}  // namespace battle
