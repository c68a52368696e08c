// What is seen in the interface. Sprites, labels and panels are widgets; a plain one draws nothing. A widget fills its
// object's size. Several on one object lie on each other in the order of its components; the first one is meant where
// something looks for the object's widget.
//
// Interface units: y up, the screen 640 to 768 units high by its shape (interface.h).
#pragma once
#include <optional>

#include "engine/draw/drawing.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace engine {

// A reference to another part of the same widget. It does not bind to objects of its name at any depth, as a Ref does:
// the thumb of a slider in some list would be taken for the list's own. A template may name the part; some widgets take
// the child with the field's name by default.
template <class T>
class PartRef : public OptionalRef<T> {
 public:
  using OptionalRef<T>::OptionalRef;
  void SetDefault(const Object& object, std::string_view child) {
    Object* found = *this ? nullptr : object.FindChild(child);
    if constexpr (std::is_same_v<T, Object>) {
      if (found) *this = PartRef(found);
    } else if (found)
      *this = PartRef(found->template Get<T>());
  }
};
template <class T>
struct Loader<PartRef<T>> : RefLoader<T, true> {
  static constexpr bool Binds = false;
};

// Ties sides of a widget to the sides of a frame around it. Distances count inwards; two opposite sides stretch the
// widget, a single one moves it.
struct Anchoring {
  enum class To { Parent, Screen, SafeArea };  // the next object above with a size; all; without notches and corners
  BOOST_DESCRIBE_NESTED_ENUM(To, Parent, Screen, SafeArea)

  To to = To::Parent;
  std::optional<float> left, right, bottom, top;
  bool Used() const { return left || right || bottom || top; }
};
RECORD(Anchoring, (to, left, right, bottom, top))

class Widget : public Component {
 public:
  Vec2 pivot{0.5f, 0.5f};  // the point of it that stands at the object's place, in shares from the lower left
  int depth = 0;           // higher is drawn above; equal ones in the order of the tree
  Colour colour;           // tints it alone
  float alpha = 1;         // fades it with everything below it
  bool grey = false;       // takes the colour out of it and everything below it
  Vec2 shift{0};           // drawn beside its place, with everything below it
  bool onTop = false;      // drawn above the whole interface, with everything below it
  Anchoring anchor;

  // The object's size; where that is 0, as much as the widget needs.
  Vec2 Size();
  void SetSize(Vec2 size) { GetObject().SetSize(size); }
  void SetWidth(float width) { SetSize({width, GetObject().Size().y}); }
  void SetHeight(float height) { SetSize({GetObject().Size().x, height}); }
  // Its place in the space of its object.
  Rect Box();
  virtual Rect Reach() { return Box(); }  // of what it draws, which may stick out of its box
  // The product of the alphas of the widget and of all above it.
  float SeenAlpha() const;
  // Moves and stretches the widget to its anchor now. Each frame's layout does so by itself.
  void FollowAnchor();

  // The widget's drawing, in the space of its object, without colour, alpha and grey; null for nothing. Called in every
  // frame in which the widget can be seen: build the drawing only when something changed.
  virtual const Drawing* Shape() { return nullptr; }
  virtual Colour Tint() const { return colour; }

 protected:
  virtual Vec2 Needed() { return Vec2(0); }
  virtual Vec2 Pivot() const { return pivot; }
};

// The place of an object in its own space: of its widget, or centred when it has none.
Rect BoxOf(Object& object);
// The bounds of this object and all shown ones below it that have a size, in the space of `in` or of the world. An
// empty rectangle at the object's place when none has.
Rect BoundsBelow(Object& object, const Object* in = nullptr);

// Value tweens on widgets (tween.h).
Tween FadeTo(Widget& widget, float alpha, float seconds);
Tween ColourTo(Widget& widget, Colour colour, float seconds);

}  // namespace engine
