#include "ui/boxes/tooltip.h"

#include "engine/widgets/interface.h"

namespace ui {

using engine::Object;
using engine::Vec3;

COMPONENT(ui::Tooltip, engine::Touchable)

void Tooltip::SetPlace(Object& widget, std::optional<engine::Vec2> offset) {
  mWidget = &widget;
  mOffset = offset;
}

// Only now, when it is filled, it has its size.
void Tooltip::Started() {
  tween->Play(100);
  if (!mWidget) return;
  Object& tip = GetObject();
  const Vec3 at = mWidget->WorldPosition();
  const bool below = at.y > engine::InterfaceRoot::WorldHeight;
  if (spriteUp) spriteUp->SetActive(below);
  if (spriteDown) spriteDown->SetActive(!below);
  engine::Interface::LayOut();

  if (mOffset) {
    tip.SetWorldPosition(at);
    tip.SetPosition(tip.Position() + Vec3(*mOffset, 0));
  } else {
    const float distance = (BoundsBelow(tip).Height() + BoundsBelow(*mWidget).Height()) / 2;
    tip.SetWorldPosition({at.x, at.y + (below ? -distance : distance), tip.WorldPosition().z});
  }
  // Not over the left or right edge of the screen.
  const engine::Rect place = BoundsBelow(tip, tip.Parent());
  const float edge = tip.Parent()->GetAbove<engine::InterfaceRoot>()->GetObject().Size().x / 2 - 8;
  const float over = std::max(place.right - edge, 0.0f) - std::max(-edge - place.left, 0.0f);
  tip.SetPosition(tip.Position() - Vec3(over, 0, 0));
}

void Tooltip::OnClick(const engine::Press&) {
  tween->finished.Set(this, [this] { GetObject().Destroy(); });
  tween->Play(200);
}

}  // namespace ui
