#include "ui/boxes/tooltip.h"

#include "engine/base/reach.h"
#include "engine/widgets/interface.h"

namespace ui {

using engine::Object;
using engine::Vec3;

COMPONENT(ui::Tooltip, engine::Touchable)

void Tooltip::SetPlace(Object& widget, std::optional<engine::Vec2> offset) {
  mWidget = &widget;
  mOffset = offset;
}

// The tooltip is placed here, not in SetPlace(): its size is known only once it has been filled.
void Tooltip::Started() {
  engine::Reach::Note("view", engine::ClassName(typeid(*this)));
  tween->Play(100);
  for (Object* arrow : {spriteUp.Get(), spriteDown.Get()})
    if (arrow) arrow->SetActive(false);
  if (!mWidget) return;
  engine::Interface::LayOut();
  Object& tip = GetObject();
  const engine::Rect card = BoundsBelow(tip, &tip);
  const Vec3 at = mWidget->WorldPosition();
  const bool below = at.y > engine::InterfaceRoot::WorldHeight;
  Object* arrow = below ? spriteUp.Get() : spriteDown.Get();
  if (arrow) {
    arrow->SetActive(true);
    arrow->SetPosition({0, below ? card.top : card.bottom, 0});
  }

  if (mOffset) {
    tip.SetWorldPosition(at);
    tip.SetPosition(tip.Position() + Vec3(*mOffset, 0));
  } else {
    const float distance = (BoundsBelow(tip).Height() + BoundsBelow(*mWidget).Height()) / 2;
    tip.SetWorldPosition({at.x, at.y + (below ? -distance : distance), tip.WorldPosition().z});
  }
  KeepOnScreen();
  if (!arrow) return;
  constexpr float Corner = 30;  // interface units that the arrow keeps from the card's rounded corners
  const float widgetX = (glm::inverse(tip.World()) * engine::Vec4(at, 1)).x;
  arrow->SetPosition({std::max(card.left + Corner, std::min(widgetX, card.right - Corner)), arrow->Position().y, 0});
}

void Tooltip::KeepOnScreen() {
  Object& tip = GetObject();
  const engine::Rect place = BoundsBelow(tip, tip.Parent());
  const float edge = tip.Parent()->GetAbove<engine::InterfaceRoot>()->GetObject().Size().x / 2 - 8;
  const float over = std::max(place.right - edge, 0.0f) - std::max(-edge - place.left, 0.0f);
  tip.SetPosition(tip.Position() - Vec3(over, 0, 0));
}

// A press on what has opened it only closes it, or the click would open it again.
bool Tooltip::PassesOn(const engine::Press& press) {
  const Object* behind = engine::Interface::At(press.position, &GetObject());
  const bool isOnWidget = behind && mWidget && (behind->IsBelow(mWidget.Get()) || mWidget->IsBelow(behind));
  Close();
  return !isOnWidget;
}

void Tooltip::Close() {
  Get<engine::HitBox>()->SetEnabled(false);  // it covers the screen
  tween->finished.Set(this, [this] { GetObject().Destroy(); });
  tween->Play(200);
}

}  // namespace ui
