/*
 * Spawns a short-lived mark from a template and keeps it over a fixed map position as the view
 * changes.
 */
#include "battlefield/preparation/markers/widget_attack_mark.h"

#include "battlefield/hud/over_head.h"
#include "engine/scene/scenes.h"
#include "engine/scene/templates.h"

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
  // Places the mark at once, so that it does not wait at the template's position for the next
  // update.
  LateUpdate();
}

void WidgetAttackMark::LateUpdate() { PlaceOverField(GetObject(), mMapPos); }

}  // namespace battlefield
