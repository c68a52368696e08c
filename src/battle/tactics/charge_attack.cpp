/*
 * Runs a charge in three phases: chasing, one strike, and an ended state that does nothing more
 * but wait to be replaced. Every step first moves the boxes, then adjusts speed and checks the
 * limits, and only then acts on the phase, so contact is tested at the troop's present place.
 * Enter and Exit belong together: the first remembers the base speed and takes the attack target,
 * the second gives both back.
 */
#include "battle/tactics/charge_attack.h"

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/unit_group.h"
#include "battle/state_walk.h"
#include "battle/states/blow_off.h"
#include "battle/states/knockback.h"
#include "battle/steering/move/group_chase.h"
#include "battle/steering/move/member_events.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"

namespace battle {

static FVector2 MiddleOfFront(const UnitGroup& group) {
  return (group.BoxColliderRange.D1() + group.BoxColliderRange.D2()) / 2;
}

static core::Box2D BoxAhead(const UnitGroup& group, FInt depth) {
  return {MiddleOfFront(group), group.Direction(), depth, 10};
}

static int ChargeMarkerOf(const UnitGroup& group) {
  using namespace data::ERId;
  const bool isBlue = group.Side == Side::Blue;
  if (group.CharacterType() == chara::MaceKnight)
    return isBlue ? EFFECT_CHARGE_TRIANGLE_BLUE : EFFECT_CHARGE_TRIANGLE_RED;
  return isBlue ? EFFECT_CHARGE_ROUND_BLUE : EFFECT_CHARGE_ROUND_RED;
}

// The group must have a unit at index 0, whose damage is read once and used for the whole charge.
// The acceleration is turned from per second to per step: 10 becomes 0.4. The strike box is 2
// deeper than the start box, so an enemy that sets off the strike is still within reach a step
// later. The marker reads mAttackRange, which must therefore stay declared before mChargeEffect.
UnitGroupChargeAttackAction::UnitGroupChargeAttackAction(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent)
    : UnitGroupAction(group, parent),
      mTarget(target),
      mTargetObjects(target.MemberList()),
      mDamagePoint(group.GetUnitByIndex(0)->Damage()),
      mAccel(group.ChargeAccele * core::TimeClock::DeltaTime),
      mMaxSpeed(group.ChargeMaxSpeed),
      mStartAttackRange(BoxAhead(group, 8)),
      mAttackRange(BoxAhead(group, 10)),
      mChargeEffect(PlayEffect(
          {.rid = ChargeMarkerOf(group), .mapPos = mAttackRange.FrontPoint(), .direction = mAttackRange.Direction})) {}

void UnitGroupChargeAttackAction::Enter() {
  UnitGroupAction::Enter();
  // Has to be read before the first Accelerate, which raises the base speed; Exit restores this
  // value, or the troop would stay fast after the charge.
  mOldSpeed = mGroup.BaseSpeed;
  ChangeAction(Make<SBUnitGroupFormationChasing>(mGroup, mTarget, this));
  mGroup.ChangeAttackTarget(mTarget);
  // Gives the first comparison in WatchDistance a true starting value; from zero, the first step
  // would count as drawing away.
  mLastDistance = CenterDistance();
  mDust.RaiseIfHeavy(mGroup);
}

void UnitGroupChargeAttackAction::Exit() {
  UnitGroupAction::Exit();
  mDust.Stop();
  // A strike has already shown its impact and stopped the marker. A charge that ends or is
  // replaced without one does both here, as a failure.
  if (!mHasAttacked) ShowImpact(false);
  mGroup.BaseSpeed = mOldSpeed;
  mGroup.ReleaseAttackTarget();
}

void UnitGroupChargeAttackAction::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  mTotalTime += core::TimeClock::DeltaTime;
  MoveBoxes();
  Accelerate();
  WatchDistance();
  // Stands before the strike on purpose of order: Finish changes the phase, so a charge that
  // passes four seconds in the step when it would strike ends without striking.
  if (mTotalTime > 4) Finish();

  // CheckStart sets StartAttack at the end of a step, so the strike falls in the next one, after
  // the boxes have moved again.
  if (mKind == Kind::StartAttack)
    Strike();
  else if (mKind == Kind::Chasing)
    CheckStart();
}

FInt UnitGroupChargeAttackAction::CenterDistance() const { return (mTarget.Center - mGroup.Center).Magnitude(); }

// A box is placed before it is turned, so its centre follows a turn one step late.
void UnitGroupChargeAttackAction::MoveBoxes() {
  const FVector2 front = MiddleOfFront(mGroup);
  for (core::Box2D* box : {&mStartAttackRange, &mAttackRange}) {
    box->SetBasePoint(front);
    box->Direction = mGroup.BoxColliderRange.Direction;
  }
  Show(cue::MoveEffect{.id = mChargeEffect, .mapPos = mAttackRange.FrontPoint(), .direction = mAttackRange.Direction});
}

void UnitGroupChargeAttackAction::Accelerate() {
  constexpr FInt RunUp = 48;
  if (mIsAtMaxSpeed || mKind == Kind::EndAttack) return;
  // Once the centres have come within 48 the run-up stays on, even if the enemy moves away again.
  // Squares are compared, which saves the root.
  mIsSpeedUp = mIsSpeedUp || (mGroup.Center - mTarget.Center).SqrMagnitude() <= RunUp * RunUp;
  if (!mIsSpeedUp) return;
  mGroup.BaseSpeed += mAccel;
  // The base speed may end above the maximum by up to one increment: with a maximum of 10 and 0.4
  // a step, 9.8 becomes 10.2 and stays there.
  mIsAtMaxSpeed = mGroup.BaseSpeed > mMaxSpeed;
  if (mIsAtMaxSpeed) return;
  // The members are told the group's velocity by the same event that announces a turn, so a change
  // of speed is sent to them as well.
  mGroup.SendActionEventToAllUnits(
      {SBUnitGroupMarchActionChangeVelocityDirection{mGroup.Velocity(), mGroup.Direction()}, this});
}

void UnitGroupChargeAttackAction::WatchDistance() {
  const FInt distance = CenterDistance();
  // Only an unbroken run counts: one step at an equal or smaller distance resets it. The charge is
  // given up at the 21st step in a row, after 0.84 seconds.
  mStepsDrawingAway = distance > mLastDistance ? mStepsDrawingAway + 1 : 0;
  mLastDistance = distance;
  if (mStepsDrawingAway > 20) Finish();
}

void UnitGroupChargeAttackAction::Finish() {
  // Set before the event goes up, because the parent may replace this action while handling it.
  mKind = Kind::EndAttack;
  SendActionEventUpwards(GEActionComplete{});
}

// A charge is aimed at the troop, not at the hero who stands before it.
bool UnitGroupChargeAttackAction::IsPassedOver(const BattleObject& object) const {
  // A hero who is the only member left is a valid target. This matters only for starting the
  // strike; Strike itself also hits a hero who stands in the box.
  return object.IsHero() && mTarget.MemberNum() > 1;
}

static core::Circle BodyOf(const BattleObject& object) { return {object.MapPos(), object.ColliderRadius()}; }

void UnitGroupChargeAttackAction::CheckStart() {
  // One test against the whole group's bounds spares the member tests while the enemy is still far
  // off.
  if (!mStartAttackRange.IsIntersect(mTarget.AABBBoundingBox)) return;
  for (const BattleObject* object : mTargetObjects) {
    if (IsPassedOver(*object)) continue;
    // A lone target counts as soon as its body touches the box. A member of a larger group must
    // have its centre inside, so the troop runs a little further into the ranks.
    const bool touchesLoner = mTarget.MemberNum() == 1 && mStartAttackRange.IsIntersect(BodyOf(*object));
    if (!touchesLoner && !mStartAttackRange.IsIntersect(object->MapPos())) continue;
    mKind = Kind::StartAttack;
    // The first member found is enough. The event ends the chase of the child action, and the
    // target then hears who charges it, so that it can turn on this troop.
    SendActionEvent({GEStopChasingGroup{}, this});
    mTarget.SendActionEvent({GEMakeChargeAttack{&mGroup}, this});
    return;
  }
}

void UnitGroupChargeAttackAction::Strike() {
  // The victims are gathered before anybody is hurt, because each share in DamageToRanged depends
  // on their final number.
  std::vector<BattleObject*> hits;
  for (BattleObject* object : mTargetObjects)
    if (object->Status == EBattleObjStatus::Normal && mAttackRange.IsIntersect(BodyOf(*object))) hits.push_back(object);

  const int count = static_cast<int>(hits.size());
  const bool againstRanged = mTarget.ArmyType == EArmyType::Ranged;
  for (int i = 0; i < count; ++i)
    CollisionResult(*hits[i], againstRanged ? DamageToRanged(mDamagePoint, i, count) : mDamagePoint);

  // The effect follows the match of the army types, not the number of victims.
  ShowImpact(BattleHelper::IsPerferredArmyType(mGroup, mTarget));
  // Must be set before Finish: the parent asks HasAttacked while it handles the event, and Exit
  // uses it to avoid a second impact.
  mHasAttacked = true;
  for (Unit* unit : mGroup.UnitList()) unit->AiMovment = false;
  Finish();
}

int UnitGroupChargeAttackAction::DamageToRanged(int damagePoint, int index, int count) {
  // Worked in 64 bits so that the product cannot overflow an int. Example with damage 10 and 9
  // victims: the total is 270 and the first part has 4 of them, who take 270 / 4 / 2 = 33 each;
  // the other 5 take 27. A single victim takes 15, and the empty second part is never divided by,
  // as long as the index is below the count.
  const std::int64_t total = std::int64_t{3} * damagePoint * count;
  const int firstThird = count / 3 + 1;
  return static_cast<int>(total / (index < firstThird ? firstThird : count - firstThird) / 2);
}

void UnitGroupChargeAttackAction::CollisionResult(BattleObject& defenser, int damage) {
  if (defenser.IsDead()) return;
  const bool counters = BattleHelper::IsPerferredArmyType(mGroup, *defenser.Group) && !defenser.IsImmuneToCharge();
  // Without a counter the source is asked for the damage, and answers 0.
  ChargeAttackDamageSource source(mGroup, mAttackRange.BasePoint(), mGroup.ArmyType);
  defenser.MadeDamage(source, damage, counters, true);
  // Only a surviving unit that this army type beats is thrown back. The test for a unit also makes
  // the cast below valid.
  if (!counters || defenser.IsDead() || !defenser.IsUnit()) return;

  Unit& unit = static_cast<Unit&>(defenser);
  const FVector2 push = GetChargeForce(unit);
  // These two kinds are blown off their feet for 0.5 to 1.5 seconds; others slide back for 0.2 to
  // 0.5 with four times the push. Each draw advances the shared Sync generator, so adding,
  // dropping or reordering draws changes its later results.
  if (unit.RID == chara::Swordman || unit.RID == chara::Archer) {
    const FInt duration = core::SyncRandom::Sync.Range(0.5_fi, 1.5_fi);
    unit.AddAbnormalState(Make<SBUnitStateBlowOffAndStepBack>(unit, push, duration));
  } else {
    const FInt duration = core::SyncRandom::Sync.Range(0.2_fi, 0.5_fi);
    unit.AddAbnormalState(Make<SBUnitStateKnockback2>(unit, duration, push * 4));
  }
}

FVector2 UnitGroupChargeAttackAction::GetChargeForce(const Unit& defenser) const {
  constexpr FInt MaxChargeForce = 7;
  // Points from the point of impact to the victim, with the troop's speed as its length, at most
  // 7: speed 5 gives 5, speed 12 gives 7. A faster charge thus throws harder up to that limit.
  return ((defenser.MapPos() - mAttackRange.BasePoint()).Normalize() * mGroup.MoveSpeed()).Truncate(MaxChargeForce);
}

void UnitGroupChargeAttackAction::ShowImpact(bool succeeded) {
  using namespace data::ERId;
  const int failed = mGroup.Side == Side::Blue ? EFFECT_CHARGE_FAILED_BLUE : EFFECT_CHARGE_FAILED_RED;
  Show(cue::StopEffect{mChargeEffect});
  if (succeeded)
    PlayEffect({.rid = EFFECT_CHARGE_SUCCEED, .mapPos = mAttackRange.BasePoint(), .direction = mAttackRange.Direction});
  else
    PlayEffect({.rid = failed, .mapPos = mAttackRange.BasePoint()});
}

void UnitGroupChargeAttackAction::Walk(StateWalk& walk) const {
  walk("charge", mKind);
  walk("chargeTime", mTotalTime);
}

}  // namespace battle
