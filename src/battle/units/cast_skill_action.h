#pragma once
#include "battle/actions/commands.h"
#include "battle/units/unit.h"

namespace battle {

// A cast, as the unit's solo action: the unit stops and plays its skill clip, fires the skill at its tick, and
// stays until the clip, the skill's chant and a short tail have passed.
class UnitCastSkillAction final : public UnitAction {
 public:
  using UnitAction::UnitAction;

  void Enter() override;
  void Exit() override;
  bool IsEnd() const override { return mCurrentTick >= mTotalTick; }
  bool IsCommandComplete() const override { return IsEnd(); }

  // Whether the moment of firing has come, even if the skill could not be made.
  bool IsCastSkill() const { return mIsFired; }
  // Ends the cast in its next step. A skill that is still chanting is cancelled, and one that has not fired never will.
  void Interrupt();
  // True at the tick at which the slow motion of the cast begins, or ends. They also set the speed of the clip.
  bool SlowPlayAnimationIfAtSlowTick() const;
  bool IsSlowEnd() const;

 private:
  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  void PlayNexusEffect() const;
  void Fire();

  int mCurrentTick = 0;
  int mTotalTick = 0;
  int mFireTick = 0;
  bool mIsFired = false;
  BaseSkill* mSkill = nullptr;
};

using CastSkillCommand = CommandFor<UnitCastSkillAction>;

}  // namespace battle
