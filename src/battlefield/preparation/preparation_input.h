// Handles the player's touches during the preparation.
#pragma once
#include <optional>

#include "battlefield/paths/start_path.h"
#include "ui/input/map_input_handler.h"

namespace battlefield {

// A tap selects a group, and a second tap moves it to that cell or swaps it with the group there. A drag from a group
// draws its path. All other drags move the camera.
class BattlePreparationOperatorHandler : public ui::MapInputHandler {
 public:
  void OnPressDown(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnDragStart(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnDrag(int fingerId, engine::Vec2 screenPos, engine::Vec2 deltaPos, int touchCount) override;
  void OnPressUp(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnClick(int fingerId, engine::Vec2 screenPos, int touchCount) override;

 private:
  std::optional<int> mPressedCell;
};

// Handles touches in the lesson on paths: only the group on one cell reacts, and only by drawing its path.
class BattlePreparationTutorialHandler : public ui::IInputOperatorHandler {
 public:
  static constexpr int LessonCell = 28;

  engine::Event<> OnDrawPathBegin;
  engine::Event<GroupBattleStartMovingPath&> OnDrawPathComplete;

  BattlePreparationTutorialHandler() { Rest(); }

  void OnPressDown(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnDragStart(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnDrag(int fingerId, engine::Vec2 screenPos, engine::Vec2 deltaPos, int touchCount) override;
  void OnPressUp(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnScroll(float delta) override { ui::ScrollZoom(delta); }
  void Update() override { _currentOperator->Update(); }

 private:
  void Rest() { _currentOperator = std::make_unique<ui::BattleEmptyOperator>(); }

  bool mIsLessonCellPressed = false;
};

}  // namespace battlefield
