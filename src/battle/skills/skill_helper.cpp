/*
 * Finds the targets of a skill and applies its damage or healing to them. The group searches take
 * the list for the skill's target side and keep the nearest living one. The unit actions run
 * FindUnitTargets with a visitor that calls Hit or Cure. Nothing is stored here between calls, so
 * a result holds only for the state of the battle at that moment.
 */
#include "battle/skills/skill_helper.h"

namespace battle {
namespace {

template <class Group>
Group* NearestLivingGroup(const std::vector<Group*>& groups, FVector2 center) {
  Group* nearest = nullptr;
  FInt least = FInt::Max;
  for (Group* const group : groups) {
    const FInt sqrDistance = (group->Center - center).SqrMagnitude();
    // The strict comparison keeps the earlier of two equals: with squared distances 9, 4 and 4 the
    // second group is returned.
    if (group->IsDead() || sqrDistance >= least) continue;
    least = sqrDistance;
    nearest = group;
  }
  return nearest;
}

Unit* PickUnitToHeal(const BaseSkill& skill, const core::Circle& area) {
  Unit* picked = nullptr;
  SkillHelper::FindUnitTargets(skill, area.Center, area.Radius, [&](Unit& unit) {
    // Each match overwrites the one before: if units with 500 and then 800 hit points are visited,
    // the one with 800 is picked.
    if (unit.CurHitPoint < 999'999) picked = &unit;
  });
  return picked;
}

}  // namespace

std::vector<Unit*> SkillHelper::RetriveUnitTargets(const BaseSkill& skill, FVector2 center, FInt radius) {
  std::vector<Unit*> units;
  FindUnitTargets(skill, center, radius, [&](Unit& unit) { units.push_back(&unit); });
  return units;
}

UnitGroup* SkillHelper::FindNearestUnitGroup(const BaseSkill& skill, FVector2 center) {
  return NearestLivingGroup(BattleGroupManager::FindUnitGroup(skill.TargetSide), center);
}

BattleGroup* SkillHelper::FindNearestBattleGroup(const BaseSkill& skill, FVector2 center) {
  return NearestLivingGroup(BattleGroupManager::Find(skill.TargetSide), center);
}

BattleGroup* SkillHelper::FirstFindNearestUnitGroup(const BaseSkill& skill, FVector2 center) {
  if (UnitGroup* const troop = FindNearestUnitGroup(skill, center)) return troop;
  return FindNearestBattleGroup(skill, center);
}

void SkillAction::Damage(BaseSkill& skill, int damagePoint, const core::Circle& damageArea) {
  SkillHelper::FindUnitTargets(skill, damageArea.Center, damageArea.Radius, [&](Unit& unit) {
    // A unit must pass two tests: its centre lies within the radius, and then its own
    // IsInColliderRange accepts the circle.
    if (unit.IsInColliderRange(damageArea)) skill.Hit(unit, damagePoint);
  });
}

void SkillAction::Damage(BaseSkill& skill, int damagePoint, const core::Sector& damageArea) {
  SkillHelper::FindUnitTargets(skill, damageArea, [&](Unit& unit) { skill.Hit(unit, damagePoint); });
}

void SkillAction::HealGroup(BaseSkill& skill, int recoverPoint, const UnitGroup* target) {
  if (!target) return;
  for (Unit* const unit : target->UnitList()) unit->Cure(skill, recoverPoint);
}

Unit* SkillAction::HealMostLessHealthTarget(BaseSkill& skill, int recoverPoint, const core::Circle& searchArea) {
  Unit* const picked = PickUnitToHeal(skill, searchArea);
  if (picked) picked->Cure(skill, recoverPoint);
  return picked;
}

Unit* SkillAction::HealMostLessHealthTargetWithMultiTargets(BaseSkill& skill, int recoverPoint,
                                                            const core::Circle& searchArea, FInt recoverRadius) {
  Unit* const picked = PickUnitToHeal(skill, searchArea);
  if (!picked) return nullptr;
  // A wide search leaves out what stands on its very centre, so the picked unit is healed by name.
  picked->Cure(skill, recoverPoint);
  SkillHelper::FindUnitTargets(skill, picked->MapPos(), recoverRadius, [&](Unit& unit) {
    // The search may find the picked unit again, which has had its healing already.
    if (&unit != picked) unit.Cure(skill, recoverPoint);
  });
  return picked;
}

}  // namespace battle
