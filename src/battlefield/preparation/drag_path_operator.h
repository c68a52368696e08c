#pragma once
#include "battlefield/paths/start_path.h"
#include "ui/input/player_input_handler.h"

namespace battlefield {

// Lets one finger draw a group's path. The group's old path is removed.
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

}  // namespace battlefield
