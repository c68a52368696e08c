// A group goes straight to a point, and to each click, at full speed.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

// The base of the two actions below. The group stops within 0.1 map units of the point.
class GroupLineAction : public UnitGroupAction {
 public:
  bool IsArrivalTarget() const;
  std::string DebugInfo() const override;

 protected:
  GroupLineAction(UnitGroup& group, FVector2 targetPos, UnitGroupAction* parent)
      : UnitGroupAction(group, parent), mTargetPos(targetPos) {}

  virtual void OnTurn() {}
  virtual void OnArrival() {}
  void SetOut();
  void MoveOn();  // moves by one step, or stops at the point

  bool mIsArrival = false;

 private:
  void HandleActionEvent(ActionEvent& event) final;

  FVector2 mTargetPos;
};

// Moves only the group's reference point, and keeps the members apart on the way. Until the first click the group keeps
// the velocity that it has.
class SBUnitGroupSeek final : public GroupLineAction {
 public:
  explicit SBUnitGroupSeek(UnitGroup& group, UnitGroupAction* parent = nullptr) : GroupLineAction(group, {}, parent) {}

 private:
  void ActionUpdate() override;
};

// Marches in formation, and every eleventh step reports GEAttackTargetDetected if the nearest enemy is abreast. On its
// opening march, which is one without a parent or its parent's first child, a melee troop breaks into a sprint after
// 7.2 s.
class UnitGroupMarchAction final : public GroupLineAction {
 public:
  UnitGroupMarchAction(UnitGroup& group, FVector2 targetPos, UnitGroupAction* parent = nullptr)
      : GroupLineAction(group, targetPos, parent) {}

  void Enter() override;
  void Exit() override;
  bool CheckIsAllUnitAtFollowGroupState() const;  // no member is catching up with its slot or has stopped

 private:
  void ActionUpdate() override;
  void OnTurn() override;
  void OnArrival() override;
  bool IsOpeningMarch() const { return !ParentAction() || !ParentAction()->PreAction(); }
  void UpdateDetecteEnemy();
  void TakeMembersAlong();

  int mDetecteEnmeyTick = 0;
  int mSprintTick = -1;  // steps until the sprint
  bool mIsSprint = false;
  bool mMembersFollow = false;
  FInt mOldSpeed;
};

}  // namespace battle
