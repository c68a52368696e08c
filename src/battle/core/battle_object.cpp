/*
 * Carries out attacks, damage, healing and death for units and towers alike. An attack without a
 * projectile draws its points and hands them to the target's MadeDamage(), which asks the source
 * for the final damage, takes it off and starts the death when no hit points are left. Each stage
 * calls a virtual hook and then raises a signal, so handlers can re-enter these methods. Targets
 * and attackers point at each other, and ChooseAttackTarget() and ReleaseAttackTarget() keep both
 * ends in step.
 */
#include "battle/core/battle_object.h"

#include <algorithm>

#include "battle/actions/action.h"
#include "battle/core/battle_data.h"
#include "battle/groups/battle_group.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/rules/jamming_rule.h"
#include "battle/state_walk.h"
#include "core/random.h"

namespace battle {
namespace {

// The share of an attack that gets through the target's armour or magic defence.
FInt ShareThroughDefence(const BattleObject& attacker, const BattleObject& target) {
  // Penetration can cancel defence but not turn it into a bonus, and the rest loses its fraction:
  // 30 against 12.5 leaves 17, 30 against 40 leaves 0.
  const auto left = [](FInt defence, FInt penetration) { return std::max(defence - penetration, FInt()).ToInt(); };
  switch (attacker.DamageType) {
    case EDamageType::Magical:
      return BattleData::GetMagicalReducePercentage(left(target.MagicDef(), attacker.MagicPenetration));
    case EDamageType::Physical:
      return BattleData::GetPhysicalReducePercentage(left(target.Armor(), attacker.ArmorPenetration));
    default:
      throw std::runtime_error("Can not handle None");
  }
}

}  // namespace

const BattleGroup* BattleObjectDamageSource::GetGroup() const { return SourceObject->Group; }

void BattleObject::SetSide(ETeamSide side) {
  if (side != ETeamSide::Team1 && side != ETeamSide::Team2) throw std::runtime_error("unknow side");
  Side = side;
  EnemySide = EnemyOf(side);
}

void BattleObject::StartWithLoss(int lostHitPoints) {
  // MaxHitPoint must be set before this. A negative loss counts as none, and 130 lost of 100
  // leaves 1, so that nothing enters a battle dead.
  mCurHitPoint = std::max(MaxHitPoint - std::max(lostHitPoints, 0), 1);
}

void BattleObject::DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition) {
  if (ProjectileRId != 0) {
    const FVector2 offset = attackPosition - mMapPos;
    // With an attack position at its own place the object keeps its direction, as the offset gives
    // none.
    if (offset.SqrMagnitude() > FInt::_0_0_0_1) ChangeDirection(offset);
    OnFireProjectile(attackIndex, target, attackPosition);
    // A shot that cannot be made still counts as made, or it would fail again in every step.
    engine::Guard("shot", [&] { ProjectileEmitter::Emit(ProjectileRId, *this, &target, attackPosition, nullptr); });
    return;
  }
  const int damagePoint = DrawDamagePoint();
  const int realDamage = target.MadeDamage(*this, damagePoint, false, true);
  // This runs even if the target was immune or has just died; `realDamage` is then what
  // MadeDamage() returned.
  OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
}

// Single precision is part of the rule: 100 points give 97 and 103.
int BattleObject::DrawDamagePoint() const {
  const auto damage = static_cast<float>(std::max(Damage(), 0));
  return core::SyncRandom::Sync.Range(static_cast<int>(damage * 0.97f), static_cast<int>(damage * 1.03f));
}

void BattleObject::OnDoAttack(int, BattleObject&, FVector2, int damagePoint, int realDamage) {
  OnAttackEvent.Raise(*this, damagePoint, realDamage);
}

int BattleObject::CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) {
  const FInt defence = ShareThroughDefence(*this, target);
  const FInt level = BattleData::GetLevelDifferentialPercentage(*this, target);
  const FInt army = Group ? Group->GroupDamageAttackFactor(target.Group) : 1;
  // Fractions are dropped after each stage, so the order of the stages matters. 100 points with
  // factors 0.75 for defence and 1.5 for army give 112; a critical factor of 1.5 makes 168, and a
  // buffer of 0.25 makes 210.
  int damage = (attackPoint * AttackJammingFactor * defence * level * army).ToInt();
  isCritical = IsCriticalAttack();
  if (isCritical) damage = (damage * GetCriticalAttackBuff()).ToInt();
  return std::max((damage * (1 + GetAttackDamageBuffer(target))).ToInt(), 0);
}

bool BattleObject::IsImmuneTo(const IDamageSource& source, bool applyImmune) const {
  if (applyImmune) {
    const EDamageType type = source.GetDamageType();
    if (type == EDamageType::Physical && IsImmunePhysicalDamage()) return true;
    if (type == EDamageType::Magical && IsImmuneMagicalDamage()) return true;
  }
  // This immunity holds whatever `applyImmune` says; the flag governs only the two tied to a
  // damage type.
  return IsAttackImmune();
}

int BattleObject::MadeDamage(IDamageSource& source, int damagePoint, bool useDamagePoint, bool applyImmune) {
  if (IsDead()) return 0;
  // Raised before the immunity test, so handlers also learn of hits that do no damage.
  OnHitEvent.Raise(source, damagePoint);
  if (IsImmuneTo(source, applyImmune)) return 0;

  int damage = damagePoint;
  bool isCritical = false;
  if (!useDamagePoint) {
    damage = source.CalculateDamagePoint(*this, damagePoint, isCritical);
    damage = (damage * (1 + GetDamageBuffer(source))).ToInt();
    if (Group) damage = (damage * Group->GroupDamageMadeFactor(source.GetGroup())).ToInt();
    damage = std::max(damage, 0);  // reductions of more than all must not heal
  }
  // Sharing comes after all factors and also applies to damage that was given as final.
  if (source.IsShared()) damage = ShareDamage(damage);
  if (Side == battle::Side::Ai) {
    const int text = isCritical ? CriticalDamageText : source.DamageTextRid();
    if (text != 0) Show(cue::DamageText{text, damage, this});
  }

  mCurHitPoint = std::max(mCurHitPoint - damage, 0);
  OnMadeDamage(source, damagePoint);
  OnMadeDamageEvent.Raise(*this, source, damage, mCurHitPoint, MaxHitPoint);
  // A handler above may have dealt the fatal blow in a nested call, which has then run the whole
  // death. The status tells this outer call not to run it again.
  if (!IsDead() || mStatus == EBattleObjStatus::Die) return damage;

  mStatus = EBattleObjStatus::Die;
  OnDead(source);
  OnDeadEvent.Raise(*this, source);
  OnDeadEnd(source);
  return damage;
}

void BattleObject::OnDeadEnd(IDamageSource&) {
  if (Group) Group->OnMemberDie(*this);
}

void BattleObject::Cure(ICureSource& source, int curePoint) {
  if (IsDead()) return;
  if (source.IsFromSkillSource()) {
    // The rule is that of the healed object's side, not the healer's. At 50 percent a cure of 30
    // becomes 15, and 90 of 100 hit points then stop at 100.
    if (const auto* rule = JammingRuleManager::Find<CuringSkillJammingRule>(Side))
      curePoint = (curePoint * (FInt(rule->FactorPercentage) / 100)).ToInt();
  }
  // Only damage kills: an object without hit points that has not died would hold up the battle for ever.
  mCurHitPoint =
      static_cast<int>(std::clamp<std::int64_t>(std::int64_t{mCurHitPoint} + curePoint, 1, std::max(MaxHitPoint, 1)));
  OnCure(source);
  OnCureEvent.Raise(source, mCurHitPoint, MaxHitPoint);
}

void BattleObject::ChooseAttackTarget(BattleObject& target) {
  // Releasing first keeps this object from being listed with two targets. Choosing the same target
  // again moves it to the end of that target's list.
  ReleaseAttackTarget();
  AttackTarget = &target;
  target.AddAttacker(*this);
}

void BattleObject::ReleaseAttackTarget() {
  if (AttackTarget) AttackTarget->RemoveAttacker(*this);
  AttackTarget = nullptr;
}

void BattleObject::RemoveAttacker(BattleObject& attacker) {
  const auto found = std::ranges::find(Attackers, &attacker);
  if (found != Attackers.end()) Attackers.erase(found);
}

void BattleObject::ChangeAction(Action* newAction) {
  if (CurAction) CurAction->Exit();
  // Set between Exit() and Enter(), so an event sent while the new action enters already reaches
  // that action. `newAction` must not be null.
  CurAction = newAction;
  newAction->Enter();
}

void BattleObject::SendActionEvent(const ActionEvent& event) {
  if (CurAction) CurAction->SendActionEvent(event);
}

void BattleObject::ClearEvent() {
  OnHitEvent.Clear();
  OnMadeDamageEvent.Clear();
  OnAttackEvent.Clear();
  OnCureEvent.Clear();
  OnDeadEvent.Clear();
}

void BattleObject::Walk(StateWalk& walk) const {
  walk.Begin(Name, Id);
  walk("position", mMapPos);
  walk("hitPoint", mCurHitPoint);
  walk("status", mStatus);
}

}  // namespace battle
