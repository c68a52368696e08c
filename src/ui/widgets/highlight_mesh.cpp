/*
 * Builds the veil from five child sprites, a window and four bars, and moves the same children
 * when the size changes.
 */
#include "ui/widgets/highlight_mesh.h"

#include "engine/scene/type.h"
#include "engine/widgets/images.h"

namespace ui {

using engine::Vec2;

COMPONENT(ui::HighlightMesh, engine::Component)

// The window's own sprite with its soft edge, and four bars around it.
void HighlightMesh::BuildMesh(float size) {
  constexpr float Far = 10000;
  // For size 130, half is 65, bar 9935 and middle 5032.5, so a bar runs from 65 to 10000. The side
  // bars are just as high as the window: overlapping ones would look darker.
  const float half = size / 2, bar = Far - half, middle = half + bar / 2;
  const struct {
    const char *name, *sprite;
    Vec2 at, size;
  } cells[] = {{"window", "PartWindow", {0, 0}, {size, size}},
               {"above", "PartWhite", {0, middle}, {2 * Far, bar}},
               {"below", "PartWhite", {0, -middle}, {2 * Far, bar}},
               {"left", "PartWhite", {-middle, 0}, {bar, size}},
               {"right", "PartWhite", {middle, 0}, {bar, size}}};
  for (const auto& cell : cells) {
    engine::Object* object = GetObject().FindChild(cell.name);
    if (!object) {
      object = &engine::Object::Make(cell.name, &GetObject());
      auto& sprite = object->Add<engine::Sprite>();
      sprite.name = cell.sprite;
      sprite.colour = {0, 0, 0, 0.7f};
    }
    object->SetPosition({cell.at, 0});
    object->SetSize(cell.size);
  }
}

}  // namespace ui
