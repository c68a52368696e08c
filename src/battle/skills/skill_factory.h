// The table of the skills' classes by record id. Each file of skills has one function that adds its own, which
// AddHeroSkills() in hero_skills/hero_skills.cpp calls:
//
//   void AddStrikeSkills(SkillTable& table) {
//     table.Add<Earthquake>(1);
//     table.Add<StoneBurst>(31, 51);
//   }
#pragma once
#include <map>

#include "battle/battle_memory.h"
#include "battle/skills/base_skill.h"

namespace battle {

class SkillTable {
 public:
  static const SkillTable& AllSkills();

  template <class Skill>
  void Add(std::same_as<int> auto... rids) {
    (Add(rids, [](int rid, Unit& caller) -> BaseSkill* { return Make<Skill>(rid, caller); }), ...);
  }
  bool Contains(int rid) const { return mMakers.contains(rid); }
  BaseSkill& CreateInstance(int rid, Unit& caller) const;  // throws for an id without a class

 private:
  using Maker = BaseSkill* (*)(int rid, Unit& caller);
  void Add(int rid, Maker maker);  // throws for an id that has a class already

  std::map<int, Maker> mMakers;
};

}  // namespace battle
