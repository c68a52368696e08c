/*
 * Moves a group by the way its finger has gone since the touch began, so the group keeps its
 * distance to the finger. The constructor works out the least and the greatest offset once, and
 * OnDrag() holds each move between them.
 */
#include "battlefield/preparation/zones/drag_group_operator.h"

#include "battle/groups/battle_group.h"
#include "battle/map/map_helper.h"
#include "engine/device/input.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

using core::FVector2;

// The order of the members matters, since the later ones are worked out from mPlacement and
// mStartPosition. Bounds from 3 to 5 on a map 20 wide allow offsets from -3 to 15.
DragGroupOperator::DragGroupOperator(int fingerId, engine::Vec2 screenPos, battle::BattleGroup& group)
    : mFingerId(fingerId),
      mPlacement(group),
      mStartPosition(group.MapPos()),
      mStartTouch(ui::ScreenToMap(screenPos).value_or(mStartPosition)),
      mLeastOffset(-mPlacement.BoundingBottomLeft()),
      mGreatestOffset(FVector2(battle::MapHelper::MapWidth(), battle::MapHelper::MapHeight()) -
                      mPlacement.BoundingTopRight()) {}

void DragGroupOperator::OnDrag(int fingerId, engine::Vec2) {
  const engine::Touch* touch = engine::Input::Find(fingerId);
  const auto mapPos = touch ? ui::ScreenToMap(touch->position) : std::nullopt;
  if (fingerId != mFingerId || !mapPos) return;
  // Measured from the start instead of added up from steps, so a drag beyond the edge leaves no
  // error behind.
  const FVector2 offset = *mapPos - mStartTouch;
  mPlacement.SetMapPos(mStartPosition + FVector2(std::min(std::max(offset.X, mLeastOffset.X), mGreatestOffset.X),
                                                 std::min(std::max(offset.Y, mLeastOffset.Y), mGreatestOffset.Y)));
}

}  // namespace battlefield
