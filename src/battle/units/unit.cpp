/*
 * Sets a unit up from its battle data and runs its actions, commands and death. GameUpdate picks
 * one path by status, so a unit that dies stops its commands and steps only its death action.
 * Commands run one at a time: StartCommand turns one into the current action, and its completion
 * starts the next waiting one or the default idle. A solo action suspends that chain and later
 * resumes it. Init must come first, since the rest reads the data it stores.
 */
#include "battle/units/unit.h"

#include "battle/actions/action_events.h"
#include "battle/actions/commands.h"
#include "battle/core/battle_helper.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_param.h"
#include "battle/state_walk.h"
#include "battle/states/abnormal_state.h"
#include "battle/units/dead_actions.h"
#include "battle/units/idle_actions.h"
#include "battle/units/unit_helper.h"
#include "core/time_clock.h"

namespace battle {
namespace {

constexpr int EncircleSlots = 10;

// The product of all rules for the unit's army type, and then of all for its character.
template <class ArmyRule, class CharacterRule>
FInt ProductOfRules(const Unit& unit, int characterType) {
  // Starts at 1, so a unit that no rule matches is unchanged. Percentages multiply: rules of 120
  // and 50 give 1.2 * 0.5 = 0.6.
  FInt factor = 1;
  for (const ArmyRule* rule : JammingRuleManager::FindAll<ArmyRule>(unit.Side))
    if (SharesBit(rule->AllowedArmyType, unit.ArmyType)) factor *= FInt(rule->FactorPercentage) / 100;
  for (const CharacterRule* rule : JammingRuleManager::FindAll<CharacterRule>(unit.Side))
    if (rule->AllowedCharacter == characterType) factor *= FInt(rule->FactorPercentage) / 100;
  return factor;
}

}  // namespace

void Unit::Init(ETeamSide side, int id, const BattleUnitParam& data, FVector2 mapPos, FVector2 direction) {
  // Stored first, because OnInit and InitAttributes read it.
  mData = &data;
  OnInit(side, id, mapPos, direction);
  Show(cue::Appear{this});
  ChangeAction(Make<UnitDefaultAction>(*this));
}

void Unit::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  SetSide(side);
  Id = id;
  mMapPos = mapPos;
  Coord = MapHelper::MapToCellCoord(mapPos);
  ChangeDirection(direction);
  mStatus = EBattleObjStatus::Normal;

  UnitFlag = UnitHelper::GetUnitFlag(RID);
  DeadEffect = UnitHelper::GetUnitDeadEffect(RID);

  ArmyType = mData->ArmyType;
  ProjectileRId = mData->ProjectileRId;
  SkillType = mData->SkillRId;
  if (SkillType >= 1) {
    SkillPointCost = BattleHelper::CalculateSkillManaPoint(*this);
    SkillCoolDownTime = BattleHelper::CalculateSkillCoolDownTime(*this);
  }
  // Comes after the position is set, because the circles and the ring are built around mMapPos.
  // The skill cost and cool-down above are therefore worked out before Level and the base
  // attributes are filled in.
  InitAttributes();
}

void Unit::InitAttributes() {
  const BattleUnitParam& data = *mData;
  Level = data.Level;
  DifferentLevel = data.DifferentLevel;
  MaxHitPoint = data.HitPoint;
  StartWithLoss(0);
  Height = data.Height * data.ScaleFactor;

  BaseDamage = data.Damage.ToInt();
  BaseMagic = data.MagicDamage;
  BaseArmor = data.Armor.ToInt();
  BaseMagicDef = data.MagicDef;
  BaseMoveSpeed = data.MoveSpeed;
  BaseAttackSpeed = data.AttackSpeed;
  ArmorPenetration = data.ArmorPenetration;
  MagicPenetration = data.MagicPenetration;
  DamageType = UnitHelper::GetDamageType(RID);
  IsRanged = data.IsRanged;

  AttackRadius = data.AttackRadius;
  DamageRadius = data.DamageRadius;
  mColliderRadius = data.ColliderRadius;
  mCircle = {mMapPos, data.ColliderRadius, data.PerceptionRadius, data.AttackRadius};
  mEncircle = {mMapPos, data.PerceptionRadius, EncircleSlots};
  // Points into this very object, so a copy of the unit would refer to the ring of the original.
  Encircle = &mEncircle;
  Forces.PushOfOne = UnitHelper::GetSteeringForce(RID);
  Forces.MaxGroupPush = UnitHelper::GetMaxSteeringForce(RID);

  SFXAttackStart = UnitHelper::GetSfxAttackStart(RID);
  SFXAttackEnd = UnitHelper::GetSfxAttackEnd(RID);
  TotalAttackAnimationFrame = data.TotalAttackAnimationFrame;
  AttackAnimationDamageFrame = data.AttackAnimationDamageFrame;
  CastTicks = {.Total = data.TotalSkillAnimationFrame,
               .Fire = data.SkillAnimationDamageFrame,
               .BeginSlow = data.BeginSlowSkillAnimationFrame,
               .EndSlow = data.EndSlowSkillAnimationFrame};
}

void Unit::InitJammingFactor() {
  const int type = IsHero() && Group ? UnitGroup()->CharacterType() : RID;  // a hero counts as one of his soldiers
  MoveSpeedJammingFactor = ProductOfRules<ArmyTypeMoveSpeedJammingRule, UnitTypeMoveSpeedJammingRule>(*this, type);
  AttackJammingFactor = ProductOfRules<ArmyTypeAttackDamageJammingRule, UnitTypeAttackDamageJammingRule>(*this, type);
}

void Unit::Deinit() {
  Show(cue::Vanish{this});
  CurAction = nullptr;
  ClearEvent();
}

EUnitTargetType Unit::UnitTargetType() const { return UnitHelper::GetUnitTargetType(RID); }

UnitGroup* Unit::UnitGroup() const { return static_cast<battle::UnitGroup*>(Group); }

void Unit::UpdateBuffer() {
  AttributeModifier.GameUpdate();
  StateBuff.GameUpdate();
  // Clamped, so that a finished cool-down rests at exactly 0.
  if (SkillType >= 1) SkillCoolDownTimer = std::max(SkillCoolDownTimer - core::TimeClock::DeltaTime, FInt::Zero);
}

void Unit::GameUpdate() {
  if (Status == EBattleObjStatus::Normal)
    UpdateActions();
  else if (Status == EBattleObjStatus::Abnormal)
    UpdateAbnormalState();
  else if (Status == EBattleObjStatus::Die)
    UpdateDeath();
}

void Unit::UpdateActions() {
  if (mSoloAction) {
    mSoloAction->Update();
    // The update itself may have ended the solo action through EndSoloAction, so the pointer is
    // tested again.
    if (mSoloAction && mSoloAction->IsEnd()) EndSoloAction();
  } else if (CurAction) {
    CurAction->Update();
    if (mCurrentCommand && mCurrentCommand->IsCommandComplete()) OnCommandActionComplete();
  }
}

void Unit::UpdateDeath() {
  // A unit without a death action is destroyed in its first step here, and the event then carries
  // null. With one, Exit runs before the event, so listeners get an action that has already tidied
  // up.
  if (mDeadAction) {
    mDeadAction->Update();
    if (!mDeadAction->IsFinished()) return;
    mDeadAction->Exit();
  }
  // Set before the event is raised, so that listeners find the unit already destroyed.
  mStatus = EBattleObjStatus::Destroyed;
  OnDestroyEvent.Raise(*this, mDeadAction);
}

void Unit::RunCommand(Command* command) {
  // Only the waiting commands are dropped here. The running one is replaced without the completion
  // event that OnCommandActionComplete sends to the group.
  mWaitingCommands.clear();
  StartCommand(command);
}

void Unit::PushCommand(Command* command) {
  if (mCurrentCommand)
    mWaitingCommands.push_back(command);
  else
    StartCommand(command);
}

void Unit::StartCommand(Command* command) {
  // Set before the action is made and entered, so that code run from there already sees the new
  // command.
  mCurrentCommand = command;
  ChangeAction(command->CreateUnitCommandAction(*this));
}

void Unit::OnCommandActionComplete() {
  // The group is told while mCurrentCommand still names the finished command; below it is replaced
  // or set to null.
  if (Group) Group->SendActionEvent(ActionEventUnitCommandComplete{this, mCurrentCommand});
  if (mWaitingCommands.empty()) {
    ChangeAction(Make<UnitDefaultAction>(*this));
    mCurrentCommand = nullptr;
    return;
  }
  Command* const next = mWaitingCommands.front();
  mWaitingCommands.erase(mWaitingCommands.begin());
  StartCommand(next);
}

void Unit::StartSoloAction(UnitAction* action) {
  if (mSoloAction) return;
  // The current action is suspended before the solo action enters, and EndSoloAction mirrors this:
  // the solo action exits before the other resumes. So the two do not both drive the unit.
  if (CurAction) CurAction->Pending();
  mSoloAction = action;
  action->Enter();
}

void Unit::EndSoloAction() {
  if (!mSoloAction) return;
  mSoloAction->Exit();
  mSoloAction = nullptr;
  if (CurAction) CurAction->Resume();
}

void Unit::ChangeDeadAction(UnitDeadAction* action) {
  mDeadAction = action;
  action->Enter();
}

bool Unit::IsInStartAttackAction() const {
  // Follows the chain from the current action down through its children. If there is no current
  // action, or it is not a UnitAction, the cast gives null and the answer is false. A running solo
  // action is not looked at.
  for (const auto* action = dynamic_cast<const UnitAction*>(CurAction); action; action = action->CurrentAction())
    if (action->IsStartAttack()) return true;
  return false;
}

void Unit::PlayAnimation(EAnimationType type, std::string_view clip) {
  AnimationType = type;
  Show(cue::Clip{this, clip});
}

void Unit::PlayIdleAnimation() {
  if (!IsRooted()) PlayAnimation(EAnimationType::Idle, "Idle");
}

void Unit::PlayRunAnimation() { PlayAnimation(EAnimationType::Run, "Run"); }
void Unit::PlaySkillAnimation() { PlayAnimation(EAnimationType::Skill, "Skill"); }

void Unit::PlayAttackAnimation(int attackIndex, float seconds) {
  AnimationType = EAnimationType::Attack;
  // Other indices have no clip, but the unit still counts as attacking, since AnimationType is
  // already set.
  if (attackIndex != 0 && attackIndex != 1) return;
  Show(
      cue::Clip{.object = this, .name = attackIndex == 0 ? "Attack1" : "Attack2", .seconds = seconds, .restart = true});
}

void Unit::Walk(StateWalk& walk) const {
  BattleObject::Walk(walk);
  if (IsDead()) return;
  walk("velocity", Velocity);
  walk("innerForce", Forces.Group);
  walk("reach", mCircle.AttackRadius);
  walk("secondsInVain", Headway.Seconds);
  walk("stepsAside", Headway.StepsAside);
  if (SkillType >= 1) walk("coolDown", SkillCoolDownTimer);
  AttributeModifier.Walk(walk);
  StateBuff.Walk(walk);
  // Follows the same choice as GameUpdate: an abnormal unit reports its states, any other its solo
  // action if it has one, else its current action.
  if (Status == EBattleObjStatus::Abnormal) {
    for (const SBUnitAbnormalState* state : mAbnormalStates) state->WalkChain(walk);
  } else if (const Action* action = LeadingAction()) {
    action->WalkChain(walk);
  }
}

}  // namespace battle
