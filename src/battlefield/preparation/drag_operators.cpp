#include "battlefield/preparation/drag_operators.h"

#include "battle/map/map_helper.h"
#include "engine/device/input.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

using core::FVector2;

static std::optional<FVector2> MapPosOfFinger(int fingerId) {
  const engine::Touch* touch = engine::Input::Find(fingerId);
  return touch ? ui::ScreenToMap(touch->position) : std::nullopt;
}

DragGroupPathOperator::DragGroupPathOperator(int fingerId, const battle::BattleGroup& group)
    : path(&GroupBattleStartMovingPathManager::Instance().CreatePathStrip(group, EArrowStripStyle::Green)),
      mFingerId(fingerId) {}

void DragGroupPathOperator::OnDrag(int fingerId, engine::Vec2) {
  if (fingerId != mFingerId || !path) return;
  if (const auto mapPos = MapPosOfFinger(fingerId)) path->FeedPoint(*mapPos);
}

void DragGroupPathOperator::Finish() {
  if (path) path->ChangeStyle(EArrowStripStyle::Yellow);
}

DragGroupOperator::DragGroupOperator(int fingerId, engine::Vec2 screenPos, battle::BattleGroup& group)
    : mFingerId(fingerId),
      mPlacement(group),
      mStartPosition(group.MapPos()),
      mStartTouch(ui::ScreenToMap(screenPos).value_or(mStartPosition)),
      mLeastOffset(-mPlacement.BoundingBottomLeft()),
      mGreatestOffset(FVector2(battle::MapHelper::MapWidth(), battle::MapHelper::MapHeight()) -
                      mPlacement.BoundingTopRight()) {}

void DragGroupOperator::OnDrag(int fingerId, engine::Vec2) {
  const auto mapPos = MapPosOfFinger(fingerId);
  if (fingerId != mFingerId || !mapPos) return;
  const FVector2 offset = *mapPos - mStartTouch;
  mPlacement.SetMapPos(mStartPosition + FVector2(std::min(std::max(offset.X, mLeastOffset.X), mGreatestOffset.X),
                                                 std::min(std::max(offset.Y, mLeastOffset.Y), mGreatestOffset.Y)));
}

}  // namespace battlefield
