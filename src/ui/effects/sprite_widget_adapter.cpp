/*
 * Passes clip requests to the Animator on the same object and ties the sprite's depth to its
 * height in each frame.
 */
#include "ui/effects/sprite_widget_adapter.h"

#include "engine/base/log.h"
#include "engine/draw/animator.h"

namespace ui {

COMPONENT(ui::SpriteWidgetAdapter, engine::Component)

void SpriteWidgetAdapter::PlayAnimation(const std::string& anim) {
  auto* animator = Get<engine::Animator>();
  if (!animator || !animator->Play(anim)) engine::Log::Warning("{} has no clip {}.", GetObject().Path(), anim);
}

void SpriteWidgetAdapter::StopAnimation() {
  if (auto* animator = Get<engine::Animator>()) animator->Stop();
}

void SpriteWidgetAdapter::Update() {
  const engine::Vec3 at = GetObject().Position();
  // The comparison spares a SetPosition() once z matches: y = 5 with z = 0 gives z = 5.
  if (updatePosition && at.z != at.y) GetObject().SetPosition({at.x, at.y, at.y});
}

}  // namespace ui
