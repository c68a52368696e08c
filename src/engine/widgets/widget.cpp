/*
 * Works out how large widgets are and where they lie, from their object's size, their pivot and
 * their anchor. Box builds on Size, and BoxOf gives an object without a widget a rectangle centred
 * on it. FollowAnchor reads the box of a frame further up and writes the object's size and
 * position, so a box read before it may be out of date. BoundsBelow therefore applies an object's
 * anchor before it measures the object, and parents come before their children.
 */
#include "engine/widgets/widget.h"

#include "engine/widgets/interface.h"

namespace engine {

COMPONENT(Widget, Component, (pivot, depth, colour, alpha, grey, shift, onTop, anchor))
COMPONENT(Panel, Widget, (clip, eachChild))

Vec2 Widget::Size() {
  const Vec2 size = GetObject().Size();
  if (size.x > 0 && size.y > 0) return size;
  // Fills in just the axis that has no size: 200 by 0 keeps the 200 and takes the height from
  // Needed.
  const Vec2 needed = Needed();
  return {size.x > 0 ? size.x : needed.x, size.y > 0 ? size.y : needed.y};
}

Rect Widget::Box() {
  // With a pivot of 0.5, 0.5 and a size of 100 by 40 the box runs from -50, -20 to 50, 20.
  const Vec2 size = Size(), low = -Pivot() * size;
  return {low.x, low.y, low.x + size.x, low.y + size.y};
}

float Widget::SeenAlpha() const {
  float seen = 1;
  for (const Object* object = &GetObject(); object; object = object->Parent())
    if (const Widget* widget = object->Get<Widget>()) seen *= widget->alpha;
  return seen;
}

Rect BoxOf(Object& object) {
  if (Widget* widget = object.Get<Widget>()) return widget->Box();
  const Vec2 half = object.Size() / 2.0f;
  return {-half.x, -half.y, half.x, half.y};
}

// From the space of an object into another one's, or the world's. Upwards it is exact: no rounding by way of the world.
static Mat4 Between(const Object& from, const Object* to) {
  if (!to) return from.World();
  if (!from.IsBelow(to)) return glm::inverse(to->World()) * from.World();
  Mat4 way(1);
  // Each parent's placement is multiplied on the left, so that the child's own is applied first.
  for (const Object* at = &from; at != to; at = at->Parent())
    way = Placed(at->Position(), at->Rotation(), at->Scale()) * way;
  return way;
}

Rect BoundsBelow(Object& object, const Object* in) {
  std::optional<Rect> bounds;
  const auto visit = [&](auto& self, Object& one) -> void {
    if (Widget* widget = one.Get<Widget>()) widget->FollowAnchor();
    const Rect box = BoxOf(one);
    if (box.Width() > 0 && box.Height() > 0) {
      const Rect place = Moved(box, Between(one, in));
      bounds = bounds ? bounds->Joined(place) : place;
    }
    // A hidden or dying child is left out with everything below it; the starting object is
    // measured even when it is hidden itself.
    for (const auto& child : one.Children())
      if (child->ActiveSelf() && !child->Dying()) self(self, *child);
  };
  visit(visit, object);
  // Read after the visit, which may have moved the object to its anchor.
  const Vec3 place(Between(object, in)[3]);
  return bounds.value_or(Rect{place.x, place.y, place.x, place.y});
}

void Widget::FollowAnchor() {
  if (!anchor.Used()) return;
  Object& object = GetObject();
  Object* frame = object.Parent();
  if (anchor.to == Anchoring::To::Parent)
    while (frame && BoxOf(*frame).Width() <= 0) frame = frame->Parent();
  else
    while (frame && !frame->Get<InterfaceRoot>()) frame = frame->Parent();
  if (!frame) return;

  Rect within = BoxOf(*frame);
  if (anchor.to == Anchoring::To::SafeArea) within = frame->Get<InterfaceRoot>()->SafeArea();
  // Positions count in the parent's space, so the box of a frame further up has to be converted
  // first.
  if (frame != object.Parent()) within = Moved(within, Between(*frame, object.Parent()));

  Vec2 size = object.Size();
  // A frame 200 wide with 10 on both sides gives 180. The result stays at 1 or more, because a
  // size of 0 would mean as much as the widget needs.
  if (anchor.left && anchor.right) size.x = std::max(within.Width() - *anchor.left - *anchor.right, 1.0f);
  if (anchor.bottom && anchor.top) size.y = std::max(within.Height() - *anchor.bottom - *anchor.top, 1.0f);
  object.SetSize(size);
  // Taken after SetSize, since the box follows from the size. In a frame from -100 to 100 with
  // left at 10, a box starting at -90 puts x at -100 + 10 + 90 = 0.
  const Rect box = Box();
  Vec3 place = object.Position();
  if (anchor.left)
    place.x = within.left + *anchor.left - box.left;
  else if (anchor.right)
    place.x = within.right - *anchor.right - box.right;
  if (anchor.bottom)
    place.y = within.bottom + *anchor.bottom - box.bottom;
  else if (anchor.top)
    place.y = within.top - *anchor.top - box.top;
  object.SetPosition(place);
}

Tween FadeTo(Widget& widget, float alpha, float seconds) { return TweenTo(&widget, &Widget::alpha, alpha, seconds); }
Tween ColourTo(Widget& widget, Colour colour, float seconds) {
  return TweenTo(&widget, &Widget::colour, colour, seconds);
}

}  // namespace engine
