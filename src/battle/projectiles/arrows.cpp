/*
 * Sets up each arrow in OnInit, which runs last in the launch and so may replace its damage, time
 * and speeds. Duration then paces the flight and goes on falling after the blast. The damage falls
 * in OnBlast, except for the ballista arrow, which deals it while it flies.
 */
#include "battle/projectiles/arrows.h"

#include <algorithm>

#include "battle/core/battle_object_manager.h"
#include "core/random.h"

namespace battle {

using core::SyncRandom;

void BowArrow::OnInit() {
  ThrowProjectile::OnInit();
  if (SyncRandom::Sync.Range(0, 2) == 0) mLingerTime = SyncRandom::Sync.Range(2_fi, 4_fi);
}

void BowArrow::UpdatePosition() {
  // The arrow stops when its time is over, but Duration runs on: with a linger time of 3 it lies
  // still until Duration reaches -3.
  if (Duration >= 0) ThrowProjectile::UpdatePosition();
}

void FireBowArrow::OnInit() {
  BowArrow::OnInit();
  DamagePoint *= 2;
}

void BallistaArrow::OnInit() {
  RequireCaller();
  Duration = Quotient(Distance, Speed);
}

// It sweeps in its first step and in every fifth after that, before it moves.
void BallistaArrow::OnUpdate() {
  TimeProjectile::OnUpdate();
  if (mStepsToSweep > 0) {
    --mStepsToSweep;
    return;
  }
  // Steps 2 to 5 count this down to 0, so step 6 sweeps again.
  mStepsToSweep = 4;
  BattleObjectManager::FindAllBattleObject(MapPos, 0, 4, Caller->EnemySide, [this](BattleObject& enemy) {
    // An enemy may still be in reach at the next sweep, and must not be hit twice.
    if (std::ranges::find(mHitIds, enemy.Id) != mHitIds.end()) return;
    mHitIds.push_back(enemy.Id);
    Hit(enemy, DamagePoint);
  });
}

constexpr FInt SkyHeight = 100;
constexpr FInt SkyDropTime = 1;

void SkyArrow::OnInit() {
  RequireCaller();
  TakeSkillDamage();
  Duration = 2 * SkyDropTime;
  Height = SkyHeight;
  ZSpeed = SyncRandom::Sync.Range(90_fi, 110_fi);
  const FInt drift = SyncRandom::Sync.Range(2_fi, 4_fi);
  const FInt angle = SyncRandom::Sync.Range(0, FInt::TwoPIF);
  Velocity = FVector2(FInt::Cos(angle), FInt::Sin(angle)) * drift;
}

void SkyArrow::OnUpdate() {
  TimeProjectile::OnUpdate();
  // Without mIsDrop each later step would lift the arrow back to SkyHeight, and it would never
  // come down.
  if (mIsDrop || Duration > SkyDropTime) return;
  mIsDrop = true;
  MapPos = EndPosition;
  Velocity = {};
  Height = SkyHeight;
  ZSpeed = -(SkyHeight / SkyDropTime);
}

void SkyArrow::OnBlast() {
  Height = 0;
  OnMadeDamageEvent.Raise(Target ? HitTarget() : HitEnemiesAround(EndPosition, damageRadius));
}

constexpr FInt UltraDiveTime = 0.2_fi;

void UltraSkyArrow::OnInit() {
  TakeSkillDamage();
  // At least 0.4 seconds, so the arrow hangs for 0.2 or more before its dive.
  Duration = 0.4_fi + SyncRandom::Sync.Range(0, 0.6_fi);
  Height = 25;
  ZSpeed = -(Height / UltraDiveTime);
  const FVector2 way = EndPosition - StartPosition;
  Velocity = way.Normalize(way.Magnitude()) / UltraDiveTime;
}

void UltraSkyArrow::UpdatePosition() {
  if (!IsBlast && Duration <= UltraDiveTime) Fly();
}

void UltraSkyArrow::OnBlast() {
  Height = 0;
  Velocity = {};
  ZSpeed = 0;
  OnMadeDamageEvent.Raise(HitTarget());
}

}  // namespace battle
