#include "tutorial/overlay/battle_guide.h"

#include "battle/core/battle_object.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "ui/ui_helper.h"

namespace tutorial {

COMPONENT(tutorial::TutorialBattleGuide, tutorial::Tutorial)

constexpr float HeroChestHeight = 2.5f;  // world units

static void PlaceMirrored(engine::Component& part, engine::Vec2 at, float side) {
  part.GetObject().SetPosition({at, 0});
  part.GetObject().SetScale({side, 1, 1});
}

TutorialBattleGuide& TutorialBattleGuide::Make() {
  engine::Object& layer = *battlefield::BattleGUIManager::Instance().menuHud;
  return engine::Templates::Make<TutorialBattleGuide>("Tutorial/PAN_Tutorial_Battle", &layer);
}

engine::Vec3 TutorialBattleGuide::PointOf(core::FVector2 mapPos, float height) {
  const Vec3 world(mapPos.X.ToFloat(), height, mapPos.Y.ToFloat());
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) throw std::runtime_error("no camera shows the map");
  return {Vec2(ui::UIHelper::ConvertWorldPositionToUICameraWorldPosition(*camera, world)), 0};
}

Spot TutorialBattleGuide::SpotOf(core::FVector2 mapPos, float height) {
  return {"a point of the map", [=]() -> std::optional<Vec3> {
            if (!engine::Camera::Main()) return {};
            return PointOf(mapPos, height);
          }};
}

Spot TutorialBattleGuide::SpotOf(const battle::BattleObject& hero) { return SpotOf(hero.MapPos(), HeroChestHeight); }

static void MoveBody(const TutorialPad& pad, float side) {
  const engine::Vec3 at = pad.body->Position();
  pad.body->SetPosition({side * std::abs(at.x), at.y, at.z});
}

void TutorialBattleGuide::SetChatPadLeft() {
  MoveBody(*dialog, 1);
  PlaceMirrored(*dialog->spritePadArrow, {5.3f, -14}, 1);
  PlaceMirrored(*spriteChatCharacter, {-181, -130}, 1);
}

void TutorialBattleGuide::SetChatPadRight() {
  MoveBody(*dialog, -1);
  PlaceMirrored(*dialog->spritePadArrow, {290, -14}, -1);
  PlaceMirrored(*spriteChatCharacter, {250, -130}, -1);
}

void TutorialBattleGuide::UpdateHandPosition(const battle::BattleObject& hero) {
  Place(hand->GetObject(), SpotOf(hero));
}

}  // namespace tutorial
