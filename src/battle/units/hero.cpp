/*
 * Gives heroes their critical hits, their starting loss of hit points, their own death and the way
 * they push in a crowd. In the late step a hero first moves like any unit, then adds to the force
 * on nearby troops, and last is shifted himself by other heroes. Troops get their push through
 * Forces.Hero, whereas the hero's own push goes straight into his position.
 */
#include "battle/units/hero.h"

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/setup/battle_param.h"
#include "battle/units/dead_actions.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"
#include "core/time_clock.h"
#include "core/utils.h"
#include "data/tables/Animation.h"
#include "data/tables/Heroes.h"

namespace battle {
namespace {

// Map units a second, at their strongest.
constexpr FInt MaxPushOnHero = 20;
constexpr FInt MaxPushOnTroop = 10;

// It falls from `maxPush` to nothing where the two bodies just touch.
FVector2 PushAwayFrom(const Unit& pusher, const Unit& pushed, FInt maxPush) {
  const FInt reach = pusher.ColliderRadius() + pushed.ColliderRadius();
  return core::Utils::GetResistanceForce(pushed.MapPos(), pusher.MapPos(), reach, maxPush);
}

}  // namespace

// The cast is unchecked and relies on Init having been given a BattleHeroParam for a hero.
const BattleHeroParam& Hero::HeroParam() const { return static_cast<const BattleHeroParam&>(DataParam()); }

void Hero::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  Unit::OnInit(side, id, mapPos, direction);
  CastTicks.NexusEffect = data::AnimationCsvData::CastNexusTick(data::HeroesCsvData::Animation(RID));
}

void Hero::InitAttributes() {
  Unit::InitAttributes();
  // The base has already called StartWithLoss(0) and set MaxHitPoint, so this call must come after
  // it to replace the full start.
  StartWithLoss(HeroParam().InitHPLose);
}

bool Hero::IsCriticalAttack() { return core::SyncRandom::Sync.Range(FInt::Zero, FInt::OneF) < DataParam().CriticalHit; }

FInt Hero::GetCriticalAttackBuff() const { return BattleData::GetCriticalDamageFactor(DataParam().CriticalDamage); }

void Hero::LaterGameUpdate() {
  // Cleared before the base's late step, which turns forces into movement; otherwise the inner
  // force would still move him.
  Forces.Group = {};
  Forces.LastGroupSum = {};
  Unit::LaterGameUpdate();
  if (BattleData::BattleState != EBattleState::Battle || Status != EBattleObjStatus::Normal) return;
  PushTroops();
  const bool isMoving = Velocity.SqrMagnitude() > 0 && !IsRooted();
  if (isMoving) SetMapPos(MapPos() + PushOfOtherHeroes() * core::TimeClock::DeltaTime);
}

FVector2 Hero::PushOfOtherHeroes() const {
  FVector2 force;
  for (const Hero* other : BattleObjectManager::FindHero(ETeamSide::All)) {
    if (other == this || other->IsDead() || !IsInPerceptionRange(other->MapPos(), other->ColliderRadius())) continue;
    force += PushAwayFrom(*other, *this, MaxPushOnHero);
  }
  // A tiny sum counts as none. Pushes add up but are capped together: two of 15 in the same
  // direction give 20, not 30.
  return force.SqrMagnitude() < FInt::_0_0_1 ? FVector2() : force.Truncate(MaxPushOnHero);
}

void Hero::PushTroops() {
  BattleObjectManager::FindAllUnit(MapPos(), 0, ColliderRadius() * 2, ETeamSide::All, EUnitFlag::All, [&](Unit& troop) {
    if (troop.IsHero() || troop.IsDead() || troop.RID == chara::Archer) return;
    // Added rather than assigned, so that the pushes of several heroes on one soldier add up.
    if (IsInPerceptionRange(troop.MapPos(), troop.ColliderRadius()))
      troop.Forces.Hero += PushAwayFrom(*this, troop, MaxPushOnTroop);
  });
}

void Hero::OnDeadEnd(IDamageSource& source) {
  Unit::OnDeadEnd(source);
  ChangeDeadAction(Make<HeroDead3dAction>(*this));
}

}  // namespace battle
