// What skills throw and drop. The damage is that of the skill, which sets the public members after the launch.
#pragma once
#include "battle/core/signal.h"
#include "battle/projectiles/base_projectile.h"

namespace battle {

// Falls onto its end position in one second, wherever it was launched, and hits the enemies there.
class BulletBall final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

  FInt DamageRadius = 2;
  FInt DamageFactorForTower = 1;
  Signal<int> OnMadeDamageEvent;  // once, with the damage of the blast

 private:
  void OnInit() override;
  void UpdatePosition() override { Fly(); }
  void OnBlast() override;
};

// Hits the enemies around the point that was aimed at, and knocks those that live away from itself.
class SuperBombProjectile final : public ThrowProjectile {
 public:
  using ThrowProjectile::ThrowProjectile;

  FInt DamageRadius;
  FInt damageFactorForRanged;
  FInt damageFactorForTower;

 private:
  void OnInit() override;
  void OnUpdate() override;
  void OnBlast() override;

  bool mSfxPlayed = false;
};

// The base of the two that fall from the sky with a roar. The sound begins 1.7 seconds before the end of the flight.
class FallingFire : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

 protected:
  void OnInit() override;
  void OnUpdate() override;

 private:
  bool mSfxPlayed = false;
};

// Hits every member of a group, wherever it stands, and stuns those that live.
class Meteorite final : public FallingFire {
 public:
  using FallingFire::FallingFire;

  BattleGroup* targetGroup = nullptr;
  FInt stunDuration = 1;

 private:
  void OnInit() override;
  void UpdatePosition() override { Fly(); }
  void OnBlast() override;
};

// The tutorial's phoenix: it dives, levels out, and just before the end hits every unit of the computer's side.
class PhonixTutorial final : public FallingFire {
 public:
  using FallingFire::FallingFire;

 private:
  void OnInit() override;
  void OnUpdate() override;
  void UpdatePosition() override;
  void Sweep();

  bool mHasSwept = false;
};

}  // namespace battle
