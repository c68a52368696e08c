/*
 * Follows two hero souls from their creation to the skill point list in a running fight. Both lock
 * a slot while they fly, and the locks go when the points arrive.
 */
#include "battlefield/effects/vis_hero_soul.h"

#include "battle/core/hero_soul.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "tests/battlefield/battle_test.h"

namespace battlefield {
namespace {

using HeroSoulTest = BattleTest;

TEST_F(HeroSoulTest, TwoSoulsTakeTwoSlotsAndArriveWithTheirPoints) {
  OpenOffline();
  StartFight();
  const WidgetSkillPointList& list = *BattleGUIManager::Instance().battleHud->skillPointList;
  const auto locked = [&] { return std::ranges::count_if(list.slots, [](auto& slot) { return slot->isLock; }); };
  const WidgetSkillPointSlot& slot = *list.GetEmptySkillPointSlot(0);
  const int points = list.SkillPoint();
  for (int i = 0; i < 2; ++i) battle::HeroSoulManager::Create({100, 48});
  // The reference turns empty when the view is destroyed, which the last check relies on.
  const engine::Ref<VisHeroSoul> soul = engine::Scenes::FindFirst<VisHeroSoul>();
  Steps(23);
  EXPECT_EQ(locked(), 2);
  Steps(3);
  EXPECT_EQ(locked(), 0);
  // At least two more, since the fight goes on meanwhile and may add points itself.
  EXPECT_GE(list.SkillPoint(), points + 2);
  EXPECT_LT(glm::distance(soul->GetObject().WorldPosition(), slot.ConvertToWorldPosition(15)), 1);
  Steps(26);
  EXPECT_FALSE(soul);
}

}  // namespace
}  // namespace battlefield
