// Whom to attack, heal or aim at, and the small rules that several parts of a battle share.
//
// Candidates are visited in the order of their lists, and the first of equals wins. All searches give null when they
// find nothing. A group is where its Center is, and groups without members and the finder itself are skipped.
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
  // A unit chooses among the members of the group that its own group attacks, or else of those that attack it.
  // The best of the 40 nearest, with a draw for each: heroes seek heroes, and everybody prefers who attacks him and
  // whom nobody attacks yet.
  static BattleObject* FindBestBattleTarget(Unit& attacker);
  static int CalculateFindBestBattleTargetWeight(const BattleObject& attacker, const BattleObject& target);  // draws
  static std::vector<BattleObject*> FindNearestBattleObjectInAttackTarget(Unit& attacker);
  static BattleObject* FindNearestBattleTarget(Unit& attacker);
  static BattleObject* FindBestBattleTargetForVolley(Unit& attacker);  // any member of the attacked group; one draw

  // The living ones, nearest first: `num` of them, or all for a `num` below 1.
  static std::vector<BattleObject*> FindNearestN(FVector2 pos, std::span<BattleObject* const> findSet, int num);
  static std::vector<Unit*> FindNearestN(FVector2 pos, std::span<Unit* const> findSet, int num);
  static BattleObject* FindNearestN(FVector2 pos, std::span<BattleObject* const> findSet);

  // Enemy groups.
  static BattleGroup* FindNearestGroup(UnitGroup& finder);
  static BattleGroup* FindNearestEnemyInDetectionRange(UnitGroup& finder);
  // The nearest within 500 map units; one that attacks the finder counts as 8 nearer.
  static BattleGroup* FindBestGroupTarget(BattleGroup& finder);
  // These three give null when a tower's group wins.
  static UnitGroup* FindBestUnitGroupTarget(UnitGroup& finder);
  static UnitGroup* FindNearestUnitGroup(BattleGroup& finder, ETeamSide side);
  static UnitGroup* FindNearestCureGroup(UnitGroup& finder, ETeamSide side);  // groups under attack first
  // Troops before towers, and among either the preferred army types first.
  static BattleGroup* FindNearestMovingGroup(BattleGroup& finder, ETeamSide side, EArmyType preferArmyType);

  // The nearest hero, or else unit, or else tower.
  static BattleObject* FirstFindNearestHero(FVector2 center, ETeamSide side);
  // The first wounded hero in range, or else unit.
  static Unit* FindBestCureTarget(FVector2 position, ETeamSide side, FInt radius);
  // The front edge of a group: the members with at most one comrade close ahead.
  static std::vector<Unit*> GetBoardUnitsByGroupDirection(UnitGroup& group, FVector2 direction);

  // Ranged beats melee, melee beats riders, riders beat ranged.
  static constexpr bool IsPerferredArmyType(EArmyType attacker, EArmyType defender) {
    using enum EArmyType;
    return (attacker == Ranged && defender == Melee) || (attacker == Melee && defender == Rider) ||
           (attacker == Rider && defender == Ranged);
  }
  static bool IsPerferredArmyType(const BattleGroup& attacker, const BattleGroup& defender);
  // From the number that the sheets use.
  static constexpr EArmyType ArmyTypeId2ArmyType(int id) {
    using enum EArmyType;
    return id == 1 ? Melee : id == 2 ? Rider : id == 3 ? Ranged : None;
  }

  // Of the unit's skill, under the battle rules of its side.
  static FInt CalculateSkillCoolDownTime(const Unit& unit);  // seconds
  static int CalculateSkillManaPoint(const Unit& unit);

  // Whether a rule limits whom the player may deploy.
  static bool HasLimitedTroopJammingRule();
  // `tips` gets the text of the last rule that refuses the troop.
  static bool CanAssignTroopOnBattleByJammingRule(const BattleTroopData& data, ETeamSide side, std::string& tips);
};

}  // namespace battle
