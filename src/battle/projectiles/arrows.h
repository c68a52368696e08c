// The shots of bows and guns, and the arrows that skills rain from the sky.
#pragma once
#include <vector>

#include "battle/core/signal.h"
#include "battle/projectiles/base_projectile.h"

namespace battle {

// Flies straight and hits its target. The records that use it differ only in speed and looks.
class Bullet final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

 private:
  void OnBlast() override { HitTarget(); }
};
using CrossbowArrow = Bullet;
using HeroArrow = Bullet;
using ExposeArmorArrow = Bullet;

// Flies on an arc and hits its target. Every second one then sticks in the ground for 2 to 4 seconds. Draws once, and
// once more if it sticks.
class BowArrow : public ThrowProjectile {
 public:
  using ThrowProjectile::ThrowProjectile;
  bool IsFinished() const override { return IsBlast && Duration + mLingerTime <= 0; }

 protected:
  void OnInit() override;

 private:
  void UpdatePosition() override;
  void OnBlast() override { HitTarget(); }

  FInt mLingerTime;
};

// A bow arrow with twice the damage.
class FireBowArrow final : public BowArrow {
 public:
  using BowArrow::BowArrow;

 private:
  void OnInit() override;
};

// Flies its whole range whatever it was aimed at, and hits each enemy that it passes once.
class BallistaArrow final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

  static constexpr FInt Distance = 100;

 private:
  void OnInit() override;
  void OnUpdate() override;

  std::vector<int> mHitIds;
  int mStepsToSweep = 0;
};

// One arrow of a rain: it climbs for a second, and falls on its end position in the next. It hits its target, or
// without one the enemies around that point. Draws three times.
class SkyArrow final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

  FInt damageRadius = 1;
  Signal<int> OnMadeDamageEvent;  // once, with the damage of the landing

 private:
  void OnInit() override;
  void OnUpdate() override;
  void UpdatePosition() override { Fly(); }
  void OnBlast() override;

  bool mIsDrop = false;
};

// One arrow of the tutorial's rain: it hangs over its start, dives to its end position and lies there for a second. It
// hits only its target. Draws once.
class UltraSkyArrow final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;
  bool IsFinished() const override { return Duration <= -1; }

  Signal<int> OnMadeDamageEvent;  // once, with the damage of the landing

 private:
  void OnInit() override;
  void UpdatePosition() override;
  bool DoesHitTarget() const override { return Duration <= 0; }
  void OnBlast() override;
};

}  // namespace battle
