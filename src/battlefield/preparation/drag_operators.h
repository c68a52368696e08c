// What a drag that begins on one of the player's groups can do. Each follows one finger.
#pragma once
#include "battle/run/prepare_group.h"
#include "battlefield/paths/start_path.h"
#include "ui/input/player_input_handler.h"

namespace battlefield {

// Draws the group's path, in place of the one it had.
class DragGroupPathOperator : public ui::IInputOperator {
 public:
  DragGroupPathOperator(int fingerId, const battle::BattleGroup& group);
  ~DragGroupPathOperator() override { Finish(); }

  const engine::Ref<GroupBattleStartMovingPath> path;  // empty once its group has been moved or taken off

  void OnDrag(int fingerId, engine::Vec2 deltaPos) override;
  void OnPressUp(int /*fingerId*/) override { Finish(); }

 private:
  void Finish();

  int mFingerId;
};

// Carries the group over the map, and not beyond its edge. Dropping the selection puts it back.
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
