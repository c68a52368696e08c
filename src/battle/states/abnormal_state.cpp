/*
 * Supplies the countdown, the sliding and the stun effect that abnormal states share, and carries
 * out the stun and the suicide. A derived ActionUpdate calls the base one first, which takes one
 * DeltaTime off Duration, and then acts on the time left.
 */
#include "battle/states/abnormal_state.h"

#include "battle/core/battle_object_manager.h"
#include "battle/state_walk.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"

namespace battle {

void SBUnitAbnormalState::ActionUpdate() {
  UnitAction::ActionUpdate();
  Duration -= core::TimeClock::DeltaTime;
}

void SBUnitAbnormalState::Walk(StateWalk& walk) const {
  walk("abnormal", Kind);
  walk("duration", Duration);
}

void SBUnitAbnormalState::Slide(FVector2 velocity) {
  mUnit.SetMapPos(mUnit.MapPos() + velocity * core::TimeClock::DeltaTime);
}

// A boss carries its head far before its middle.
EffectId SBUnitAbnormalState::PlayStunEffect() const {
  if (mUnit.UnitTargetType() == EUnitTargetType::Boss)
    return PlayEffect(
        {.rid = data::ERId::EFFECT_BOSS_WEAK, .mapPos = mUnit.MapPos() + mUnit.Direction * 10, .height = mUnit.Height});
  return PlayEffect({.rid = data::ERId::EFFECT_STUN, .mapPos = mUnit.MapPos(), .height = mUnit.Height});
}

void SBUnitStateStun::Enter() {
  SBUnitAbnormalState::Enter();
  // Kept so that Exit can stop this very effect.
  mEffect = PlayStunEffect();
  mUnit.PlayIdleAnimation();
}

void SBUnitStateStun::Exit() {
  SBUnitAbnormalState::Exit();
  Show(cue::StopEffect{mEffect, true});
}

void SBUnitStateSuicide::Enter() {
  SBUnitAbnormalState::Enter();
  mUnit.Velocity = {};
  mUnit.ChangeColor({1, 0, 0, 1});
  Show(cue::Clip{&mUnit, "Boom"});
}

void SBUnitStateSuicide::ActionUpdate() {
  SBUnitAbnormalState::ActionUpdate();
  // The state never reports itself finished, so Duration may go on falling below 0; mIsBlast keeps
  // the blast to a single time.
  if (Duration > 0 || mIsBlast) return;
  mIsBlast = true;
  // The unit takes its whole CurHitPoint as damage before the enemies within 3 are hit. With a
  // Damage() of 40 each of them is dealt 120.
  mUnit.MadeDamage(DebugDamageSource(), mUnit.CurHitPoint, true, true);
  BattleObjectManager::FindAllBattleObject(mUnit.MapPos(), 0, 3, mUnit.EnemySide, [&](BattleObject& victim) {
    victim.MadeDamage(mUnit, 3 * mUnit.Damage(), false, true);
  });
  PlayEffect({.rid = data::ERId::EFFECT_SUICIDE_EXPLOSION, .mapPos = mUnit.MapPos()});
}

}  // namespace battle
