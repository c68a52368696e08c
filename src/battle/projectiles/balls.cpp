/*
 * Gives the balls their blasts, and bends the flight of some. The tracking balls leave the
 * steering to their base class, while the thrown ones build on the flight time that the base's
 * OnInit has set. Target is used unchecked, because these kinds are not launched without one.
 */
#include "battle/projectiles/balls.h"

#include "battle/core/battle_object_manager.h"
#include "battle/states/abnormal_state.h"
#include "core/time_clock.h"

namespace battle {

// The height only changes what is seen. In this class ZSpeed counts downwards.
void NecromanceBallProjectile::OnInit() {
  FireBallProjectile::OnInit();
  ZSpeed = Quotient(Quotient(Height, (EndPosition - StartPosition).Magnitude()), Speed);
}

void NecromanceBallProjectile::OnUpdate() {
  FireBallProjectile::OnUpdate();
  Height = std::max(Height - ZSpeed * core::TimeClock::DeltaTime, FInt::Zero);
}

void TherapyBall::OnBlast() {
  BattleObjectManager::FindAllUnit(Target->MapPos(), 0, 2.5_fi, Target->Side, EUnitFlag::All,
                                   [this](Unit& unit) { unit.Cure(*this, HealPoint); });
}

void PoisonBall::OnInit() {
  ThrowProjectile::OnInit();
  mFlightTime = Duration;
}

void PoisonBall::UpdatePosition() {
  ThrowProjectile::UpdatePosition();
  // This replaces the place that Fly gave and keeps its height. With 0.5 of 2 seconds left, the
  // ball is 0.75 of the way to where the target is now.
  MapPos = StartPosition + (Target->MapPos() - StartPosition) * (1 - Quotient(Duration, mFlightTime));
}

void SnowBallProjectile::OnInit() {
  ThrowProjectile::OnInit();
  DamagePoint = 1000;
}

void SnowBallProjectile::OnBlast() {
  HitTarget();
  if (!Target->IsUnit()) return;
  Unit& unit = static_cast<Unit&>(*Target);
  unit.AddAbnormalState(Make<SBUnitStateStun>(unit, 6));
}

}  // namespace battle
