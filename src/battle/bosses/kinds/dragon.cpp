/*
 * Drives the dragon through three phases: fighting with normal attacks, casting a skill, and being
 * weak. Whether a weak phase or the next skill is due is decided when a swing or a skill ends, not
 * in the middle of one; the weak phase ends on the event that its action sends. Countdowns in
 * ActionUpdate() bring the dragon back to choosing a target. The skills work by step numbers,
 * counted from their start or from their blow.
 */
#include "battle/bosses/kinds/dragon.h"

#include <algorithm>
#include <utility>

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/state_walk.h"
#include "battle/units/idle_actions.h"
#include "core/time_clock.h"
#include "data/tables/BattleText.h"
#include "data/tables/BossSkill.h"
#include "data/tables/Effects.h"
#include "data/tables/Sfx.h"

namespace battle {

using namespace data::ERId;

namespace {

// Must fall from left to right: mWeakPhasesPassed is the index of the next share to reach.
constexpr FInt WeakBelow[] = {0.7_fi, 0.2_fi};  // a weak phase begins at these shares of the hit points
constexpr FInt WeakSeconds = 10;
constexpr int StepsToGetUp = 58;

// The steps of the leap, and the dragon's height in each step in which it is in the air.
constexpr int LastStepOfCrouch = 13, StepOfLanding = 28;
constexpr int FirstStepInAir = 15;
// One height for each step from 15 to 27. The last is 0, so the dragon is down before the landing
// in step 28.
constexpr int LeapHeights[] = {13, 24, 33, 40, 45, 48, 49, 48, 45, 40, 30, 15, 0};
static_assert(FirstStepInAir + std::size(LeapHeights) == StepOfLanding);

constexpr FInt DragonBlastRadius = 12, DragonBlastSearch = 20;

}  // namespace

void Dragon::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  Boss::OnInit(side, id, mapPos, direction);
  ActiveModifierType = EUnitStateModiferType::BossWeak;
}

FInt Dragon::GetDamageBuffer(const IDamageSource& source) const {
  FInt buffer = Boss::GetDamageBuffer(source);
  if (StateBuff.Contains(EUnitStateModiferType::BossWeak) && source.IsFromSkillSource()) buffer += 10;
  const Unit* const striker = StrikerOf(source);
  if (striker && striker->ArmyType == EArmyType::Ranged) buffer += 0.15_fi;
  return buffer;
}

void Dragon::OnStartAttack(BattleObject& target, int attackIndex) {
  Boss::OnStartAttack(target, attackIndex);
  Show(cue::Sound{attackIndex == 0 ? SFX_BOSS_DRAGON_ATTACK : SFX_BOSS_DRAGON_SKILL_ATTACK});
}

void Dragon::OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                        int realDamage) {
  Boss::OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
  PlayEffect({.rid = attackIndex == 0 ? EFFECT_DRAGON_ATTACK1 : EFFECT_DRAGON_ATTACK2, .mapPos = attackPosition});
}

// A routine that is made for a wounded dragon does not repeat the weak phases that lie behind it.
DragonAttackGroupAction::DragonAttackGroupAction(Boss& dragon) : BossRoutine(dragon) {
  // Adds 1 for each share already reached: at 60 % of the hit points one phase is passed, at 15 %
  // both are.
  for (const FInt share : WeakBelow) mWeakPhasesPassed += dragon.PercentargetHP() <= share;
}

void DragonAttackGroupAction::Enter() {
  BossRoutine::Enter();
  ResumeFighting();
}

void DragonAttackGroupAction::ResumeFighting() {
  mPhase = Phase::Fighting;
  // Draws three to five seconds until the next skill. Each call takes a number from the shared
  // random sequence, so an extra call changes the draws that follow.
  mSkillAttackFrame = core::SyncRandom::Sync.Range(3 * core::TimeClock::Framerate, 5 * core::TimeClock::Framerate);
}

void DragonAttackGroupAction::ActionUpdate() {
  BossRoutine::ActionUpdate();
  // In the weak phase the countdowns stand still. The second check is needed because the base
  // update may have ended this routine.
  if (mPhase == Phase::Weak || IsExited()) return;
  --mSkillAttackFrame;
  --mWaitToIdle;
  // Both waits act only in the step that brings them to 0 and then run on below it. The skill
  // countdown differs: OnSwingEnd() accepts 0 and anything below.
  if (--mWaitFrame == 0) ChooseAndAttackTarget();
  if (mWaitToIdle == 0) ChangeAction(Make<UnitIdleAction>(mBoss, 0, this));
}

void DragonAttackGroupAction::ChooseAndAttackTarget() {
  BattleObject* const target = BattleHelper::FindBestBattleTarget(mBoss);
  // No skill has ended yet, so the fight opens with a leap onto the target. OnSkillEnd() counts
  // it, which closes this branch.
  if (target && mSkillCastCount == 0)
    ChangeAction(New<DragonJumpAttackAction>(target->MapPos()));
  else if (target)
    Fight(*target);
  else if (TurnToNearestGroup())
    mWaitFrame = 5;
  else
    mWaitToIdle = 20;
}

void DragonAttackGroupAction::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEAttackTargetDestroy>()) {
    if (mPhase == Phase::Fighting) ChooseAndAttackTarget();
  } else if (event.Is<UEAttackAnimationEnd>()) {
    OnSwingEnd();
  } else if (event.Is<UEActionComplete>() && event.IsFrom<BossSkillAction>()) {
    OnSkillEnd();
  } else if (event.Is<UEActionComplete>() && mPhase == Phase::Weak) {
    // Skills were handled above, so here the weak action has reported. It stays in place and plays
    // its clip for getting up until this wait runs out.
    mWaitFrame = StepsToGetUp;
    ResumeFighting();
  } else {
    BossRoutine::HandleActionEvent(event);
  }
}

void DragonAttackGroupAction::OnSwingEnd() {
  if (ActiveWeakState() || mSkillAttackFrame > 0) return;
  mPhase = Phase::Casting;
  ChangeAction(NextSkill());
}

void DragonAttackGroupAction::OnSkillEnd() {
  ++mSkillCastCount;
  if (ActiveWeakState()) return;
  ResumeFighting();
  ChooseAndAttackTarget();
}

// A phase that falls due while the state of the last one still holds is dropped.
bool DragonAttackGroupAction::ActiveWeakState() {
  // The count is tested first, since after both phases it is 2 and would index past the array.
  if (mWeakPhasesPassed == std::ssize(WeakBelow) || mBoss.PercentargetHP() > WeakBelow[mWeakPhasesPassed]) return false;
  // The phase is counted even if it is dropped: at 15 % while the first weakness lasts, the count
  // goes from 1 to 2 and no second one comes.
  if (++mWeakPhasesPassed > 1 && mBoss.StateBuff.Contains(EUnitStateModiferType::BossWeak)) return false;
  mPhase = Phase::Weak;
  ChangeAction(Make<DragonWeakAction>(mBoss, WeakSeconds, this));
  return true;
}

// The three skills after the opening leap come in a fixed order. From the fifth on, a draw of 0 to
// 10 gives the leap 3 chances in 11 and the other two skills 4 each.
BossSkillAction* DragonAttackGroupAction::NextSkill() {
  if (mSkillCastCount == 1) return New<DragonTailKickAction>();
  if (mSkillCastCount == 2) return New<DragonSkillAttackAction>();
  if (mSkillCastCount == 3) return RingLeap();
  const int draw = core::SyncRandom::Sync.Range(0, 11);
  if (draw <= 2) return RingLeap();
  return draw <= 6 ? New<DragonSkillAttackAction>() : New<DragonTailKickAction>();
}

// Leaps onto a unit that stands 6 to 20 map units away, melee units first. The last of several is never chosen; replays
// depend on that.
BossSkillAction* DragonAttackGroupAction::RingLeap() {
  std::vector<Unit*> ring = BattleObjectManager::RetriveUnit(mBoss.MapPos(), 6, 20, mBoss.EnemySide, EUnitFlag::All);
  if (ring.empty()) return New<DragonTailKickAction>();
  const auto isRanged = [](const Unit* unit) { return unit->IsRanged; };
  // Ranged units stay only if nobody else is in the ring, so the list can't become empty here.
  if (!std::ranges::all_of(ring, isRanged)) std::erase_if(ring, isRanged);
  const int index = core::SyncRandom::Sync.Range(0, static_cast<int>(ring.size()) - 1);
  return New<DragonJumpAttackAction>(ring[index]->MapPos());
}

void DragonAttackGroupAction::Walk(StateWalk& walk) const {
  walk("phase", mPhase);
  walk("nextSkill", mSkillAttackFrame);
}

void DragonJumpAttackAction::OnStart() {
  mBoss.ChangeDirection(mBoss.MapPos(), mGoalPos);
  // The flight is reckoned as 28 - 13 = 15 steps, so a goal 30 units away means 2 units a step.
  const FInt seconds = FInt(StepOfLanding - LastStepOfCrouch) / core::TimeClock::Framerate;
  mDesiredSpeed = (mGoalPos - mBoss.MapPos()).Magnitude() / seconds;
  Show(cue::Clip{&mBoss, "StartJump"});
}

void DragonJumpAttackAction::OnStep(int step) {
  if (step > LastStepOfCrouch && step < StepOfLanding) FlyToGoal();
  if (step >= FirstStepInAir && step < StepOfLanding) mBoss.AirHeight = LeapHeights[step - FirstStepInAir];
  if (step == StepOfLanding) {
    mBoss.Velocity = FVector2::Zero;
    Show(cue::Clip{&mBoss, "EndJump"});
  }
  if (step == StepOfLanding + 4) PlayEffect({.rid = EFFECT_DRAGON_ONBOARD_SMOKE, .mapPos = mBoss.MapPos()});
}

void DragonJumpAttackAction::FlyToGoal() {
  const FVector2 way = mGoalPos - mBoss.MapPos();
  if (way.SqrMagnitude() <= FInt::_0_0_0_1) return;
  if (way.Magnitude() > mDesiredSpeed * core::TimeClock::DeltaTime) {
    mBoss.Velocity = way.Normalize(mDesiredSpeed);
  } else {
    // What remains is no longer than one step, so the dragon is put on the goal instead of flying
    // past it.
    mBoss.SetMapPos(mGoalPos);
    mBoss.Velocity = FVector2::Zero;
  }
}

void DragonJumpAttackAction::DoDamage() {
  TouchGround();
  BlastAround(DragonBlastRadius, DragonBlastSearch, mBoss.SkillDamage(BOSS_SKILL_DRAGON_JUMP));
}

// A dragon that dies in flight must not hang there.
void DragonJumpAttackAction::OnStop() { mBoss.AirHeight = 0; }

void DragonSkillAttackAction::OnStart() {
  // The square is fixed here, so the fire burns the same ground even if the dragon is moved.
  mDamageArea = core::Box2D(mBoss.MapPos(), mBoss.Direction, 16, 16);
  mBoss.CrossFadePlay("Roar");
}

// A tenth pulse comes only if the routine has not replaced this action by then.
void DragonSkillAttackAction::OnStep(int step) {
  constexpr int PulseInterval = 5, BurningSteps = 50;
  // Counts from the blow: the pulses fall due at 5, 10 and so on up to 50.
  const int burning = step - BlowStep();
  if (burning == 0) Show(cue::Sound{SFX_DRAGON_SKILL_FIRE});
  if (burning == 2)
    mFireEffect =
        PlayEffect({.rid = EFFECT_DRAGON_FIRE, .mapPos = mBoss.MapPos(), .attachTo = &mBoss, .attachPoint = "mouse"});
  if (burning > 0 && burning <= BurningSteps && burning % PulseInterval == 0) Burn();
  if (burning == BurningSteps) mBoss.CrossFadePlay("Idle");
}

void DragonSkillAttackAction::Burn() {
  const int damage = mBoss.SkillDamage(BOSS_SKILL_DRAGON_BREATH_OF_FIRE);
  const auto burn = [&](Unit& victim) {
    if (mDamageArea.IsIntersect(victim.MapPos())) victim.MadeDamage(mBoss, damage, false, true);
  };
  BattleObjectManager::FindAllUnit(mDamageArea.Center, 0, mDamageArea.Width / 2, mBoss.EnemySide, EUnitFlag::All, burn);
}

void DragonSkillAttackAction::OnStop() {
  if (mFireEffect != EffectId::None) Show(cue::StopEffect{mFireEffect});
}

void DragonTailKickAction::OnStart() { mBoss.PlaySkillAnimation(); }

void DragonTailKickAction::DoDamage() {
  // Kept for OnStep(), which moves this smoke from the step after the blow.
  mSmoke = PlayEffect({.rid = EFFECT_DRAGON_TAIL_SMOKE, .mapPos = mBoss.MapPos() + FVector2{15, 0}});
  PlayEffect({.rid = EFFECT_SPIN_WIND, .mapPos = mBoss.MapPos()});
  Show(cue::Camera{cue::CameraJolt::Punch});
  BlastAround(DragonBlastRadius, DragonBlastSearch, mBoss.SkillDamage(BOSS_SKILL_DRAGON_TAIL_KICK));
}

// The smoke goes once around the dragon, half a radian a step, from one radian to its right.
void DragonTailKickAction::OnStep(int step) {
  const int sweep = step - BlowStep();
  if (sweep < 1 || sweep > 13) return;
  // Facing along X, the angle runs from -0.5 in sweep 1 to 5.5 in sweep 13, nearly a full turn.
  // The conversion to FInt comes before the division, so that odd sweeps keep their half.
  const FInt angle = FInt::Atan2(mBoss.Direction.Y, mBoss.Direction.X) - 1 + FInt(sweep) / 2;
  Show(cue::MoveEffect{.id = mSmoke, .mapPos = mBoss.MapPos() + FVector2{FInt::Cos(angle), FInt::Sin(angle)} * 17});
}

void DragonWeakAction::Enter() {
  UnitAction::Enter();
  const FVector2 position = mDragon.MapPos();
  mDragon.Velocity = FVector2::Zero;
  mDragon.AnimationType = EAnimationType::Idle;  // or the late step would play its idle clip over these
  mDragon.CrossFadePlay("StartWeak");
  Show(cue::Clip{.object = &mDragon, .name = "Weak", .queued = true});
  mEffect = PlayEffect({.rid = EFFECT_BOSS_WEAK, .mapPos = position + mDragon.Direction * 10, .height = 15});
  // Exit() doesn't take this state away, so it can outlast the action; ActiveWeakState() allows
  // for that.
  mDragon.StateBuff.AddModifier(EUnitStateModiferType::BossWeak, mDuration, nullptr);
  mText = ShowText({.rid = BATTLE_TXT_BOSS_WEAK, .mapPos = position, .height = 10, .delay = 0.5f});
}

void DragonWeakAction::Exit() {
  UnitAction::Exit();
  StopEffect();
  Show(cue::EndText{mText});
}

void DragonWeakAction::ActionUpdate() {
  UnitAction::ActionUpdate();
  mDuration -= core::TimeClock::DeltaTime;
  if (mDuration > 0) return;
  // Sent in every step once the time is up, because this action remains until the routine replaces
  // it. The exchange below lets the clip for getting up start only once.
  SendActionEventUpwards(UEActionComplete{});
  if (std::exchange(mHasGotUp, true)) return;
  mDragon.CrossFadePlay("EndWeak");
  StopEffect();
}

void DragonWeakAction::StopEffect() {
  // Both getting up and Exit() come here; the exchange makes the second call do nothing.
  const EffectId effect = std::exchange(mEffect, EffectId::None);
  if (effect != EffectId::None) Show(cue::StopEffect{.id = effect, .immediately = true});
}

void DragonWeakAction::Walk(StateWalk& walk) const { walk("weak", mDuration); }

}  // namespace battle
