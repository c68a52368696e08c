#pragma once
#include "battle/run/prepare_group.h"
#include "ui/input/player_input_handler.h"

namespace battlefield {

// Lets one finger drag a group freely over the map, but not beyond its edge.
class DragGroupOperator : public ui::IInputOperator {
 public:
  DragGroupOperator(int fingerId, engine::Vec2 screenPos, battle::BattleGroup& group);

  void OnDrag(int fingerId, engine::Vec2 deltaPos) override;

 private:
  int mFingerId;
  battle::PrepareGroup mPlacement;
  core::FVector2 mStartPosition, mStartTouch;
  core::FVector2 mLeastOffset, mGreatestOffset;
};

}  // namespace battlefield
