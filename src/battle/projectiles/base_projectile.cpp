/*
 * Runs the life of a projectile and answers its victims' questions about the hit. Init copies the
 * launch and lets the kind adjust it, and GameUpdate then counts time, moves and tests for the
 * blast, in that order. A hit passes the projectile itself as the damage source, so the damage
 * formula comes back here and goes on to the skill or the shooter. The motions differ in what ends
 * the flight: a countdown, or nearness to the target.
 */
#include "battle/projectiles/base_projectile.h"

#include "battle/core/battle_object_manager.h"
#include "battle/map/map_settings.h"
#include "battle/skills/base_skill.h"
#include "battle/skills/table_words.h"
#include "battle/state_walk.h"
#include "core/time_clock.h"
#include "data/tables/Projectiles.h"
#include "engine/base/log.h"

namespace battle {

using core::TimeClock;

BaseProjectile::BaseProjectile(int rid)
    : RId(rid), mSpec(ParseWord<EDamageSourceSpecialization>(data::ProjectilesCsvData::DamageSpec(rid))) {}

void BaseProjectile::Init(int id, const ProjectileLaunch& launch) {
  Id = id;
  MapPos = launch.startPos;
  StartPosition = launch.startPos;
  EndPosition = launch.endPosition;
  Height = launch.startHeight;
  Velocity = launch.startVelocity;
  Speed = Velocity.Magnitude();
  ZSpeed = launch.startSpeedZ;
  Caller = launch.caller;
  Target = launch.target;
  Source = launch.source;
  DamagePoint = Caller ? Caller->Damage() : 0;
  // This comes last, because the kinds read the values above, such as Speed and Height, and
  // overwrite some of them, such as DamagePoint.
  OnInit();
}

void BaseProjectile::GameUpdate() {
  OnUpdate();
  UpdatePosition();
  // After the blast the two calls above still run in each step until IsFinished holds, which lets
  // an arrow linger on the ground.
  if (IsBlast || !DoesHitTarget()) return;
  IsBlast = true;
  OnBlast();
  // The cue follows OnBlast, which may still change the projectile, as when SkyArrow sets its
  // height to 0.
  Show(cue::Projectile{this, cue::Flight::Blast});
}

void BaseProjectile::UpdatePosition() { MapPos += Velocity * TimeClock::DeltaTime; }

void BaseProjectile::Fly(FInt gravity) {
  Height += ZSpeed * TimeClock::DeltaTime;
  MapPos += Velocity * TimeClock::DeltaTime;
  ZSpeed -= gravity * TimeClock::DeltaTime;
}

int BaseProjectile::Hit(BattleObject& victim, int points) { return victim.MadeDamage(*this, points, false, true); }

int BaseProjectile::HitUnitsAround(FVector2 center, FInt radius, ETeamSide side) {
  int total = 0;
  BattleObjectManager::FindAllUnit(center, 0, radius, side, EUnitFlag::All,
                                   [&](Unit& unit) { total += Hit(unit, DamagePoint); });
  return total;
}

int BaseProjectile::HitEnemiesAround(FVector2 center, FInt radius, FInt towerFactor) {
  int total = 0;
  BattleObjectManager::FindAllBattleObjectUsingCollider(center, 0, radius, Caller->EnemySide, [&](BattleObject& enemy) {
    // With 400 points and a factor of 0.5 a tower is hit for 200 and a unit for 400. Caller must
    // be set, as it names the enemy side.
    total += Hit(enemy, enemy.IsTower() ? (DamagePoint * towerFactor).ToInt() : DamagePoint);
  });
  return total;
}

void BaseProjectile::TakeSkillDamage() { DamagePoint = Source ? Source->CalculateSkillDamagePoint() : 0; }

void BaseProjectile::RequireCaller() const {
  if (!Caller) throw std::runtime_error(fmt::format("Projectile {} needs a caller", RId));
}

int BaseProjectile::CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) {
  if (Source) return Source->CalculateDamagePoint(target, attackPoint, isCritical);
  if (Caller) return Caller->CalculateDamagePoint(target, attackPoint, isCritical);
  isCritical = false;
  return 0;
}

EArmyType BaseProjectile::GetArmyType() const { return Source ? Source->GetArmyType() : EArmyType::Ranged; }

bool BaseProjectile::IsTargetShowHP() const {
  return Source ? Source->IsTargetShowHP() : Caller && Caller->IsTargetShowHP();
}

EDamageType BaseProjectile::GetDamageType() const { return Source ? Source->DamageType : EDamageType::Physical; }

// The caller comes first here, whereas the damage formula asks the skill first.
const BattleGroup* BaseProjectile::GetGroup() const {
  if (Caller) return Caller->GetGroup();
  return Source ? Source->GetGroup() : nullptr;
}

int BaseProjectile::DamageTextRid() const { return Caller && !Source ? Caller->DamageTextRid() : 0; }

void BaseProjectile::Walk(StateWalk& walk) const {
  walk.Begin("projectile", Id);
  walk("position", MapPos);
  walk("points", DamagePoint);
}

// A distance of 30 at speed 12 gives 2.5 seconds. Without speed it gives 0, and the first step
// already ends the flight.
void TimeProjectile::InitDuration() { Duration = Quotient((EndPosition - StartPosition).Magnitude(), Speed); }

void TimeProjectile::OnUpdate() { Duration -= TimeClock::DeltaTime; }

// CalcuateThrowTrace reckons with the same gravity; with another one here, the arc would not meet
// the ground when Duration ends.
void ThrowProjectile::UpdatePosition() { Fly(MapSettings::IntenseGravity); }

void TrackingProjectile::OnInit() {
  if (Speed.IsZero()) MaxDuration = 0;  // it was shot at the shooter's own feet, and would never arrive
  const FInt stride = Speed * TimeClock::DeltaTime;
  // The radius is one step long, so that the ball cannot keep jumping over its target: at speed 15
  // and a step of 0.1 seconds it is 1.5, squared 2.25.
  EndSqrRadius = std::max(stride * stride, FInt::_0_0_1);
  Aim();
}

void TrackingProjectile::OnUpdate() { MaxDuration -= TimeClock::DeltaTime; }

void TrackingProjectile::UpdatePosition() {
  Aim();
  BaseProjectile::UpdatePosition();
}

bool TrackingProjectile::DoesHitTarget() const {
  return (Target->MapPos() - MapPos).SqrMagnitude() <= EndSqrRadius || MaxDuration <= 0;
}

void TrackingProjectile::Aim() { Velocity = (Target->MapPos() - MapPos).Normalize(Speed); }

}  // namespace battle
