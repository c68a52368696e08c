// What the hand, the arrow, the spotlight and the box of a tutorial belong to. A spot is asked for its place in every
// frame, so they stay on it when the window changes its shape, a list moves or the camera turns.
#pragma once
#include <functional>
#include <optional>

#include "engine/scene/component.h"

namespace tutorial {

class Spot {
 public:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;
  // Tells a place in the interface's world; none while there is none, as when what stood there has gone.
  using Place = std::function<std::optional<Vec3>()>;

  // `thing` is what stands there; a place of the map has none.
  Spot(std::string name, Place place, const engine::Object* thing = nullptr)
      : mName(std::move(name)), mPlace(std::move(place)), mThing(thing) {}
  // A point of a widget, in interface units from its own place.
  Spot(const engine::Object& object, Vec2 point = Vec2(0))
      : Spot(
            object.Path(),
            [seen = engine::Ref(&object), point]() -> std::optional<Vec3> {
              if (!seen) return {};
              return Vec3(seen->World() * engine::Vec4(point, 0, 1));
            },
            &object) {
    if (point == Vec2(0)) mSize = object.Size();
  }
  Spot(const engine::Component& component) : Spot(component.GetObject()) {}

  std::optional<Vec3> Now() const { return mPlace(); }
  const std::string& Name() const { return mName; }  // for messages
  const engine::Object* Thing() const { return mThing.Get(); }
  Vec2 Size() const { return mSize; }  // of the widget whose middle it is; else 0

 private:
  std::string mName;
  Place mPlace;
  engine::Ref<const engine::Object> mThing;
  Vec2 mSize{0};
};

}  // namespace tutorial
