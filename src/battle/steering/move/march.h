// A group on the march: its point of reference walks along way points, and its members keep their slots.
#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"
#include "battle/steering/move/rear_dust.h"

namespace battle {

class BattleGroup;

// Marches and keeps watch. It reports GEAttackTargetDetected for an enemy that it should take on, and GEActionComplete
// when the path ends without one.
class SBUnitGroupMarchPath final : public UnitGroupAction {
 public:
  // Sets the group's preferred target, which may be null. With one, the march passes all other enemies except those
  // that it runs into. Without one, `changeActionBehindAllEnemy` makes it attack the best enemy in sight, and, once it
  // has passed them all, also one that is level with it.
  SBUnitGroupMarchPath(UnitGroup& group, std::vector<FVector2> wayPoints, bool changeActionBehindAllEnemy,
                       BattleGroup* perferredTarget, UnitGroupAction* parent = nullptr);

  void Enter() override;  // throws without way points
  void Exit() override;
  bool CheckRunBehindAllEnemies() const;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override;
  void UpdateDetecteEnemy();

  std::vector<FVector2> mWayPoints;
  bool mChangeActionBehindAllEnemy;
  int mDetectionActionTick = 0;
  RearDust mDust;
};

// Moves the group along a path, and speeds up from half its speed. Each way point has the time that it takes at full
// speed and is given up after that, so a group stops a little short of the last one. From then on it reports
// GEActionComplete in every step.
class SBUnitGroupMovePath final : public UnitGroupAction {
 public:
  // The constructor already sets the group's velocity and its members' actions.
  SBUnitGroupMovePath(UnitGroup& group, std::vector<FVector2> path, UnitGroupAction* parent = nullptr);

  void Enter() override;
  void Exit() override;
  bool CheckIsMoveAtGoalPosition() const;
  std::string DebugInfo() const override;
  // Changes the group's velocity by 0.1 to 1 towards the goal, so that it turns in a curve.
  static void Steer(UnitGroup& group, FVector2 goal, FInt maxSpeed);

 private:
  enum class Kind { SpeedUp, MaxSpeed };

  void ActionUpdate() override;
  void Walk(StateWalk& walk) const override;
  void DrawGizmo() const;  // draws the path that is left
  void SetGoal(FVector2 goal);
  void OnComplete();

  std::vector<FVector2> mWayPoints;
  std::size_t mNextWayPoint = 0;
  FVector2 mGoal;
  FInt mTime;  // seconds left for reaching the goal
  Kind mKind = Kind::SpeedUp;
  FInt mMoveSpeed;  // the present speed limit
  FInt mAccel;      // added to it in each step
};

}  // namespace battle
