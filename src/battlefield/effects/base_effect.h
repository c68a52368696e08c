// One visual effect. It waits for its delay, plays for its live time or until it is stopped, fades for its destroy
// delay and goes back to its pool. The numbers are those of its record in the Effects table. Times are game time; only
// the live time of an effect that follows a unit is battle time.
//
// The pool reuses the object afterwards, so store the effect's `id` and look it up (effects_manager.h).
#pragma once
#include <limits>
#include <optional>

#include "battle/presentation.h"
#include "battlefield/effects/effect_painter.h"
#include "battlefield/figures/glide.h"
#include "core/pool.h"

namespace battlefield {

class VisObject;

class BaseEffect : public engine::Component, public core::IPoolObject {
 public:
  int id = 0;                                       // new for each play; 0 in the pool
  int tid = 0;                                      // id of its record
  battle::EffectId cueId = battle::EffectId::None;  // the simulation's id for this play

  void Play(float delay = 0);
  void SetLiveTime(float seconds);  // an endless effect stays endless
  void Stop();                      // the effect fades, or never starts if it still waits
  void StopImmediate();             // does nothing in the pool
  void Pause(bool isPause) { mIsPause = isPause; }

  bool IsDead() const { return mPhase == Phase::Pooled; }
  bool IsPause() const { return mIsPause; }
  bool IsShown() const { return mPhase == Phase::Playing || mPhase == Phase::Fading; }
  bool IsStopping() const { return mPhase == Phase::Fading; }
  EffectPainter& Painter() const { return *mPainter; }

  // Makes the effect a child of the target, at its origin. Whoever destroys the target must stop or detach the effect
  // first.
  void AttachTarget(engine::Object& target);
  void AttachTarget(VisObject& view, std::string_view point = {});
  void DetachTarget();  // the effect stays where it is
  // The derived class decides what following means (effect_kinds.h).
  void FollowTarget(VisObject& view);
  void UnfollowTarget();
  void LoseTarget();  // its view is being destroyed: counts as the unit's death, and ends an endless effect
  const VisObject* FollowedView() const;
  // Moves the effect to a place that changes only in battle steps. The effect glides from one place to the next.
  void MoveTo(engine::Vec3 place);

  void OnCreateObject() override;
  void OnGainObject() override;
  void OnReturnObject() override;
  void LateUpdate() override;  // after the views have moved

 protected:
  virtual void OnFollowTarget(const VisObject&) {}
  virtual void OnUpdate(const VisObject& /*followed*/) {}
  virtual void OnUnitDead() {}  // called once, when the followed unit has died

  static constexpr float Endless = std::numeric_limits<float>::infinity();
  float mLiveTime = 0;  // seconds left to play

 private:
  enum class Phase { Pooled, Waiting, Playing, Fading };
  void StartEmit();
  void Move();

  EffectPainter* mPainter = nullptr;  // on the same object
  engine::Ref<engine::Component> mFollowed;
  std::optional<engine::Vec3> mGoal;
  Glide mGlide;
  Phase mPhase = Phase::Pooled;
  float mTimeLeft = 0;  // seconds left of the waiting or the fading
  bool mIsPause = false;
  bool mHasSeenDeath = false;
};

}  // namespace battlefield
