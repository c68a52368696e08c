// A skill that does what a test tells it to, and a soldier on whom damage is easy to count.
#pragma once
#include <functional>
#include <string>

#include "battle/skills/base_skill.h"
#include "battle/skills/skill_manager.h"
#include "data/tables/Skill.h"
#include "tests/battle/field.h"
#include "tests/battle/hit_points.h"

namespace battle {

class ProbeSkill final : public BaseSkill {
 public:
  // Whatever its record says, it is magical and deals and heals 100 points.
  ProbeSkill(Unit& caller, int rid = data::ERId::SKILL_LIGHTNING) : BaseSkill(rid, caller) {
    DamageType = EDamageType::Magical;
    CallerMagic = 0;
    BasePoint = 100;
  }
  // Makes one and starts it. The times are seconds.
  static ProbeSkill& Start(Unit& caller, FInt delay = 0, FInt chant = 0) {
    ProbeSkill& skill = *Make<ProbeSkill>(caller);
    skill.ActionFireTime = delay;
    skill.ActionDelayTime = delay + chant;
    SkillManager::Add(skill);
    return skill;
  }

  std::string calls;  // Create, Update, Action, Interrupt and Deinit by their first letters
  std::function<void(char call)> hook = [](char) {};

 private:
  void OnCreate() override { Note('C'); }
  void OnUpdate() override { Note('U'); }
  void OnAction() override { Note('A'); }
  void OnInterrupt() override { Note('I'); }
  void Deinit() override { Note('D'); }
  void Note(char call) {
    calls += call;
    hook(call);
  }
};

constexpr int DummyHitPoints = 10'000;

// No defence lowers what it takes, and it deals 50 points.
template <class Object>
Object& MakeDummy(Object& object) {
  object.MaxHitPoint = DummyHitPoints;
  SetHitPoints(object, DummyHitPoints);
  object.BaseDamage = 50;
  object.BaseArmor = 0;
  object.BaseMagicDef = 0;
  object.DifferentLevel = 1;
  return object;
}

inline Unit& AddDummy(Field& field, ETeamSide side, FVector2 position, int rid = chara::Swordman) {
  return MakeDummy(field.AddUnit(side, rid, position));
}

inline int LossOf(const BattleObject& object) { return object.MaxHitPoint - object.CurHitPoint; }

constexpr int AnyTower = 10001;

}  // namespace battle
