/*
 * Carries an object along with the finger by setting its widget's shift, and puts the shift back
 * to zero on the drop. A drag ends through OnDragEnd() or, when the item is hidden meanwhile,
 * through Hidden(); both raise `ended` before Drop() raises `released`.
 */
#include "engine/widgets/drag_item.h"

#include "engine/widgets/interface.h"

namespace engine {

COMPONENT(DragItem, Touchable, (lift, interactable))

Widget& DragItem::Carrier() {
  Widget* widget = Get<Widget>();
  return widget ? *widget : GetObject().Add<Widget>();
}

bool DragItem::TakesDrag(const Press& press) {
  if (!interactable || mAway) return false;
  const Vec2 moved = glm::abs(press.position - press.start);
  switch (lift) {
    case Lift::Any:
      return true;
    case Lift::Sideways:
      return moved.x > moved.y;
    case Lift::Upright:
      return moved.y > moved.x;
    case Lift::Held:
      return mHeld;
  }
  return false;
}

void DragItem::OnHold(bool held) { mHeld = held; }

void DragItem::OnDragStart(const Press& press) {
  mCarried = true;
  Widget& carrier = Carrier();
  carrier.onTop = true;
  carrier.shift = press.position - press.start;
  cloned.Raise();
  started.Raise();
}

void DragItem::OnDrag(const Press& press) {
  if (mCarried) Carrier().shift = press.position - press.start;
}

void DragItem::OnDragEnd(const Press& press) {
  // Hidden() may have dropped the item in mid-drag already; without this check its handlers would
  // be told twice.
  if (!mCarried) return;
  ended.Raise();
  Drop(press.cutOff ? nullptr : Interface::At(press.position, &GetObject()));
}

void DragItem::Drop(Object* surface) {
  mCarried = false;
  Carrier().onTop = false;
  Carrier().shift = Vec2(0);
  released.Raise(surface);
}

void DragItem::Hidden() {
  if (mCarried) {
    ended.Raise();
    Drop(nullptr);
  }
}

void DragItem::StayAway() {
  // A second call must not store again: it would save the 0 set here, and ComeBack() would leave
  // the item invisible.
  if (!std::exchange(mAway, true)) mAlpha = std::exchange(Carrier().alpha, 0.0f);
}

void DragItem::ComeBack() {
  if (std::exchange(mAway, false)) Carrier().alpha = mAlpha;
}

}  // namespace engine
