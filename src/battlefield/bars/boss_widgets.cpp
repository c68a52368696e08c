#include "battlefield/bars/boss_widgets.h"

#include "battle/bosses/boss.h"
#include "battle/core/battle_object_manager.h"
#include "battle/map/map_helper.h"
#include "data/localisation.h"
#include "engine/draw/camera.h"
#include "engine/widgets/interface.h"

namespace battlefield {

COMPONENT(battlefield::WidgetBossHealthBar, engine::Component)
COMPONENT(battlefield::WidgetBossWeakness, engine::Component)

// What a division by five leaves over belongs to the uppermost segment.
BossSegment BossSegment::Of(int hitPoints, int maxHitPoints) {
  const int size = std::max(maxHitPoints / Count, 1);
  const int below = std::max(hitPoints - 1, 0);
  const int number = std::min(below / size, Count - 1);
  return {number, std::min(static_cast<float>(below - size * number) / static_cast<float>(size), 1.0f)};
}

void WidgetBossHealthBar::Init() {
  const auto& units = battle::BattleObjectManager::FindUnit(battle::ETeamSide::All);
  const auto boss = std::ranges::find_if(units, [](battle::Unit* unit) { return dynamic_cast<battle::Boss*>(unit); });
  mBossId = boss == units.end() ? -1 : (*boss)->Id;
  Show(mBossId >= 0);
}

void WidgetBossHealthBar::Update() {
  if (mBossId < 0) return;
  const battle::Unit* boss = battle::BattleObjectManager::FindUnit(mBossId);
  const BossSegment segment = boss ? BossSegment::Of(boss->CurHitPoint, boss->MaxHitPoint) : BossSegment{};
  slider->SetValue(segment.fill);
  numberLabel->text = std::to_string(segment.number);
  front->colour = colors.at(segment.number + 1);
  back->colour = colors.at(segment.number);
}

void WidgetBossWeakness::Init(core::FVector2 mapPos, std::span<const int> weaknessDes) {
  mMapPos = mapPos;
  for (size_t i = 0; i < LabelWeakness.size(); ++i) {
    LabelWeakness[i]->Show(i < weaknessDes.size());
    if (i < weaknessDes.size()) LabelWeakness[i]->text = data::Loc::Str(weaknessDes[i]);
  }
}

void WidgetBossWeakness::LateUpdate() {
  constexpr float FullSizeDistance = 195;
  const engine::Camera* camera = engine::Camera::Main();
  const engine::Object* parent = GetObject().Parent();
  if (!camera || !parent) return;
  const engine::Vec3 screen = camera->WorldToScreen(battle::MapHelper::MapToWorld(mMapPos, 5));
  GetObject().SetPosition({engine::Interface::ToObject(*parent, engine::Interface::FromScreen(screen)), 0});
  // The camera's distance is the one to the ground in the middle of the picture.
  const auto target = camera->ScreenToGround(camera->PictureSize() / 2.0f);
  if (target) GetObject().SetScale(FullSizeDistance / glm::distance(*target, camera->GetObject().WorldPosition()));
}

}  // namespace battlefield
