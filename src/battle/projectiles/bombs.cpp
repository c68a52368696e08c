/*
 * Deals the area damage of normal attacks, with kinds that differ in when they blast and around
 * which point. CannonBall uses the point aimed at, BunkerBomber and its heir the point of firing,
 * and GyrocopterBomber the place it has reached. The first two take their radius from the caller.
 */
#include "battle/projectiles/bombs.h"

#include "battle/core/battle_object.h"
#include "battle/map/map_helper.h"
#include "battle/skills/damage_total.h"
#include "engine/base/log.h"

namespace battle {

void CannonBall::OnInit() {
  ThrowProjectile::OnInit();
  if (Caller) DamageRadius = Caller->DamageRadius;
}

void CannonBall::OnBlast() {
  if (Target) HitUnitsAround(EndPosition, DamageRadius, Target->Side);
}

void BunkerBomber::OnInit() {
  Duration = 0;
  if (Caller) DamageRadius = Caller->DamageRadius;
}

void BunkerBomber::OnBlast() { HitUnitsAround(StartPosition, DamageRadius, Target->Side); }

void SteamTankBomber::OnInit() {
  BunkerBomber::OnInit();
  // This must follow the base's OnInit, which sets Duration to 0. StartPosition stays, so the
  // blast does too.
  Duration = 0.3_fi;
  MapPos = Target->MapPos();
  Velocity = {};
  ZSpeed = 0;
}

void GyrocopterBomber::OnInit() {
  RequireCaller();
  DamagePoint = 400;
  // The time of a fall from rest: a height of 10 takes 1 second.
  Duration = FInt::Sqrt(2 * std::max(Height, FInt::Zero) / Gravity);
}

void GyrocopterBomber::OnBlast() {
  if (MapHelper::IsOutOfMapRange(MapPos)) return engine::Log::Error("Bomber position is out of battle area");
  const int total = HitUnitsAround(MapPos, 4, Caller->EnemySide);
  ShowDamageTotal(*Caller, TotalText::Blast, total, MapPos, 0);
}

}  // namespace battle
