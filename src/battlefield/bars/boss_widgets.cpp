/*
 * Shows a boss's hit points as a bar of stacked segments, and his weaknesses on a plate over the
 * field. The bar finds its boss once in Init and then looks him up by id at each Update, while
 * BossSegment::Of turns his hit points into a segment number and a fill. The plate is placed
 * afresh in each LateUpdate and then nudged clear of the screen's top edge.
 */
#include "battlefield/bars/boss_widgets.h"

#include "battle/bosses/boss.h"
#include "battle/core/battle_object_manager.h"
#include "battlefield/hud/over_head.h"
#include "data/localisation.h"
#include "engine/widgets/interface.h"

namespace battlefield {

COMPONENT(battlefield::WidgetBossHealthBar, engine::Component)
COMPONENT(battlefield::WidgetBossWeakness, engine::Component)

// The remainder of the division by five belongs to the uppermost segment.
BossSegment BossSegment::Of(int hitPoints, int maxHitPoints) {
  // At least 1, so a maximum below five does not lead to a division by zero.
  const int size = std::max(maxHitPoints / Count, 1);
  // One less, so that a full segment counts as full: of 1000 hit points, 400 gives segment 1 at
  // 0.995, not segment 2 at 0.
  const int below = std::max(hitPoints - 1, 0);
  // With a maximum of 1003 the size is 200, and full health would give number 5; it is held to 4
  // and the fill to 1.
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
  // A boss who can no longer be found shows the default segment.
  const BossSegment segment = boss ? BossSegment::Of(boss->CurHitPoint, boss->MaxHitPoint) : BossSegment{};
  slider->SetValue(segment.fill);
  numberLabel->text = std::to_string(segment.number);
  // The colour behind is that of the next segment down, so colors needs one entry more than there
  // are segments.
  front->colour = colors.at(segment.number + 1);
  back->colour = colors.at(segment.number);
}

void WidgetBossWeakness::Init(core::FVector2 mapPos, std::span<const int> weaknessDes, engine::Object& fightPower) {
  mMapPos = mapPos;
  // Kept as a pointer and read in each LateUpdate, so the object must outlive this widget.
  mFightPower = &fightPower;
  for (size_t i = 0; i < LabelWeakness.size(); ++i) {
    LabelWeakness[i]->Show(i < weaknessDes.size());
    if (i < weaknessDes.size()) LabelWeakness[i]->text = data::Loc::Str(weaknessDes[i]);
  }
}

// On a high screen the flags of his escort reach up to the plate. There is room above it, beside the fight power.
void WidgetBossWeakness::LateUpdate() {
  constexpr float Most = 42, Margin = 8;  // interface units, each way
  PlaceOverField(GetObject(), mMapPos);
  const engine::Object& root = engine::Interface::Root()->GetObject();
  const engine::Rect plate = engine::BoundsBelow(GetObject(), &root);
  const float above = engine::Interface::Root()->SafeArea().top - Margin - plate.top;
  const float beside = engine::BoundsBelow(*mFightPower, &root).left - Margin - plate.right;
  // Moves only left and up: a plate 22 units too low for the margin rises by 22, one already too
  // high stays.
  const engine::Vec3 way(std::clamp(beside, -Most, 0.0f), std::clamp(above, 0.0f, Most), 0);
  GetObject().SetPosition(GetObject().Position() + way);
}

}  // namespace battlefield
