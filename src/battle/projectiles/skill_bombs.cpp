/*
 * Gives the skill projectiles their flight and their strike. OnInit() requires a caller and takes
 * over the skill's damage, OnUpdate() watches the remaining Duration for the moment of a sound,
 * and OnBlast() deals the damage and reports the sum of the hits. The phoenix differs: it strikes
 * before its flight ends, through Sweep(), and shows a number that is no sum.
 */
#include "battle/projectiles/skill_bombs.h"

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/skills/damage_total.h"
#include "battle/states/knockback.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Sfx.h"
#include "engine/base/random.h"

namespace battle {

void BulletBall::OnInit() {
  RequireCaller();
  TakeSkillDamage();
  Duration = 1;
  MapPos = EndPosition;
  Velocity = {};
  Height = 100;
  // A Height of 100 over a Duration of 1 gives -100. Without Velocity the ball comes straight
  // down.
  ZSpeed = -(Height / Duration);
}

void BulletBall::OnBlast() {
  Height = 0;
  OnMadeDamageEvent.Raise(HitEnemiesAround(EndPosition, DamageRadius, DamageFactorForTower));
}

void SuperBombProjectile::OnInit() {
  RequireCaller();
  ThrowProjectile::OnInit();
  TakeSkillDamage();
}

void SuperBombProjectile::OnUpdate() {
  ThrowProjectile::OnUpdate();
  // The flag is exchanged only once Duration is down to 0.8, so the sound plays one time, and at
  // the first update if the flight is shorter than that.
  if (Duration <= 0.8_fi && !std::exchange(mSfxPlayed, true)) Show(cue::Sound{data::ERId::SFX_SKILL_SUPER_BOMB});
}

void SuperBombProjectile::OnBlast() {
  int total = 0;
  const auto strike = [&](BattleObject& enemy) {
    FInt factor = enemy.ArmyType == EArmyType::Ranged ? damageFactorForRanged : 1;
    // For a tower this replaces the ranged factor and does not multiply it.
    if (enemy.IsTower()) factor = damageFactorForTower;
    total += Hit(enemy, (DamagePoint * factor).ToInt());
    if (enemy.IsDead() || !enemy.IsUnit()) return;
    Unit& unit = static_cast<Unit&>(enemy);
    // The push points from the bomb's own position to the unit, with a length of 20, while the
    // search for enemies is centred on EndPosition.
    unit.AddAbnormalState(Make<SBUnitStateKnockback>(unit, 0.2_fi, (unit.MapPos() - MapPos).Normalize(20)));
  };
  BattleObjectManager::FindAllBattleObjectUsingCollider(EndPosition, 0, DamageRadius, Caller->EnemySide, strike);
  Show(cue::Camera{cue::CameraJolt::ShakeWeak});
  ShowDamageTotal(*Caller, TotalText::Blast, total, EndPosition, 0.4f);
}

void FallingFire::OnInit() {
  RequireCaller();
  TimeProjectile::OnInit();
  TakeSkillDamage();
}

void FallingFire::OnUpdate() {
  TimeProjectile::OnUpdate();
  if (Duration <= 1.7_fi && !std::exchange(mSfxPlayed, true)) Show(cue::Sound{data::ERId::SFX_SKILL_FIRE_METEOR});
}

void Meteorite::OnInit() {
  FallingFire::OnInit();
  Height = 200;
  // Needs the Duration as the base's OnInit() leaves it. A Duration of 4 gives -50, which uses up
  // the height of 200 just as the time ends.
  ZSpeed = -Quotient(Height, Duration);
}

void Meteorite::OnBlast() {
  Show(cue::Camera{cue::CameraJolt::PunchRotation});
  MapPos = EndPosition;  // its last step leads some units beyond
  Height = 0;
  if (!targetGroup) return;
  int total = 0;
  // Goes over a copy, so that a member that leaves the group when it is hit does not upset the
  // loop.
  for (BattleObject* const member : std::vector(targetGroup->MemberList())) {
    total += Hit(*member, DamagePoint);
    if (member->IsDead() || !member->IsUnit()) continue;
    Unit& unit = static_cast<Unit&>(*member);
    unit.AddAbnormalState(Make<SBUnitStateStun>(unit, stunDuration));
  }
  ShowDamageTotal(*Caller, TotalText::Skill, total, EndPosition, 0.2f);
}

void PhonixTutorial::OnInit() {
  FallingFire::OnInit();
  Height = 80;
  ZSpeed = -100;
}

void PhonixTutorial::OnUpdate() {
  FallingFire::OnUpdate();
  if (Duration <= 0.2_fi && !std::exchange(mHasSwept, true)) Sweep();
}

void PhonixTutorial::UpdatePosition() {
  constexpr FInt Braking = 75;  // of the dive, in units a second squared
  // From -100 the dive is braked to 0 in 100 / 75, about 1.3 seconds, and loses some 67 of its 80
  // units of height. Min() keeps the speed from turning upwards after that.
  ZSpeed = FInt::Min(ZSpeed + Braking * core::TimeClock::DeltaTime, 0);
  Fly();
}

void PhonixTutorial::Sweep() {
  Show(cue::Camera{cue::CameraJolt::Quake});
  for (const UnitGroup* const group : BattleGroupManager::FindUnitGroup(Side::Ai)) {
    for (BattleObject* const member : std::vector(group->MemberList())) Hit(*member, DamagePoint);
  }
  PlayEffect({.rid = data::ERId::EFFECT_PHONIX_HIT_GROUND, .mapPos = MapPos});
  // The number is for show and is not the damage, so it does not come from the battle's generator.
  ShowText({.rid = static_cast<int>(TotalText::Skill),
            .first = {engine::Random::Int(100'000, 110'000)},
            .mapPos = Target && Target->Group ? Target->Group->Center : EndPosition,
            .height = 10,
            .delay = 0.4f});
}

}  // namespace battle
