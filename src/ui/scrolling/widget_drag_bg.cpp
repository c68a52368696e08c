/*
 * Moves a picture sideways with the finger and lets it glide on afterwards. Drag, glide and reset
 * all go through MoveTarget(), which holds x within the shared limit. During a drag LateUpdate()
 * measures the speed, and after the release it uses that speed up.
 */
#include "ui/scrolling/widget_drag_bg.h"

#include "ui/roots.h"

namespace ui {

COMPONENT(ui::WidgetDragBG, engine::Touchable)

int WidgetDragBG::LimitFor(engine::Vec2 screen) {
  // The longer side is divided by the shorter, so turning the screen changes nothing. At 2:1 the
  // limit is -135 + 300 = 165.
  const float ratio = std::max(screen.x, screen.y) / std::min(screen.x, screen.y);
  // A ratio of 5 would give -37. It is held at 0 because std::clamp() in MoveTarget() needs a
  // lower bound that is not above the upper one.
  return std::max(0, int(ratio * -67.5f + 300));
}

void WidgetDragBG::Started() {
  if (targetType != TargetType::Self) return;
  limit = LimitFor(Roots::Scene().Size());
  After(0.02f, {this, &WidgetDragBG::ResetTFPosition});
}

void WidgetDragBG::MoveTarget(float x) {
  engine::Vec3 at = targetTf->Position();
  at.x = std::clamp(x, float(-limit), float(limit));
  targetTf->SetPosition(at);
}

void WidgetDragBG::OnDragStart(const engine::Press&) {
  mDragging = true;
  // Touching the picture again ends the glide of the last drag.
  mFlick = {};
}

void WidgetDragBG::OnDrag(const engine::Press& press) {
  mFlick.Drag({press.delta.x, 0});
  MoveTarget(targetTf->Position().x + press.delta.x);
}

void WidgetDragBG::OnDragEnd(const engine::Press&) {
  mDragging = false;
  mFlick.LetGo();
}

void WidgetDragBG::LateUpdate() {
  constexpr float SlowestGlide = 0.1f;  // interface units a second
  if (mDragging) return mFlick.Measure(engine::Time::realDelta);
  if (std::abs(mFlick.speed.x) > SlowestGlide)
    MoveTarget(targetTf->Position().x + mFlick.Glide(engine::Time::realDelta, SPEED).x);
}

}  // namespace ui
