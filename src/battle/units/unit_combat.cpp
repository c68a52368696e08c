// A Unit's side of a fight: its blows, the blows it takes, abnormal states, and casting.
#include <algorithm>

#include "battle/skills/skill_manager.h"
#include "battle/states/abnormal_state.h"
#include "battle/units/cast_skill_action.h"
#include "battle/units/unit.h"
#include "battle/units/unit_helper.h"

namespace battle {

// An attack animation without an effect of its own plays none: with two effects listed, index 2 or
// -1 falls through. std::ssize is signed, so a negative index is not turned into a huge unsigned
// one in the comparison.
void Unit::OnStartAttack(BattleObject& target, int attackIndex) {
  ChangeDirection(MapPos(), target.MapPos());
  const std::vector<int>& effects = UnitHelper::GetNormalAttackEffectId(RID);
  if (attackIndex >= 0 && attackIndex < std::ssize(effects))
    PlayEffect({.rid = effects[attackIndex], .mapPos = MapPos(), .height = Height / 2, .direction = Direction});
}

// Throws for an RID that no table holds, since the mask comes through UnitHelper::ReadRecord.
bool Unit::CanAttackUnit(const Unit& other) const {
  return SharesBit(other.UnitFlag, UnitHelper::GetChooseEnemyUnitFlag(RID));
}

void Unit::OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint, int realDamage) {
  BattleObject::OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
  PlayEffect({.rid = UnitHelper::GetAttackEffectId(RID), .mapPos = attackPosition, .height = 1});
  StateBuff.OnDoAttack(target, damagePoint, realDamage);
}

FInt Unit::GetAttackDamageBuffer(const BattleObject&) const {
  return AttributeModifier.GetPercentageAmount(EAttributeType::Damage);
}

// The shield lowers the modifiers' sum by a fixed 0.4 and does not scale it: a sum of 0.1 becomes
// -0.3.
FInt Unit::GetDamageBuffer(const IDamageSource& source) const {
  FInt buffer = AttributeModifier.GetPercentageAmount(EAttributeType::MadeDamage);
  if (DoesActiveManaShield(source)) buffer -= 0.4_fi;
  return buffer;
}

// GetDamageBuffer and OnMadeDamage share this test, so a blow that the shield does not weaken does
// not use it up either.
bool Unit::DoesActiveManaShield(const IDamageSource& source) const {
  return StateBuff.Contains(EUnitStateModiferType::ManaShield) && source.IsFromSkillSource();
}

void Unit::OnMadeDamage(IDamageSource& source, int) {
  if (DoesActiveManaShield(source)) StateBuff.RemoveModifier(EUnitStateModiferType::ManaShield);
}

void Unit::OnDead(IDamageSource&) {
  if (CurAction) CurAction->Exit();
  for (SBUnitAbnormalState* state : mAbnormalStates) state->Exit();
  StateBuff.Deinit();
}

void Unit::AddAbnormalState(SBUnitAbnormalState* state) {
  if (IsDead() || !MaskAllows(ActiveAbnormalStateType, state->Kind)) return;
  // A cast is broken off by each new state that gets past the checks above, not just by the first.
  if (UnitCastSkillAction* cast = CastAction()) cast->Interrupt();
  // Only the first state pauses the action and changes the status. UpdateAbnormalState undoes both
  // once the last state has gone, so Pending and Resume stay paired.
  if (mAbnormalStates.empty()) {
    if (Action* action = LeadingAction()) action->Pending();
    mStatus = EBattleObjStatus::Abnormal;
  }
  const auto same = std::ranges::find(mAbnormalStates, state->Kind, &SBUnitAbnormalState::Kind);
  if (same != mAbnormalStates.end() && state->Duration > (*same)->Duration) {
    (*same)->Duration = state->Duration;
    return;
  }
  state->Enter();
  mAbnormalStates.push_back(state);
}

bool Unit::ContainsAbnormalState(EUnitAbnormalStateKind kind) const {
  return std::ranges::find(mAbnormalStates, kind, &SBUnitAbnormalState::Kind) != mAbnormalStates.end();
}

void Unit::UpdateAbnormalState() {
  std::vector<SBUnitAbnormalState*> finished;
  // An index stays usable if an Update adds a state and the vector grows, where an iterator would
  // not. Finished states are collected and removed after the loop, so that no state is skipped.
  for (std::size_t i = 0; i < mAbnormalStates.size(); ++i) {
    SBUnitAbnormalState* const state = mAbnormalStates[i];
    state->Update();
    if (IsDead()) return;  // OnDead has exited them all
    if (state->IsFinished()) finished.push_back(state);
  }
  for (SBUnitAbnormalState* state : finished) {
    state->Exit();
    std::erase(mAbnormalStates, state);
  }
  // Leaves the action paused while another state still runs, or if something else has changed the
  // status meanwhile.
  if (!mAbnormalStates.empty() || Status != EBattleObjStatus::Abnormal) return;
  mStatus = EBattleObjStatus::Normal;
  if (Action* action = LeadingAction()) action->Resume();
}

bool Unit::CanCastSkill() const {
  return SkillType >= 1 && SkillCoolDownTimer.IsZero() && Status == EBattleObjStatus::Normal && !mSoloAction;
}

// Does not ask CanCastSkill; the caller has to.
void Unit::StartCastSkill() {
  StartSoloAction(Make<UnitCastSkillAction>(*this));
  OnStartCastSkill();
  StartCastSkillEvent.Raise();
}

void Unit::OnStartCastSkill() {
  // The cooldown runs from the start of the cast, not from FireSkill.
  SkillCoolDownTimer = SkillCoolDownTime;
  StateBuff.OnStartCastSkill();
}

// Null both when there is no solo action and when it is of another kind.
UnitCastSkillAction* Unit::CastAction() const { return dynamic_cast<UnitCastSkillAction*>(mSoloAction); }

BaseSkill* Unit::FireSkill() {
  BaseSkill* const skill = SkillManager::CreateSkill(SkillType, *this);
  CastSkillEvent.Raise();
  return skill;
}

}  // namespace battle
