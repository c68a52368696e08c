#include "battlefield/preparation/markers/widget_attack_mark.h"

#include "battle/map/map_helper.h"
#include "engine/scene/scenes.h"
#include "engine/scene/templates.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

COMPONENT(battlefield::WidgetAttackMark, engine::Component)

void WidgetAttackMark::Display(core::FVector2 mapPos) {
  if (engine::Object* root = engine::Scenes::FindTag("AttackMarks"))
    engine::Templates::Make<WidgetAttackMark>("UI/AttackMark", root).Init(mapPos);
}

void WidgetAttackMark::Init(core::FVector2 mapPos) {
  mMapPos = mapPos;
  playTween->Play(true);
  GetObject().Destroy(2);
  LateUpdate();
}

void WidgetAttackMark::LateUpdate() {
  constexpr float FullSizeDistance = 195;
  const engine::Camera* world = engine::Camera::Main();
  const engine::Camera* interface = engine::Camera::Interface();
  if (!world || !interface || !ui::CameraHandler::Current) return;
  const engine::Vec2 screen = world->WorldToScreen(battle::MapHelper::MapToWorld(mMapPos, 5));
  const engine::Vec2 place = interface->ScreenToWorld({screen, 0});
  GetObject().SetWorldPosition({place, GetObject().WorldPosition().z});
  GetObject().SetScale(FullSizeDistance / ui::CameraHandler::Current->Distance());
}

}  // namespace battlefield
