#include "battlefield/preparation/drag_path_operator.h"

#include "engine/device/input.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

DragGroupPathOperator::DragGroupPathOperator(int fingerId, const battle::BattleGroup& group)
    : path(&GroupBattleStartMovingPathManager::Instance().CreatePathStrip(group, EArrowStripStyle::Green)),
      mFingerId(fingerId) {}

void DragGroupPathOperator::OnDrag(int fingerId, engine::Vec2) {
  const engine::Touch* touch = engine::Input::Find(fingerId);
  if (fingerId != mFingerId || !path || !touch) return;
  if (const auto mapPos = ui::ScreenToMap(touch->position)) path->FeedPoint(*mapPos);
}

void DragGroupPathOperator::Finish() {
  if (path) path->ChangeStyle(EArrowStripStyle::Yellow);
}

}  // namespace battlefield
