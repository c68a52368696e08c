#include "battlefield/hud/heroes/lineup_rules.h"
#include "battlefield/hud/prepare/battle_hint.h"
#include "data/tables/Skill.h"
#include "engine/run/places.h"
#include "engine/widgets/interface.h"
#include "tests/battlefield/hud/hud_test.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {
namespace {

class HeroMenu : public HudTest {
 protected:
  // The troop ids in the places that are shown; 0 for an empty place.
  static std::vector<int> Dock() {
    std::vector<int> ids;
    for (const auto& place : Menu().fightingHeroes)
      if (IsShown(*place)) ids.push_back(place->data ? place->data->Id : 0);
    return ids;
  }
  static std::vector<int> OnTheField() {
    std::vector<int> ids;
    for (const auto& troop : BattleRun::Map().GetFightingHeroes()) ids.push_back(troop.Id);
    return ids;
  }
};
using testing::ElementsAre;

TEST_F(HeroMenu, ListsByBreaksThenLevelThenStarsThenId) {
  const auto troop = [](int id, int breaks, int level, int stars) {
    battle::BattleTroopData data{.Id = id};
    battle::BattleHeroParam& hero = data.Param.HeroParam.emplace();
    std::tie(hero.RId, hero.BreakCount, hero.Level, hero.Stars) = std::tuple(id, breaks, level, stars);
    return data;
  };
  std::vector<int> ids;
  for (const auto& listed : InMenuOrder(
           {troop(1, 0, 9, 1), troop(2, 0, 9, 1), troop(3, 1, 1, 1), {.Id = 4}, troop(5, 0, 8, 8), troop(6, 0, 9, 2)}))
    ids.push_back(listed.Id);
  EXPECT_THAT(ids, ElementsAre(3, 6, 2, 1, 5));
}

TEST_F(HeroMenu, TapsKeepDockListAndFieldInStep) {
  Own(45);
  OpenLevel({.LevelId = 104}, R"([{"rule": "GroupMaxNumberRule", "side": "Player", "factor": 3}])");
  OpenMenu();
  EXPECT_EQ(Menu().libHeroes.size(), heroes.size());
  EmptyTheDock();
  for (int i = 0; i < 4; ++i) Choose(Entry(heroes[i]));
  EXPECT_THAT(Dock(), ElementsAre(heroes[0], heroes[1], heroes[2]));
  EXPECT_TRUE(Reads(Str(LOC_FULL_CORPS)));
  EXPECT_FALSE(Entry(heroes[3]).IsChecked());

  Choose(Entry(heroes[2]));
  Choose(*Menu().fightingHeroes[0]);
  EXPECT_FALSE(Entry(heroes[0]).IsChecked());
  Choose(Entry(heroes[2]));
  EXPECT_THAT(Dock(), ElementsAre(heroes[2], heroes[1], 0)) << "he takes the first free place";
  EXPECT_THAT(OnTheField(), testing::UnorderedElementsAre(heroes[1], heroes[2]));
  EXPECT_EQ(Prepare().labelHeroNum->text, "2/3");

  Menu().Close();
  Choose(Entry(heroes[0]));
  OpenMenu();
  EXPECT_THAT(Dock(), ElementsAre(heroes[2], heroes[1], 0)) << "a closing menu takes no taps";
}

TEST_F(HeroMenu, ARuleRefusesWithItsText) {
  Own(45);
  OpenLevel({.LevelId = 104}, R"([{"rule": "OnlyOneArmyOnBattleRule", "side": "Player", "army": 4}])");
  OpenMenu();
  EmptyTheDock();
  ASSERT_EQ(Entry(heroes[0]).data.Param.ArmyType, battle::EArmyType::Melee);
  Choose(Entry(heroes[0]));
  EXPECT_THAT(OnTheField(), testing::IsEmpty());
  EXPECT_TRUE(Reads(Str(LOC_ONLY_KNIGHT_ON)));
}

TEST_F(HeroMenu, ACrusadeShowsLossesAndKeepsOutTheDeadAndTheYoung) {
  Own(6);
  GameData::AddHero({.id = heroes[5], .lv = 19, .evl = 1});
  OpenCrusade();
  OpenMenu();
  EXPECT_NEAR(Menu().fightingHeroes[0]->heroHp->Value(), 0.75, 0.01);
  auto& dead = dynamic_cast<WidgetBattleHeroList2&>(Entry(heroes[1]));
  auto& young = dynamic_cast<WidgetBattleHeroList2&>(Entry(heroes[5]));
  EXPECT_EQ(dead.characterNum->text, "x0");
  EXPECT_TRUE(dead.deadObject->Active() && dead.IsDisable());
  EXPECT_TRUE(young.levelRequiredObject->Active() && young.IsDisable());

  Choose(dead);
  Choose(young);
  EXPECT_THAT(OnTheField(), ElementsAre(heroes[0]));
}

TEST_F(HeroMenu, TheGuildTowerOpensItAndTakesEachHeroOnce) {
  Own(6);
  OpenGuildTower();
  ASSERT_TRUE(Menu().IsOpen());
  const auto owner = [](int id) { return dynamic_cast<WidgetBattleHeroList2&>(Entry(id)).playerName->text; };
  EXPECT_EQ(owner(250), "Bartholomew the Bold");
  EXPECT_EQ(owner(420), "");

  Choose(Entry(250));
  Choose(Entry(101));
  EXPECT_TRUE(Reads(Str(LOC_PAN_GUILD_BATTLE_CANT_ASSIGN_SAME_HERO)));
  EXPECT_THAT(OnTheField(), ElementsAre(250));
}

TEST_F(HeroMenu, TheGuildTowerTakesNoTapBeforeItOpens) {
  Own(6);
  OpenGuildTower();
  Manager().Restart();
  Steps(25);
  EXPECT_TRUE(engine::InputLock::Locked());
  EXPECT_FALSE(Menu().IsOpen());
  Steps(15);
  EXPECT_FALSE(engine::InputLock::Locked());
  EXPECT_TRUE(Menu().IsOpen());
}

TEST_F(HeroMenu, AHeldRowTellsOfTheSkillAtItsLevel) {
  Own(6);
  OpenLevel({.LevelId = 104});
  OpenMenu();
  WidgetBattleHeroList& entry = Entry(heroes[2]);
  battle::BattleHeroParam& hero = *entry.data.Param.HeroParam;
  hero.SkillLevel = 3;
  entry.Get<engine::Listener>()->tooltip.Raise(true);
  EXPECT_TRUE(Reads(Str(data::SkillCsvData::DesKeyFromArray(hero.SkillRId, 2))));
  entry.Get<engine::Listener>()->tooltip.Raise(false);
  EXPECT_FALSE(engine::Scenes::Find("heroTooltip"));
}

TEST_F(HeroMenu, APressBesideItOrEscapeClosesItAndBringsTheCameraBack) {
  Own(6);
  OpenLevel({.LevelId = 104});
  ui::CameraHandler& camera = *ui::CameraHandler::Current;
  const engine::Vec3 place = camera.TargetPosition;
  const float distance = camera.Distance();
  Tap("btnChangeHero");
  Pass(0.7f);
  EXPECT_GT(camera.Distance(), distance);

  Touch({300, 500});
  EXPECT_FALSE(Menu().IsOpen());
  OpenMenu();
  EXPECT_TRUE(IsShown(Menu())) << "the move back that it has cut short does not hide it";

  Touch({300, 500});
  Pass(0.2f);
  EXPECT_TRUE(engine::Places::Touchable("btnStartBattle")) << "while the camera is still on its way";
  OpenMenu();
  HitEscape();
  EXPECT_FALSE(IsShown(Menu()));
  EXPECT_TRUE(camera.UseRestrictionArea());
  EXPECT_NEAR(camera.Distance(), distance, 0.01);
  EXPECT_LT(glm::distance(camera.TargetPosition, place), 0.01);
}

TEST_F(HeroMenu, OpenedDuringTheDiveItKeepsTheCameraAndHidesTheHint) {
  Own(6);
  OpenLevel({.LevelId = 103});
  OpenMenu();
  const engine::Vec3 place = ui::CameraHandler::Current->TargetPosition;

  Manager().Restart();
  ASSERT_TRUE(Until([] { return IsShown(Prepare()); }));
  ASSERT_FALSE(Gui().battleHint) << "the camera is still on its way";
  OpenMenu();
  Pass(1.5f);
  EXPECT_LT(glm::distance(ui::CameraHandler::Current->TargetPosition, place), 0.01);
  ASSERT_TRUE(Gui().battleHint);
  EXPECT_FALSE(IsShown(*Gui().battleHint));
  Menu().Close();
  EXPECT_TRUE(IsShown(*Gui().battleHint));
}

}  // namespace
}  // namespace battlefield
