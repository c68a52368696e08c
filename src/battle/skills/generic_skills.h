// Skills that others derive from, and one without an effect.
#pragma once
#include "battle/skills/base_skill.h"
#include "core/shapes.h"

namespace battle {

// Strikes "RepeatCount" times, or once without that key: first in the step after its action, and then every
// "RepeatInterval" steps.
class RepeateDamageSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  bool IsFinished() const override { return mRepeatCount <= 0; }
  void Walk(StateWalk& walk) const override;

 protected:
  virtual void OnRepeat() = 0;
  void OnAction() override { mIsRepeatStart = true; }
  void OnUpdate() override;

  int mRepeatCount = Config.Has("RepeatCount") ? Config.Count("RepeatCount") : 1;  // is 1 during the last OnRepeat
  const int mRepeatInterval = Config.Count("RepeatInterval");
  bool mIsRepeatStart = false;

 private:
  int mRepeatTick = 0;  // steps to wait
};

// Strikes the sector before its caster, of radius "DamageRadius" and "DamageTheta" degrees wide.
class OnceSectorDamageSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  core::Sector GeneraterDamageArea() const;  // where the caster stands and looks now

 protected:
  const FInt mDamageAreaRadius = Config.Number("DamageRadius");
  const FInt mDamageAreaTheta = Config.Degrees("DamageTheta");
};

// A skill that costs its points and its time, and has no effect.
class TargetRecoverSkill final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

  const int RecoverPoint = Config.Int("HealPoint");

 private:
  void OnAction() override {}
};

}  // namespace battle
