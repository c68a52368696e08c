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
  mIsDead = false;
  mStartDelay = std::numeric_limits<float>::max();
  Show(true);
}

void BaseEffect::OnReturnObject() {
  UnfollowTarget();
  mPainter->Clear();
  mGoal.reset();
  mStopTimeLeft.reset();
  id = 0;
  cueId = battle::EffectId::None;
  mIsDead = true;
  mIsPlaying = false;
  mIsPause = false;
  GetObject().SetRotation({1, 0, 0, 0});
  GetObject().SetScale(1);
  Show(false);
}

void BaseEffect::Play(float delay) {
  mIsPlaying = false;
  mStopTimeLeft.reset();
  mLiveTime = EffectsCsvData::LiveTime(tid);
  mNeverStop = mLiveTime <= 0;
  mStartDelay = EffectsCsvData::StartDelay(tid) + delay;
  mPainter->SetEnabled(false);
}

void BaseEffect::StartEmit() {
  mIsPlaying = true;
  mPainter->Play();
  if (const int sound = EffectsCsvData::Sfx(tid)) ui::SFXManager::Instance().Play(sound, EffectsCsvData::SfxDelay(tid));
}

void BaseEffect::Stop() {
  if (mIsDead || mStopTimeLeft) return;
  mStopTimeLeft = EffectsCsvData::DestoryDelay(tid);
  mPainter->Stop(*mStopTimeLeft);
}

void BaseEffect::StopImmediate() {
  if (!mIsDead) EffectsManager::Instance().Remove(*this);
}

void BaseEffect::LateUpdate() {
  if (mIsPause) return;
  const float seconds = engine::Time::delta;
  Move();
  if (mIsPlaying) mPainter->Advance(seconds);
  if (!mIsPlaying) {
    if (mStartDelay <= 0) StartEmit();
    mStartDelay -= seconds;
  } else if (mLiveTime >= 0 || mNeverStop) {
    // What follows a unit shows a state of his, such as a buff, and that passes twice as fast at double speed.
    mLiveTime -= FollowedView() ? seconds * Stage::Instance().Pace() : seconds;
  } else {
    Stop();
  }
  if (!mStopTimeLeft) return;
  *mStopTimeLeft -= seconds;
  if (*mStopTimeLeft <= 0) StopImmediate();
}

void BaseEffect::Move() {
  if (mGoal) GetObject().SetWorldPosition(mGlide.Follow(*mGoal));
  const VisObject* const view = FollowedView();
  if (!view) return;
  OnUpdate(*view);
  if (mHasSeenDeath || !view->Data().IsDead()) return;
  mHasSeenDeath = true;
  OnUnitDead();
}

void BaseEffect::MoveTo(engine::Vec3 place) {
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
  UnfollowTarget();
  if (!mHasSeenDeath) OnUnitDead();
  if (mNeverStop) Stop();
}

const VisObject* BaseEffect::FollowedView() const { return static_cast<const VisObject*>(mFollowed.Get()); }

}  // namespace battlefield
