/*
 * Turns one finger's drag into calls of Settings::play: OnDrag() spends the distance covered,
 * Update() the time elapsed, and the kind decides which of them plays.
 */
#include "ui/input/drag_play_effect.h"

#include "engine/base/clock.h"
#include "ui/camera/camera_handler.h"

namespace ui {

DragPlayEffect::DragPlayEffect(int fingerId, engine::Vec2 screenPos, Settings settings)
    : mFingerId(fingerId),
      mLastScreenPosition(screenPos),
      mSettings(std::move(settings)),
      mTotalDistance(mSettings.dragPlayDistance) {}

void DragPlayEffect::OnDrag(int fingerId, engine::Vec2) {
  const engine::Touch* touch = engine::Input::Find(fingerId);
  if (fingerId != mFingerId || !touch) return;
  // The position is stored for both kinds, since Update() plays there.
  const auto from = ScreenToMap(std::exchange(mLastScreenPosition, touch->position));
  const auto to = ScreenToMap(touch->position);
  const core::FInt gap(mSettings.dragPlayDistance);
  if (mSettings.dragPlayKind != EDragPlayEffectKind::Distance || gap <= 0 || !from || !to) return;
  // With a gap of 10 the total starts at 10, so a first drag of 5 plays once and leaves 5.
  for (mTotalDistance += (*to - *from).Magnitude(); mTotalDistance >= gap; mTotalDistance -= gap) mSettings.play(*to);
}

void DragPlayEffect::Update() {
  if (mSettings.dragPlayKind != EDragPlayEffectKind::Time || mSettings.autoPlayRate <= 0) return;
  const auto at = ScreenToMap(mLastScreenPosition);
  // At 5 effects a second, a first frame of 0.5 s plays three and leaves 0.1 s to wait.
  for (mPlayTimer -= engine::Time::delta; mPlayTimer <= 0; mPlayTimer += 1 / mSettings.autoPlayRate)
    if (at) mSettings.play(*at);
}

}  // namespace ui
