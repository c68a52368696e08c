// Whom to attack, heal or aim at, and the small rules that several parts of a battle share.
//
// Searches go through the lists in their order, and the first of equals wins. They return null when they find nothing.
// A group's distance is that of its Center. Groups without members and the finder itself are skipped.
#pragma once
#include <span>
#include <string>
#include <vector>

#include "battle/core/kinds.h"

namespace battle {

class BattleGroup;
class BattleObject;
class Unit;
class UnitGroup;
struct BattleTroopData;

struct BattleHelper {
  // These search the members of the group that the attacker's group attacks, or else of all groups that attack it.
  // FindBestBattleTarget returns the best of the 40 nearest and draws a random number for each: heroes seek heroes, and
  // everybody prefers those who attack him and those whom nobody attacks yet.
  static BattleObject* FindBestBattleTarget(Unit& attacker);
  static int CalculateFindBestBattleTargetWeight(const BattleObject& attacker, const BattleObject& target);  // draws
  static std::vector<BattleObject*> FindNearestBattleObjectInAttackTarget(Unit& attacker);
  static BattleObject* FindNearestBattleTarget(Unit& attacker);
  static BattleObject* FindBestBattleTargetForVolley(Unit& attacker);  // any member of the attacked group; one draw

  // Return the `num` nearest living objects, nearest first, or all of them for a `num` below 1.
  static std::vector<BattleObject*> FindNearestN(FVector2 pos, std::span<BattleObject* const> findSet, int num);
  static std::vector<Unit*> FindNearestN(FVector2 pos, std::span<Unit* const> findSet, int num);
  static BattleObject* FindNearestN(FVector2 pos, std::span<BattleObject* const> findSet);

  // These return enemy groups.
  static BattleGroup* FindNearestGroup(UnitGroup& finder);
  static BattleGroup* FindNearestEnemyInDetectionRange(UnitGroup& finder);
  // Returns the nearest enemy group within 500 map units. One that attacks the finder counts as 8 units nearer.
  static BattleGroup* FindBestGroupTarget(BattleGroup& finder);
  // The next three return null if the best target is a tower.
  static UnitGroup* FindBestUnitGroupTarget(UnitGroup& finder);
  static UnitGroup* FindNearestUnitGroup(BattleGroup& finder, ETeamSide side);
  static UnitGroup* FindNearestCureGroup(UnitGroup& finder, ETeamSide side);  // groups under attack first
  // Returns the nearest group, troops before towers and the preferred army types before the others.
  static BattleGroup* FindNearestMovingGroup(BattleGroup& finder, ETeamSide side, EArmyType preferArmyType);

  // Returns the nearest hero; if there is none, the nearest unit; if there is none either, the nearest tower.
  static BattleObject* FirstFindNearestHero(FVector2 center, ETeamSide side);
  // Returns the first wounded hero in range, or else the first wounded unit.
  static Unit* FindBestCureTarget(FVector2 position, ETeamSide side, FInt radius);
  // Returns the front edge of a group: the members with at most one comrade close ahead.
  static std::vector<Unit*> GetBoardUnitsByGroupDirection(UnitGroup& group, FVector2 direction);

  // Ranged beats melee, melee beats riders, riders beat ranged.
  static constexpr bool IsPerferredArmyType(EArmyType attacker, EArmyType defender) {
    using enum EArmyType;
    return (attacker == Ranged && defender == Melee) || (attacker == Melee && defender == Rider) ||
           (attacker == Rider && defender == Ranged);
  }
  static bool IsPerferredArmyType(const BattleGroup& attacker, const BattleGroup& defender);
  // Converts the number that the sheets use.
  static constexpr EArmyType ArmyTypeId2ArmyType(int id) {
    using enum EArmyType;
    return id == 1 ? Melee : id == 2 ? Rider : id == 3 ? Ranged : None;
  }

  // The cooldown and the cost of the unit's skill, with the battle rules of its side applied.
  static FInt CalculateSkillCoolDownTime(const Unit& unit);  // seconds
  static int CalculateSkillManaPoint(const Unit& unit);

  // Whether a rule limits whom the player may deploy.
  static bool HasLimitedTroopJammingRule();
  // `tips` gets the text of the last rule that refuses the troop.
  static bool CanAssignTroopOnBattleByJammingRule(const BattleTroopData& data, ETeamSide side, std::string& tips);
};

}  // namespace battle
