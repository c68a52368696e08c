/*
 * Finds or makes two root objects on demand: one that belongs to the running scene, and one that
 * is kept while scenes change.
 */
#include "ui/roots.h"

#include "engine/scene/scenes.h"
#include "engine/widgets/interface.h"

namespace ui {

using engine::Object;

Object& Roots::Scene() {
  engine::InterfaceRoot* root = engine::Interface::Root();
  // The root that is found may be the kept one of Overlay(), and widgets attached there would
  // outlive their scene.
  if (!root || root->GetObject().Kept()) root = &Object::Make("Interface").Add<engine::InterfaceRoot>();
  return root->GetObject();
}

Object& Roots::Overlay() {
  static engine::Ref<Object> overlay;
  if (!overlay) {
    overlay = &Object::Make("Overlay");
    auto& root = overlay->Add<engine::InterfaceRoot>();
    root.depth = 1000;
    root.eachChild = true;
    engine::Scenes::Keep(*overlay);
  }
  return *overlay;
}

}  // namespace ui
