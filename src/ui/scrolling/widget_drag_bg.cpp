#include "ui/scrolling/widget_drag_bg.h"

#include "engine/base/clock.h"
#include "ui/roots.h"

namespace ui {

COMPONENT(ui::WidgetDragBG, engine::Touchable)

int WidgetDragBG::LimitFor(engine::Vec2 screen) {
  const float ratio = std::max(screen.x, screen.y) / std::min(screen.x, screen.y);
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

void WidgetDragBG::OnDrag(const engine::Press& press) {
  mSpeed = press.delta.x;
  MoveTarget(targetTf->Position().x + mSpeed);
}

void WidgetDragBG::LateUpdate() {
  if (!mGliding) return;
  const float x = targetTf->Position().x + mSpeed;
  mSpeed *= 1 - std::min(engine::Time::delta * SPEED, 1.0f);
  mGliding = std::abs(mSpeed) > 0.001f;
  if (mGliding) MoveTarget(x);
}

}  // namespace ui
