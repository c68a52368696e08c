// How a skill finds its targets, and what many skills do to them. Every search keeps to the skill's target side, skips
// the dead, and hands each find to a visitor as BattleObjectManager does.
#pragma once
#include <vector>

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/skills/base_skill.h"
#include "core/shapes.h"

namespace battle {

struct SkillHelper {
  // Both visit Unit&, for the units whose centre lies in the area.
  static void FindUnitTargets(const BaseSkill& skill, FVector2 center, FInt radius, auto&& visit) {
    BattleObjectManager::FindAllUnit(center, 0, radius, skill.TargetSide, skill.TargetInfo.TargetUnitFlag, visit);
  }
  static void FindUnitTargets(const BaseSkill& skill, const core::Sector& sector, auto&& visit) {
    FindUnitTargets(skill, sector.Center, sector.Radius,
                    [&](Unit& unit) { return sector.IsInSector(unit.MapPos()) ? Visit(visit, unit) : Search::GoOn; });
  }
  static std::vector<Unit*> RetriveUnitTargets(const BaseSkill& skill, FVector2 center, FInt radius);

  // Visits BattleObject&: the units and then the towers whose body touches the sector.
  static void FindObjectsTargets(const BaseSkill& skill, const core::Sector& sector, auto&& visit) {
    const auto visitIfInside = [&](BattleObject& object) {
      const core::Circle body{object.MapPos(), object.ColliderRadius()};
      return sector.IsInSector(body) ? Visit(visit, object) : Search::GoOn;
    };
    BattleObjectManager::FindAllBattleObjectUsingCollider(sector.Center, 0, sector.Radius, skill.TargetSide,
                                                          visitIfInside);
  }

  // Visits UnitGroup&: those whose Center lies in the circle or on its edge.
  static void FindUnitGroupTargets(const BaseSkill& skill, FVector2 center, FInt radius, auto&& visit) {
    for (UnitGroup* const group : std::vector(BattleGroupManager::FindUnitGroup(skill.TargetSide))) {
      if (group->IsDead() || (group->Center - center).SqrMagnitude() > radius * radius) continue;
      if (Visit(visit, *group) == Search::Stop) return;
    }
  }

  // Return the group whose Center is nearest, the earliest made among equals, or null.
  static UnitGroup* FindNearestUnitGroup(const BaseSkill& skill, FVector2 center);
  static BattleGroup* FindNearestBattleGroup(const BaseSkill& skill, FVector2 center);
  // Returns the nearest troop. Returns a tower's group only when no troop is left, however near the tower is.
  static BattleGroup* FirstFindNearestUnitGroup(const BaseSkill& skill, FVector2 center);
};

struct SkillAction {
  static void Damage(BaseSkill& skill, int damagePoint, const core::Circle& damageArea);
  static void Damage(BaseSkill& skill, int damagePoint, const core::Sector& damageArea);
  static void HealGroup(BaseSkill& skill, int recoverPoint, const UnitGroup* target);  // null heals nobody

  // Despite their names these two heal the last unit found, whatever its health, and return it or null. The second one
  // also heals the units around it.
  static Unit* HealMostLessHealthTarget(BaseSkill& skill, int recoverPoint, const core::Circle& searchArea);
  static Unit* HealMostLessHealthTargetWithMultiTargets(BaseSkill& skill, int recoverPoint,
                                                        const core::Circle& searchArea, FInt recoverRadius);
};

}  // namespace battle
