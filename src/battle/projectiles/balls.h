// Balls that hit their target wherever it has gone.
#pragma once
#include "battle/projectiles/base_projectile.h"

namespace battle {

class FireBallProjectile : public TrackingProjectile {
 public:
  using TrackingProjectile::TrackingProjectile;

 private:
  void OnBlast() override { HitTarget(); }
};

// A fire ball that sinks towards the ground as it flies.
class NecromanceBallProjectile final : public FireBallProjectile {
 public:
  using FireBallProjectile::FireBallProjectile;

 private:
  void OnInit() override;
  void OnUpdate() override;
};

// Heals the units beside its target, and the target.
class TherapyBall final : public TrackingProjectile {
 public:
  using TrackingProjectile::TrackingProjectile;

  int HealPoint = 0;

 private:
  void OnBlast() override;
};

// Flies on an arc and follows its target. The flight time is that of the distance at launch.
class PoisonBall final : public ThrowProjectile {
 public:
  using ThrowProjectile::ThrowProjectile;
  static constexpr bool NeedsTarget = true;

 private:
  void OnInit() override;
  void UpdatePosition() override;
  void OnBlast() override { HitTarget(); }

  FInt mFlightTime;
};

// The ice bear's snowball. It deals 1000 points and stuns for 6 seconds.
class SnowBallProjectile final : public ThrowProjectile {
 public:
  using ThrowProjectile::ThrowProjectile;
  static constexpr bool NeedsTarget = true;

 private:
  void OnInit() override;
  void OnBlast() override;
};

}  // namespace battle
