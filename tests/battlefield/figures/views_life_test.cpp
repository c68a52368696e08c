// The views in the whole battle screen.
#include "battle/core/battle_object_manager.h"
#include "battle/run/skill_time.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/figures/vis_hero.h"
#include "battlefield/stage.h"
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "tests/battlefield/battle_test.h"

namespace battlefield {
namespace {

using battle::BattleObjectManager;

// Plays on the real battle screen instead of the bare stage, so that light, ground and bars take
// part.
class ViewsLife : public BattleTest {
 protected:
  // Reads the last mesh under the object tagged MapScene, so a map with at least one mesh must be
  // loaded.
  static engine::Colour GroundTint() {
    return engine::Scenes::FindTag("MapScene")->AllBelow<engine::Mesh>().back()->material.GetColour();
  }
  // Needs a running fight. Enough points and no cool-down let the order through, and after three
  // steps the skill time has begun. The hero returned is the caster.
  battle::Hero& BeginCutIn() {
    battle::Hero& hero = *BattleObjectManager::FindHero(battle::Side::Player).front();
    battle::BattleData::Team1Data.SkillPoint = 15;
    hero.SkillCoolDownTimer = 0;
    battle::BattleRun::OrderCast(hero);
    Steps(3);
    EXPECT_TRUE(battle::SkillTime::IsRunning());
    return hero;
  }
};

TEST_F(ViewsLife, ARestartInACutInLeavesNothingDarkOrStill) {
  OpenOffline();
  // Taken before the cut-in can touch it, to compare with the haze after the restart.
  const engine::Colour haze = engine::Light::Current().haze;
  StartFight();
  const engine::Ref<VisUnit> caster = VisUnit::Of(&BeginCutIn());
  // Only the caster moves during the cut-in; the others are held and the ground is dark.
  EXPECT_GT(caster->figure->speed, 0);
  EXPECT_EQ(VisUnit::Of(BattleObjectManager::FindUnit(battle::Side::Ai).front())->figure->speed, 0);
  EXPECT_EQ(GroundTint(), Stage::Instance().darkColor);

  Manager().Restart();
  AwaitField();
  // Stays empty because the view itself is gone, even if a new hero stands in the same place.
  EXPECT_FALSE(caster);
  EXPECT_EQ(GroundTint(), engine::Colour());
  EXPECT_EQ(engine::Light::Current().haze, haze);
  const auto views = Stage::Instance().GetObject().AllBelow<VisObject>(true);
  // Counts hidden views too: one for each battle object and none left from before.
  EXPECT_EQ(views.size(), BattleObjectManager::Find(battle::ETeamSide::All).size());
  for (const VisObject* view : views) EXPECT_EQ(view->figure->speed, 1);

  Manager().StartDeinit();
  EXPECT_THAT(Stage::Instance().GetObject().AllBelow<VisObject>(true), testing::IsEmpty());
}

TEST_F(ViewsLife, ABossIsHiddenUntilTheFightAndThenShowsHisBar) {
  OpenOffline("Map/BattleMap/110");
  // Looked up anew on each call. The search includes inactive objects, without which the hidden
  // boss would not be found, and at() throws if there is none.
  const auto boss = [] { return engine::Scenes::FindAll<VisBoss>(true).at(0); };
  EXPECT_FALSE(boss()->GetObject().Active());
  StartFight();
  EXPECT_TRUE(boss()->GetHealthBar()->GetObject().Active());
  for (const VisHero3d* hero : engine::Scenes::FindAll<VisHero3d>())
    EXPECT_TRUE(hero->GetHealthBar()->GetObject().Active());
}

}  // namespace
}  // namespace battlefield
