/*
 * Checks the borders of the map, the turning of directions for the screen, the grid of the
 * preparation and the debug lines. The static helpers work with the size of the field that a test
 * has made. The two switches for drawing are global, so each test that turns one on turns it off
 * again before it checks the lines.
 */
#include "battle/map/map_helper.h"

#include <gmock/gmock.h>

#include "battle/map/debug_draw.h"
#include "battle/map/prepare_grid.h"
#include "battle/rules/battle_gizmo_config.h"
#include "battle/skills/skill_manager.h"
#include "data/tables/Skill.h"
#include "tests/battle/field.h"

namespace battle {
namespace {

TEST(MapHelper, TheBorderLinesAreOnTheMap) {
  const Field field(1, 104, 64);
  EXPECT_FALSE(MapHelper::IsOutOfMapRange(FVector2{104, 64}));
  EXPECT_TRUE(MapHelper::IsOutOfMapRange(FVector2{104 + FInt::FromRaw(1), 0}));
  EXPECT_TRUE(MapHelper::IsOutOfMapRange(CellCoord{104, 0}));
  // A point beyond a border is set one unit inside it, so x = 120 becomes 103, while a point on
  // the border stays where it is.
  EXPECT_EQ(MapHelper::ClampInMap({-3, 2.5_fi}), FVector2(1, 2.5_fi));
  EXPECT_EQ(MapHelper::ClampInMap({120, 70}), FVector2(103, 63));
  EXPECT_EQ(MapHelper::ClampInMap({0, 64}), FVector2(0, 64));
  // Rounds down and not towards zero, so -0.5 lies in cell -1.
  EXPECT_EQ(MapHelper::MapToCellCoord({-0.5_fi, 3.999_fi}), (CellCoord{-1, 3}));

  // The way ends 5 units before the border, at 99 or 5. Who is already closer stays in place, and
  // so does one without a direction.
  for (const auto [from, direction, to] : {std::array{10, 1, 99}, {100, 1, 100}, {30, -1, 5}, {4, -1, 4}, {30, 0, 30}})
    EXPECT_EQ(MapHelper::GetMapBoundaryPositionByXAxisDirection({from, 20}, {direction, 0}), FVector2(to, 20));
}

TEST(MapHelper, TurnsDirectionsForTheScreen) {
  // The sectors count up as the angle falls, and sector 4 spans the jump from pi to -pi, so 3.1
  // and -3.1 share it. Several angles lie close to a limit: -1.178 and -1.2 are on either side of
  // -3/8 pi.
  for (const auto& [radian, sector] :
       {std::pair{0.3926f, 7}, {-0.3926f, 0}, {3.1f, 4}, {-3.1f, 4}, {-1.178f, 1}, {-1.2f, 2}, {-2.748f, 3}, {2.f, 5}})
    EXPECT_EQ(MapHelper::GetDirection8(radian), sector) << radian;
  EXPECT_FLOAT_EQ(MapHelper::MapDirectionToWorldEulerAngle({0, 1}).y, -90);
  EXPECT_NEAR(MapHelper::MapRadiaToWorldEulerAngle(0), 5.8195, 1e-3);
  EXPECT_NEAR(MapHelper::MapRadiaToWorldEulerAngle(FInt::PIOver2), 0.4636, 1e-3);
}

TEST(BattlePrepareGrid, LiesInTheMiddleOfTheMap) {
  EXPECT_EQ(BattlePrepareGrid(112, 80).Cells.at(7).GroupPosition(), FVector2(22, 40));
  BattlePrepareGrid grid(141, 85);
  EXPECT_EQ(grid.GetGridCell({13.999_fi, 2}), nullptr);
  EXPECT_EQ(grid.GetGridCell({14, 2})->id, 0);
  EXPECT_EQ(grid.GetGridCell({125.5_fi, 81.5_fi})->id, 34);
}

TEST(DebugDraw, OutlinesOnlyWhenSwitchedOn) {
  const Field field;
  const core::Sector sector({10, 10}, 4, FInt::PI, {0, -1});
  DebugDraw::DrawSector(sector, {}, 2);
  EXPECT_TRUE(field.Cues<cue::DebugLine>().empty());
  DebugDraw::enabled = true;
  DebugDraw::DrawSector(sector, {}, 2);
  // Must come before the ASSERT below, which leaves the test when it fails and would leave the
  // drawing on for others.
  DebugDraw::enabled = false;

  const auto lines = field.Cues<cue::DebugLine>();
  ASSERT_EQ(lines.size(), 37u);
  EXPECT_EQ(lines.back().end, sector.Center);
  // The arc begins at (6, 10), and 18 lines later it is a quarter turn further at (10, 6), so each
  // line covers 5 degrees.
  EXPECT_LT((lines[0].end - FVector2{6, 10}).Magnitude(), FInt::_0_0_1);
  EXPECT_LT((lines[18].end - FVector2{10, 6}).Magnitude(), FInt::_0_0_1);
}

TEST(DebugDraw, AStrikeShowsItsSectorWhileADrawingOfTheSettingsIsOn) {
  Field field;
  Hero& hero = field.AddHero(Side::Player, Field::AnyHero, {80, 48});
  // This switch is enough by itself: DebugDraw::enabled is not set here, and the strike still
  // gives the 37 lines of one sector.
  BattleGizmoConfig::DrawUnitsGizmo = true;
  SkillManager::CreateSkill(data::ERId::SKILL_SHOCK_WAVE, hero);
  field.Step(25);
  BattleGizmoConfig::DrawUnitsGizmo = false;
  EXPECT_EQ(field.Cues<cue::DebugLine>().size(), 37u);
}

}  // namespace
}  // namespace battle
