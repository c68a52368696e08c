// The tower's rules and panels without a server, and the samples of its screen.
#include "data/tables/Boss.h"
#include "data/tables/Buy.h"
#include "data/tables/Heroes.h"
#include "data/tables/TeamTournamen.h"
#include "data/tables/Towers.h"
#include "features/guild/tower/tower_step.h"
#include "features/guild/tower/view_guild_crusade_tower.h"
#include "proto/guild_team.sproto.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using state::GameData;
using TowerTour = state::wire::GuildBattleInfo;

TowerTour RolledTour(int tour, int point, std::vector<int> buffs, std::vector<int> debuffs) {
  TowerTour info{.tour = tour, .point = point};
  for (const int index : buffs) info.buff.push_back(proto::Make(state::wire::GuildBattleBuffInfo{.index = index}));
  for (const int index : debuffs) info.debuff.push_back(proto::Make(state::wire::GuildBattleBuffInfo{.index = index}));
  return info;
}

void ShowTowerSample(ViewGuildCrusadeTower& view, const TowerTour& tour) {
  auto& my = *GameData::GetGuildCurrentTeamData().MyselfInfo;
  my.stars = 117;
  my.lastTeamStars = 360;
  my.canCleanOut = tour.tour < 20;
  my.cleanOutTour = 19;
  GameData::Player.Gold = GameData::Player.Gem = 9'999'999;
  engine::Object& scene = engine::Templates::Make("Scenes/GuildCrusadeTower", nullptr);
  view.afterClose.Add(&scene, [&scene] { scene.Destroy(); });
  view.SetInfo(*scene.GetBelow<GuildCrusadeTowerMgr>(), tour);
}

SAMPLE(ViewGuildCrusadeTower, Tenth) { ShowTowerSample(view, RolledTour(10, 6, {27, 1}, {2, 9})); }
SAMPLE(ViewGuildCrusadeTower, Top) { ShowTowerSample(view, {.tour = state::GuildTeamData::MaxTour()}); }
SAMPLE(ViewGuildCrusadeTower, Rules) {
  ShowTowerSample(view, RolledTour(1, 12, {3, 4, 5, 6}, {}));
  view.towerRules->Show();
}

struct TowerRules : ui::PictureTest {
  TowerRules() { GameData::Init(); }
};

TEST_F(TowerRules, APointOutsideTheTableIsTheWorstFate) {
  for (const auto [point, kind] : {std::pair{-1, 3}, {0, 3}, {2, 3}, {7, 2}, {8, 1}, {12, 0}, {13, 3}})
    EXPECT_EQ(TowerFate::KindOf(point), kind) << point;
}

TEST_F(TowerRules, TheTourTellsWhatComesNext) {
  using enum TowerStep;
  const int top = state::GuildTeamData::MaxTour();
  const std::tuple<int, int, int, TowerStep> tours[] = {{1, 0, 0, Climb},  {7, 9, 0, Fight},  {7, 9, 1, Fight},
                                                        {7, 0, 1, Box},    {8, 0, -1, Retry}, {top, 0, 0, Top},
                                                        {top, 0, -1, Top}, {top, 0, 1, Box}};
  for (const auto& [tour, point, box, next] : tours)
    EXPECT_EQ(NextStep({.tour = tour, .point = point, .rewardBox = box}), next) << tour << " " << point << " " << box;
}

TEST_F(TowerRules, AnUnknownBuffCostsOnlyItsLine) {
  ExpectError("99");  // the index, counted from 0 and from 1
  const auto lines = TowerBuffLines(RolledTour(1, 7, {999, 1}, {1}));
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_TRUE(lines[0].isBuff);
  EXPECT_FALSE(lines[1].isBuff);
}

TEST_F(TowerRules, EveryKindOfEnemyHasAFigure) {
  std::vector<int> ids;
  for (const auto& [tour, row] : data::TeamTournamenCsvData::Data) ids.push_back(TowerEnemyOf({.tour = tour}));
  for (const auto& [id, row] : data::HeroesCsvData::Data) ids.push_back(id);
  for (const auto& [id, row] : data::BossCsvData::Data) ids.push_back(id);
  for (const auto& [id, row] : data::TowersCsvData::Data) ids.push_back(id);
  for (const int id : ids) EXPECT_NO_THROW(engine::ModelData::Load(TowerModelOf(id))) << id;
  EXPECT_EQ(TowerEnemyOf({.tour = 1, .enemyId = 10001}), data::TeamTournamenCsvData::At(1).EnemyModel);
  EXPECT_EQ(TowerEnemyOf({.tour = 999, .enemyId = 10001}), 10001);
}

TEST_F(TowerRules, TheStripStopsOnTheFateAtAnyFrameRate) {
  auto& strip = engine::Templates::Make<WidgetGuildTowerFateStrip>("View/GuildTower/FateStrip", nullptr);
  for (const float frame : {0.016f, 0.33f})
    for (const int kind : {3, 3, 0, 2, 1}) {
      const engine::RoutineRef roll = strip.Run(strip.Roll(kind, {}));
      for (float time = 0; time < 3; time += frame) engine::Engine::Step(frame);
      ASSERT_TRUE(roll.Completed());
      const auto atMark = [](const auto& cell) { return std::abs(cell->GetObject().Position().x) < 0.01f; };
      const auto cell = std::ranges::find_if(strip.cells, atMark);
      ASSERT_NE(cell, strip.cells.end());
      EXPECT_EQ((*cell)->name, TowerFate::Of(kind).icon);
    }
}

TEST_F(TowerRules, TheProgressShowsThePlaceWithinTenTours) {
  auto& progress = engine::Templates::Make<WidgetGuildTowerTourProgress>("View/GuildTower/TourProgress", nullptr);
  const auto shown = [&](int tour) {  // the first letters of the colours, a * after the lit one, a ! for the reward
    progress.SetInfo(tour);
    std::string text;
    for (size_t i = 0; i < progress.points.size(); ++i)
      text += progress.points[i]->name.substr(16, 1) + (progress.lights[i]->ActiveSelf() ? "*" : "");
    return text + (progress.treasureLight->ActiveSelf() ? "T" : "") + (progress.reward->ActiveSelf() ? "!" : "");
  };
  GameData::GetGuildCurrentTeamData().MyselfInfo->maxTourId = 10;
  EXPECT_EQ(shown(1), "B*BBBRBBBB");
  EXPECT_EQ(shown(17), "GGGGGGB*BB");
  EXPECT_EQ(shown(10), "GGGGGGGGGT");
  progress.HideReward();
  EXPECT_EQ(shown(20), "GGGGGGGGGT");
  EXPECT_EQ(shown(20), "GGGGGGGGGT!");
}

}  // namespace
}  // namespace features
