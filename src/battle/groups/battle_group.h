#pragma once
#include <optional>
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "core/shapes.h"

namespace battle {

class BattleObject;
class UnitGroup;
struct BattleTroopParam;

// What fights as one body: a troop (UnitGroup) or a tower (TowerGroup). BattleGroupManager makes and steps the groups.
// A group whose last member has died is removed in the late step, but pointers to it stay good for the whole battle.
class BattleGroup {
 public:
  // Throws std::runtime_error unless the side is one of the two teams.
  BattleGroup(int id, ETeamSide side);
  BattleGroup(const BattleGroup&) = delete;
  BattleGroup& operator=(const BattleGroup&) = delete;
  virtual ~BattleGroup() = default;

  // Init is called before the members are added, and must set mData. LaterInit is called once they are all in. The
  // record must outlive the group: BattleGroupManager passes a copy in the battle's memory.
  virtual void Init(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troopParam) = 0;
  virtual void LaterInit() {}
  virtual void GameUpdate() = 0;
  virtual void LaterGameUpdate() {}
  virtual void Deinit() {}
  virtual void Walk(StateWalk& walk) const;

  const BattleTroopParam& Data() const { return *mData; }
  // Null for a tower's group.
  virtual UnitGroup* AsUnitGroup() { return nullptr; }
  const UnitGroup* AsUnitGroup() const { return const_cast<BattleGroup*>(this)->AsUnitGroup(); }
  bool IsTowerGroup() const { return !AsUnitGroup(); }

  // The group's reference point and its heading. Changing them moves no member.
  FVector2 MapPos() const { return mMapPos; }
  virtual void SetMapPos(FVector2 position) { mMapPos = position; }
  FVector2 Direction() const { return mDirection; }
  virtual void SetDirection(FVector2 direction) { mDirection = direction; }
  virtual FVector2 GroupCenter() const = 0;  // where the group's centre should be; Center is where it really is

  virtual bool CheckIsInSight(const BattleGroup& group, bool includeHero) const = 0;
  core::Box2D TouchBox() const {  // where a drawn path meets the group
    return {BoxColliderRange.Center, BoxColliderRange.Width + 1, BoxColliderRange.Height + 1};
  }
  bool CheckIsOverLap(const BattleGroup& group) const { return group.BoxColliderRange.IsIntersect(BoxColliderRange); }

  // The living members, as they were added. They leave the list as they die: to deal damage, walk a copy.
  const std::vector<BattleObject*>& MemberList() const { return mMembers; }
  int MemberNum() const { return static_cast<int>(mMembers.size()); }
  bool IsDead() const { return mMembers.empty(); }
  virtual void AddMember(BattleObject& member);
  virtual void RemoveMember(BattleObject& member);  // the member keeps its Group
  void OnMemberDie(BattleObject& member);           // the last one also exits the group's action
  void UpdateAABBBoundingBox();

  Action* CurAction() const { return mAction; }
  void ChangeAction(Action* newAction);
  // A group without an action drops the event.
  void SendActionEvent(const ActionEvent& event) {
    if (mAction) mAction->SendActionEvent(event);
  }

  void ChangeAttackTarget(BattleGroup& target);
  void ReleaseAttackTarget();

  // The factors on the damage that this group's members deal to, and take from, the members of another group. A factor
  // is computed when it is first used. For null it is 1.
  FInt GroupDamageAttackFactor(const BattleGroup* target);
  FInt GroupDamageMadeFactor(const BattleGroup* source);
  // Compute the factors anew against every registered enemy group, or against one.
  void InitDamageAttackFactor();
  void InitDamageMadeFactor();
  void InitDamageAttackFactor(const BattleGroup& enemy);
  void InitDamageMadeFactor(const BattleGroup& enemy);

  // Marks the group on the screen as the end of a drawn path.
  void ShowSelectedCircle() const;

  const int Id;
  const ETeamSide Side;
  const ETeamSide EnemySide;
  EArmyType ArmyType = EArmyType::None;
  bool IsLongRange = false;
  bool IsBossGroup = false;
  int MaxHitPoint = 0;  // of all members at the start

  FVector2 InitPos;
  FVector2 StartDirection;
  // The members' mean position and their box. Both are refreshed only every few steps.
  FVector2 Center;
  core::Rectangle AABBBoundingBox;
  core::Circle SightRange;
  core::Circle ColliderRange;  // of a tower's group only
  core::Box2D BoxColliderRange;
  core::Box2D SelectedColliderRange;  // where a touch picks the group

  BattleGroup* AttackTarget = nullptr;
  BattleGroup* PerferredTarget = nullptr;
  std::vector<BattleGroup*> Attackers;  // in the order in which they chose this group
  bool HasMadeDamageToAttackTarget = false;

 protected:
  const BattleTroopParam* mData = nullptr;
  Action* mAction = nullptr;
  FVector2 mMapPos;
  FVector2 mDirection;

 private:
  struct DamageFactors {
    const BattleGroup* enemy;
    std::optional<FInt> attack;
    std::optional<FInt> made;
  };
  DamageFactors& FactorsAgainst(const BattleGroup& enemy);

  std::vector<BattleObject*> mMembers;
  std::vector<DamageFactors> mDamageFactors;
};

}  // namespace battle
