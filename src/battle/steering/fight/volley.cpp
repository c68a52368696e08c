/*
 * Runs volleys on two levels. The group action switches between a shooting child and a following
 * child as the enemy comes into sight or is lost, and carries the wait for the next volley from
 * one halt to the next. The shooting child counts down and sends GEStartShoot to all units; each
 * archer's own action answers with a short random delay, a swing and an arrow. Between orders an
 * archer's timer is set so high that he does not shoot.
 */
#include "battle/steering/fight/volley.h"

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/unit_group.h"
#include "battle/state_walk.h"
#include "battle/steering/fight/member_attack.h"
#include "battle/steering/move/group_chase.h"
#include "battle/steering/steps.h"
#include "battle/units/hero.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"

namespace battle {

// An archer's wait for an order, in steps. Should it ever run out, he shoots once by himself.
static constexpr int UntilFirstOrder = 100000;
static constexpr int UntilNextOrder = 10000;

void SBUnitGroupRangedAttack::Enter() {
  UnitGroupAction::Enter();
  mGroup.ChangeAttackTarget(mTarget);
  mGroup.ClearGroupInnerForce();
  if (mGroup.CheckIsInSight(mTarget, false))
    Shoot();
  else
    Follow();
  // A living hero gets the attack of heroes from member_attack.h as his root action, so he chooses
  // targets without waiting for orders.
  if (Hero* const hero = mGroup.Hero; hero && !hero->IsDead()) hero->ChangeAction(Make<SBUnitActionHeroAttack>(*hero));
}

void SBUnitGroupRangedAttack::Exit() {
  UnitGroupAction::Exit();
  mGroup.ReleaseAttackTarget();
}

void SBUnitGroupRangedAttack::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  // The shooting child does not look at the enemy for a second after a volley, and the following
  // child may be running instead. This check covers both cases.
  if (mTarget.IsDead()) SendActionEventUpwards(GEAttackTargetDestroyed{&mTarget});
}

void SBUnitGroupRangedAttack::HandleActionEvent(ActionEvent& event) {
  if (event.Is<GERangedAttackTargetLost>()) {
    event.SetUsed();
    // The wait must be read before Follow, which replaces the child that holds it.
    mUntilVolley = event.SourceAs<SBUnitGroupUnitRangedAttack>()->UntilVolleyAtNextHalt();
    Follow();
  } else if (event.Is<GEOnChasingTargetInSight>()) {
    event.SetUsed();
    Shoot();
  }
}

void SBUnitGroupRangedAttack::Shoot() {
  ChangeAction(Make<SBUnitGroupUnitRangedAttack>(mGroup, mTarget, this, mUntilVolley));
}

void SBUnitGroupRangedAttack::Follow() { ChangeAction(Make<SBUnitGroupUnitsChaseEnemy>(mGroup, mTarget, this)); }

void SBUnitGroupRangedAttack::Walk(StateWalk& walk) const { walk("untilVolley", mUntilVolley); }

void SBUnitGroupUnitRangedAttack::Enter() {
  UnitGroupAction::Enter();
  mGroup.SetVelocity(FVector2::Zero);
  // The target is picked while the archer's attack action is constructed, so each archer has
  // looked for one before the first order comes.
  for (Unit* archer : mGroup.CharacterList()) archer->ChangeAction(Make<SBUnitActionVolley>(*archer));
}

void SBUnitGroupUnitRangedAttack::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  // Counted before the checks below, so the step in which the enemy is lost also shortens the
  // wait.
  --mStartAttackTimer;
  if (--mCheckGroupDeadTimer < 0) {
    // Both returns skip the order, so no volley is wasted on an enemy just found dead or out of
    // sight.
    if (mTarget.IsDead()) return SendActionEventUpwards(GEAttackTargetDestroyed{&mTarget});
    if (!mGroup.CheckIsInSight(mTarget, false)) return SendActionEventUpwards(GERangedAttackTargetLost{&mTarget});
  }
  if (mStartAttackTimer <= 0) OrderVolley();
}

void SBUnitGroupUnitRangedAttack::OrderVolley() {
  // The first archer sets the pace for the whole troop. An empty troop has no first archer, so the
  // value for its character type is used.
  mStartAttackTimer = StepsIn(mGroup.CharacterNum() > 0 ? mGroup.GetUnitByIndex(0)->AttackSpeed()
                                                        : UnitHelper::GetAttackSpeed(mGroup.CharacterType()));
  mCheckGroupDeadTimer = core::TimeClock::Framerate;
  mHasShot = true;
  mGroup.SendActionEventToAllUnits({GEStartShoot{}, this});
  SendActionEventUpwards(GERangeStartAttackTarget{&mTarget});
}

int SBUnitGroupUnitRangedAttack::UntilVolleyAtNextHalt() const {
  constexpr int Shortest = 2;  // archers who have just halted hear no order before their second step
  // If the enemy is lost in the fourth step of a wait of 10, the next halt starts with 6. If he is
  // lost in the ninth, 1 is left and is raised to 2. After a volley the next halt begins with the
  // full 10.
  return mHasShot ? UntilFirstVolley : std::max(mStartAttackTimer, Shortest);
}

std::string SBUnitGroupUnitRangedAttack::DebugInfo() const {
  return "Start Attack Timer: " + std::to_string(mStartAttackTimer);
}

void SBUnitGroupUnitRangedAttack::Walk(StateWalk& walk) const { walk("nextVolley", mStartAttackTimer); }

void SBUnitActionVolley::Enter() {
  UnitAction::Enter();
  ChangeAction(Make<SBUnitActionVolleyAttack>(mUnit, this));
}

// If a run to his slot has replaced the child, the archer shoots again at its end.
void SBUnitActionVolley::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEActionComplete>()) ChangeAction(Make<SBUnitActionVolleyAttack>(mUnit, this));
}

SBUnitActionVolleyAttack::SBUnitActionVolleyAttack(Unit& unit, UnitAction* parent) : UnitAction(unit, parent) {
  PickTarget();
}

void SBUnitActionVolleyAttack::Enter() {
  UnitAction::Enter();
  mUnit.MovingState = EUnitMovingState::Static;
  mUnit.Velocity = FVector2::Zero;
  mUnit.PlayIdleAnimation();
  mTotalAttackFrame = StepsIn(mUnit.AttackSpeed());
  // A fresh Swing has AttackFrame 0, which would start a shot in the first update.
  mSwing.AttackFrame = UntilFirstOrder;
}

void SBUnitActionVolleyAttack::Exit() {
  UnitAction::Exit();
  mUnit.ReleaseAttackTarget();
  mUnit.MovingState = EUnitMovingState::None;
}

void SBUnitActionVolleyAttack::HandleActionEvent(ActionEvent& event) {
  if (!event.Is<GEStartShoot>()) return;
  // An archer keeps his target from volley to volley while it lives.
  if (!HasLivingTarget()) PickTarget();
  // The draw of 0 to 9 staggers the shots. It moves only the start of the next swing; a blow
  // already on its way stays due unless that swing begins first.
  mSwing.AttackFrame = core::SyncRandom::Sync.Range(0, 10);
}

void SBUnitActionVolleyAttack::ActionUpdate() {
  UnitAction::ActionUpdate();
  // The blow is tested first, because a new swing in the same step would overwrite its counter and
  // the arrow would be lost.
  if (mSwing.IsBlowDue()) Shoot();
  if (mSwing.AttackFrame <= 0) StartAttack();
  mSwing.Step();
}

bool SBUnitActionVolleyAttack::HasLivingTarget() const { return mAttackTarget && !mAttackTarget->IsDead(); }

void SBUnitActionVolleyAttack::PickTarget() {
  mAttackTarget = BattleHelper::FindBestBattleTargetForVolley(mUnit);
  if (mAttackTarget) mUnit.ChooseAttackTarget(*mAttackTarget);
}

void SBUnitActionVolleyAttack::StartAttack() {
  Show(cue::Sound{mUnit.SFXAttackStart});
  if (HasLivingTarget()) mSwing.Begin(mUnit, *mAttackTarget, 0, mTotalAttackFrame);
  // Replaces the interval that Begin has just set, which would make the archer shoot again at his
  // own pace. The blow has its own counter and still falls. Without a living target there is no
  // swing, but he waits for the next order all the same.
  mSwing.AttackFrame = UntilNextOrder;
}

void SBUnitActionVolleyAttack::Shoot() {
  mSwing.HaveAttack = true;
  if (!mAttackTarget) return;  // a volley was ordered during the swing, and found the enemy dead
  Show(cue::Sound{mUnit.SFXAttackEnd});
  // The two draws are separate statements because C++ does not fix the order in which function
  // arguments are evaluated, and synchronised random numbers must be drawn in a fixed order.
  const FInt jitterX = core::SyncRandom::Sync.Range(-FInt::TwoF, FInt::TwoF);
  const FInt jitterY = core::SyncRandom::Sync.Range(-FInt::TwoF, FInt::TwoF);
  FVector2 aim = mAttackTarget->MapPos();
  if (const BattleGroup* const enemy = mAttackTarget->Group) {
    core::SyncRandom::Sync.Range(0, 40);  // decides nothing, but recorded battles count on the draw
    // The archer's offset from his own group's centre is kept at the enemy's. At (3, 5) in a group
    // centred on (0, 5), he aims at (43, 5) when the enemy's centre is (40, 5), before the jitter.
    // A target without a group is aimed at directly.
    aim = mUnit.MapPos() + (enemy->Center - mUnit.Group->Center);
  }
  mUnit.DoAttack(mSwing.AttackAnimIndex, *mAttackTarget, aim + FVector2(jitterX, jitterY));
  mUnit.Group->SendActionEvent({UEMakeDamage{&mUnit, mAttackTarget}, this});
}

}  // namespace battle
