/*
 * Passes a click on the home base to the first object hit that is a HomeTappable, and registers
 * this handler for the kind Home.
 */
#include "features/home/camera/home_input.h"

#include "engine/draw/collider.h"

namespace features {

COMPONENT(features::HomeTappable, engine::Component)

[[maybe_unused]] static const bool homeInputKnown =
    ui::PlayerInputHandler::Provide<HomeInputOperatorHandler>(ui::EInputOperatorHandlerKind::Home);

void HomeInputOperatorHandler::OnClick(int, engine::Vec2 screenPos, int) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  // Colliders without a HomeTappable are passed over, so they do not block what stands behind
  // them.
  for (const engine::RayHit& hit : engine::CastAll(camera->RayThrough(screenPos)))
    if (auto* tappable = hit.collider->Get<HomeTappable>()) return tappable->OnTap();
}

}  // namespace features
