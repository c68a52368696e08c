// Teaches how a march path is drawn: round the enemy's front to his foremost shooters. A wrong path may be drawn again
// as often as the player likes. Without the lesson's troop or those shooters, it leads straight to the start button.
#pragma once
#include <span>

#include "tutorial/battle/preparation/placement_steps.h"

namespace battle {
class BattleGroup;
}
namespace battlefield {
class GroupBattleStartMovingPath;
}

namespace tutorial {

class BattleTutorialPreparationPath;

// The path that is asked for, in map units.
struct PresetPath {
  engine::Vec2 start;
  std::vector<engine::Vec2> wayPoints;

  float Length() const;
  // Whether a drawn line is about as long, and passes near all way points in their order.
  bool IsFollowedBy(std::span<const engine::Vec2> drawn, float drawnLength) const;
};

class BattleActionPreparationDragPath : public StartingAction {
 public:
  using StartingAction::StartingAction;
  ~BattleActionPreparationDragPath() override { RemoveDemonstration(); }

  void Enter() override;
  void Update() override;
  std::vector<engine::Vec2> WantedOnField() const override;

 private:
  void OnLineStart(int index);
  void OnLineEnd(int index);
  void Demonstrate();
  void RemoveDemonstration();
  void HandleDrawPathComplete(battlefield::GroupBattleStartMovingPath& path);
  void OnDrawRightPath();

  Countdown mToShowPath;
  PresetPath mPreset;
  engine::Ref<BattleTutorialPreparationPath> mDemonstration;
  const battle::BattleGroup* mTargetArchGroup = nullptr;
};

}  // namespace tutorial
