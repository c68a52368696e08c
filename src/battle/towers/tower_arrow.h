#pragma once
#include "battle/projectiles/base_projectile.h"

namespace battle {

// Comes down from the tower in a straight line, and hits its target wherever that has gone meanwhile.
class TowerArrow final : public TimeProjectile {
 public:
  using TimeProjectile::TimeProjectile;

 private:
  void OnInit() override {
    TimeProjectile::OnInit();
    ZSpeed = -Quotient(Height, Duration);
  }
  void UpdatePosition() override {
    if (!DoesHitTarget()) Fly();
  }
  void OnBlast() override { HitTarget(); }
};

}  // namespace battle
