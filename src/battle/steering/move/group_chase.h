// A group closes in on an enemy group as one body.
#pragma once
#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class BattleGroup;

// Who takes part in a chase. The hero of a troop of archers fights on his own.
enum class Chasers { Everybody, TroopsOnly };

// Runs at the enemy, dead or alive, and reports GEOnChasingTargetInSight and GEOnChasingTargetOutSight. The group keeps
// its first heading while the enemy walks on. It turns only when it has missed and left the map.
class SBUnitGroupChaseEnemy : public UnitGroupAction {
 public:
  SBUnitGroupChaseEnemy(UnitGroup& group, BattleGroup& targetGroup, UnitGroupAction* parent = nullptr,
                        Chasers chasers = Chasers::Everybody)
      : UnitGroupAction(group, parent), mTargetGroup(targetGroup), mChasers(chasers) {}

  void Enter() override;
  BattleGroup& TargetGroup() const { return mTargetGroup; }

 private:
  void ActionUpdate() override;

  BattleGroup& mTargetGroup;
  Chasers mChasers;
  FVector2 mLastPos{-1000, -1000};  // the enemy's place that the child was last told
  bool mIsTargetInSight = false;
};

// Chases without the hero: he keeps his action, and what only he can reach does not count as in sight.
class SBUnitGroupUnitsChaseEnemy final : public SBUnitGroupChaseEnemy {
 public:
  SBUnitGroupUnitsChaseEnemy(UnitGroup& group, BattleGroup& targetGroup, UnitGroupAction* parent = nullptr)
      : SBUnitGroupChaseEnemy(group, targetGroup, parent, Chasers::TroopsOnly) {}
};

// Runs towards a point and stops within five steps of it. GEChasePointChanged moves the point, but neither turns the
// group nor starts it again; a click in the developers' scenes does start it.
class SBUnitGroupChase final : public UnitGroupAction {
 public:
  SBUnitGroupChase(UnitGroup& group, FVector2 chasePoint, UnitGroupAction* parent = nullptr,
                   Chasers chasers = Chasers::Everybody)
      : UnitGroupAction(group, parent), mChasePoint(chasePoint), mChasers(chasers) {}

  void Enter() override;
  void Exit() override;
  std::string DebugInfo() const override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  bool IsNearChasePoint() const;
  void UpdateStopDistance();
  void OnMoveSpeedChanged();
  void OnBeginChasing();
  void OnStopChasing();

  FVector2 mChasePoint;
  Chasers mChasers;
  FInt mSqrMinDistance;
  bool mIsChased = false;
  bool mIsRunning = false;  // true while the group runs, even if it is slowed down to a speed of 0
};

// A member runs at its group's velocity from its second step on; a hero takes the heading and keeps his own speed.
class SBUnitActionChase : public UnitAction {
 public:
  using UnitAction::UnitAction;

 private:
  enum class Mode { StartChasing, Chasing, StopChasing, Stop };

  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void OnResume() override;

  Mode mMode = Mode::StartChasing;
};

// The movement of a charge: the group steers at the enemy's centre in close formation. Once it is there, or is told
// GEStopChasingGroup, it runs straight on.
class SBUnitGroupFormationChasing final : public UnitGroupAction {
 public:
  // Already sets the members' actions and the group's velocity.
  SBUnitGroupFormationChasing(UnitGroup& group, BattleGroup& target, UnitGroupAction* parent = nullptr);

  bool CheckIsMoveAtGoalPosition() const;
  std::string DebugInfo() const override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;

  BattleGroup& mTarget;
  bool mIsChased = false;
};

}  // namespace battle
