/*
 * Runs an effect through its phases and moves it meanwhile. `Play` sets the delay, `LateUpdate`
 * counts it down and starts the painter, and the fade begins when the live time is over or
 * somebody calls `Stop`. After the fade the manager takes the effect back. `OnReturnObject` drops
 * the followed view and the goal, so that they don't reach the next play.
 */
#include "battlefield/effects/base_effect.h"

#include "battlefield/effects/effects_manager.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/stage.h"
#include "data/tables/Effects.h"
#include "engine/base/clock.h"
#include "ui/sound/sfx_manager.h"

COMPONENT(battlefield::BaseEffect, engine::Component)

namespace battlefield {

using data::EffectsCsvData;

void BaseEffect::OnCreateObject() {
  mPainter = Get<EffectPainter>();
  if (!mPainter) throw std::runtime_error(GetObject().name + " has no EffectPainter");
  Show(false);
}

void BaseEffect::OnGainObject() {
  mPhase = Phase::Waiting;
  mTimeLeft = Endless;  // until Play()
  Show(true);
}

void BaseEffect::OnReturnObject() {
  UnfollowTarget();
  mPainter->Clear();
  mGoal.reset();
  id = 0;
  cueId = battle::EffectId::None;
  mPhase = Phase::Pooled;
  mIsPause = false;
  GetObject().SetRotation({1, 0, 0, 0});
  GetObject().SetScale(1);
  Show(false);
}

void BaseEffect::Play(float delay) {
  const float liveTime = EffectsCsvData::LiveTime(tid);
  // Infinity stays infinity whatever is taken off it, so such an effect never runs out by itself.
  mLiveTime = liveTime > 0 ? liveTime : Endless;
  mPhase = Phase::Waiting;
  mTimeLeft = EffectsCsvData::StartDelay(tid) + delay;
  mPainter->SetEnabled(false);
}

// Counts only after `Play`, which overwrites the live time.
void BaseEffect::SetLiveTime(float seconds) {
  if (mLiveTime != Endless) mLiveTime = seconds;
}

void BaseEffect::StartEmit() {
  mPhase = Phase::Playing;
  mPainter->Play();
  if (const int sound = EffectsCsvData::Sfx(tid)) ui::SFXManager::Instance().Play(sound, EffectsCsvData::SfxDelay(tid));
}

void BaseEffect::Stop() {
  // A waiting effect has not started its painter, so there is nothing to fade.
  if (mPhase == Phase::Waiting) return StopImmediate();
  // A second stop must not start the fade afresh.
  if (mPhase != Phase::Playing) return;
  mPhase = Phase::Fading;
  mTimeLeft = EffectsCsvData::DestoryDelay(tid);
  mPainter->Stop(mTimeLeft);
}

void BaseEffect::StopImmediate() {
  if (!IsDead()) EffectsManager::Instance().Remove(*this);
}

void BaseEffect::LateUpdate() {
  if (mIsPause) return;
  const float seconds = engine::Time::delta;
  // Comes before the painter advances, so that it works from this frame's place.
  Move();
  if (IsShown()) mPainter->Advance(seconds);
  if (mPhase == Phase::Playing) {
    // What follows a unit shows a state of his, such as a buff, and that passes twice as fast at double speed.
    mLiveTime -= FollowedView() ? seconds * Stage::Instance().Pace() : seconds;
    if (mLiveTime < 0) Stop();
    return;
  }
  // The phase changes in the first frame that finds no time left, so even a delay of 0 starts here
  // and not within `Play`.
  if (mTimeLeft > 0)
    mTimeLeft -= seconds;
  else if (mPhase == Phase::Waiting)
    StartEmit();
  else
    StopImmediate();
}

void BaseEffect::Move() {
  if (mGoal) GetObject().SetWorldPosition(mGlide.Follow(*mGoal));
  const VisObject* const view = FollowedView();
  if (!view) return;
  OnUpdate(*view);
  if (mHasSeenDeath || !view->Data().IsDead()) return;
  // Set before the call, so that a `LoseTarget` from within it would not report the death again.
  mHasSeenDeath = true;
  OnUnitDead();
}

void BaseEffect::MoveTo(engine::Vec3 place) {
  // Only the first goal starts the glide, from the present place. A jump at later goals would
  // break the movement.
  if (!mGoal) mGlide.Jump(GetObject().WorldPosition());
  mGoal = place;
}

void BaseEffect::AttachTarget(engine::Object& target) {
  GetObject().SetParent(&target);
  GetObject().SetPosition({0, 0, 0});
  GetObject().SetRotation({1, 0, 0, 0});
}

void BaseEffect::AttachTarget(VisObject& view, std::string_view point) {
  AttachTarget(view.GetObject());
  view.Attach(GetObject(), point);
}

void BaseEffect::DetachTarget() {
  engine::Object& root = EffectsManager::Instance().GetObject();
  if (GetObject().Parent() != &root) GetObject().SetParent(&root, true);
}

void BaseEffect::FollowTarget(VisObject& view) {
  mFollowed = &view;
  mHasSeenDeath = false;
  mPainter->isOnHero = view.Data().IsHero();
  OnFollowTarget(view);
}

void BaseEffect::UnfollowTarget() { mFollowed = nullptr; }

void BaseEffect::LoseTarget() {
  // Comes first, so that `OnUnitDead` no longer finds the view that is being destroyed. An effect
  // with a finite live time plays on, now in game time.
  UnfollowTarget();
  if (!mHasSeenDeath) OnUnitDead();
  if (mLiveTime == Endless) Stop();
}

// The cast holds because only `FollowTarget` sets a component here, and it takes a VisObject.
const VisObject* BaseEffect::FollowedView() const { return static_cast<const VisObject*>(mFollowed.Get()); }

}  // namespace battlefield
