// The view of a projectile. It reads its projectile once a frame and never changes it. The layers of its EffectPainter
// draw it, with its spin and its shadow; its template sets how it turns, unless its record lets it face the camera.
#pragma once
#include "battle/projectiles/base_projectile.h"
#include "battlefield/effects/effect_painter.h"
#include "battlefield/figures/glide.h"
#include "core/pool.h"

namespace battlefield {

enum class ProjectileAim {
  Launch,  // keeps the direction of the launch, if its record has one
  Flight,  // follows its flight, up and down too
  Level    // follows its flight, but stays level
};
BOOST_DESCRIBE_ENUM(ProjectileAim, Launch, Flight, Level)

class VisProjectile : public engine::Component, public core::IPoolObject {
 public:
  ProjectileAim FIELD(aim, ProjectileAim::Launch);
  bool FIELD(sticks);  // after its blast it stands tilted in the ground, for as long as its projectile lingers

  void Init(const battle::BaseProjectile& data);
  void Blast();
  void Deinit();
  int RId() const { return mRid; }

  // Used during skill time, when the projectile stands still in the dark.
  void ChangeColor(engine::Colour colour) { mPainter->tint = colour; }
  void ResetColor() { ChangeColor({}); }
  void Pause(bool isPaused) { mIsPaused = isPaused; }

  void OnCreateObject() override;
  void OnGainObject() override { Show(true); }
  void OnReturnObject() override { Show(false); }
  void Update() override;

 private:
  engine::Vec3 Place() const;
  void Aim();
  void PointAlong(engine::Vec3 way);

  const battle::BaseProjectile* mData = nullptr;
  EffectPainter* mPainter = nullptr;  // on the same object
  Glide mGlide;
  int mRid = 0;
  int mTailEffect = 0;  // a running id
  bool mIsStuck = false;
  bool mIsPaused = false;
};

}  // namespace battlefield
