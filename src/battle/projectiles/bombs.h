// The shots of normal attacks that hit an area. All of them spare towers.
#pragma once
#include "battle/projectiles/base_projectile.h"

namespace battle {

// Hits the units of the target's side around the point that was aimed at. Without a target it hits nobody.
class CannonBall final : public ThrowProjectile {
 public:
  using ThrowProjectile::ThrowProjectile;

  FInt DamageRadius;  // the caller's

 private:
  void OnInit() override;
  void OnBlast() override;
};

// Hits, in its first step, the units of the target's side around the point from which it was fired.
class BunkerBomber : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;
  static constexpr bool NeedsTarget = true;

  FInt DamageRadius;  // the caller's

 protected:
  void OnInit() override;

 private:
  void OnBlast() override;
};

// A BunkerBomber that hits after 0.3 seconds. It is drawn on the target, but it too hits around the shooter.
class SteamTankBomber final : public BunkerBomber {
 public:
  using BunkerBomber::BunkerBomber;

 private:
  void OnInit() override;
};

// Falls freely from the height of its launch, and deals 400 points to the enemy units where it lands.
class GyrocopterBomber final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

  static constexpr FInt Gravity = 20;

 private:
  void OnInit() override;
  void UpdatePosition() override { Fly(Gravity); }
  void OnBlast() override;
};

}  // namespace battle
