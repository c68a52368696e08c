#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/kinds.h"

namespace battle {

class BattleGroup;

// The root action of a troop in the fight. It only decides; its child (steering/) moves and attacks:
//
//   march --enemy detected--> chase --in sight--> attack --enemy dead--> chase the nearest, or victory
//
// A troop that is struck in melee before it has struck anybody turns on its attacker. The kinds of armies
// (army_actions.h) override the decisions in which they differ.
class UnitGroupBattleAction : public UnitGroupAction {
 public:
  // A `marching` troop follows the way points, or without any goes straight ahead, until it sees `preferred` (which may
  // be null). Any other begins by chasing the nearest enemy.
  UnitGroupBattleAction(UnitGroup& group, BattleGroup* preferred, std::vector<FVector2> wayPoints,
                        UnitGroupAction* parent, bool marching);

  void Enter() override;

 protected:
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override;

  virtual void OnTargetDetected(BattleGroup& enemy) { Chase(enemy); }
  virtual void OnTargetInSight(BattleGroup& enemy);
  // Override these two together: the troop's way of attacking, and whether the present child is that attack.
  virtual void Attack(BattleGroup& enemy);
  virtual bool IsAttacking() const;
  // Where the troop marches when it has no way points, when it finds no enemy at the start, and when it finds none
  // later.
  virtual FVector2 OpeningGoal() const { return MapBoundaryAhead(); }
  virtual FVector2 GoalWithoutEnemy() const { return MapBoundaryAhead(); }
  virtual FVector2 GoalAfterMarch() const { return MapBoundaryAhead(); }

  void Chase(BattleGroup& enemy);
  bool ChaseNearest();  // false when there is no enemy

  // Seconds until a blow may draw the troop away from its target again. The timer runs only on entering, so that this
  // happens once, unless a derived class lets it run in each step.
  FInt mChangeTargetTimer;

 private:
  FVector2 MapBoundaryAhead() const;
  void MarchTo(FVector2 goal, BattleGroup* preferred);
  void OnMarchComplete();
  void OnMakeDamage();
  void Retaliate(BattleGroup& attacker);

  BattleGroup* mPreferredTarget;
  std::vector<FVector2> mMarchingWayPoints;
  bool mIsStartMarching;
};

}  // namespace battle
