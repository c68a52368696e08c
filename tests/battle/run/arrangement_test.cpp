/*
 * Runs ArrangeTroops over a table of cases and compares the full result, with the order of
 * placement and the scores. Each case gets a new grid, opens its usable cells and turns army types
 * into troops and enemies. A troop that finds no place shows up as a missing entry.
 */
#include "battle/run/arrangement.h"

#include <gmock/gmock.h>

namespace battle {
namespace {

using enum EArmyType;

struct ArrangementCase {
  const char* what;
  std::vector<EArmyType> troops;
  std::vector<std::pair<EArmyType, int>> enemies;  // army types with the ids of their cells
  std::vector<std::array<int, 3>> placed;          // troop, cell, score
  // Ids five apart lie behind one another: an enemy in cell 12 draws the melee to 22 and the
  // shooter to 27.
  std::vector<int> usable = {20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34};
  // Among equal scores, false leaves the first cell, 20, while true ends at 24.
  bool coin = false;
};

TEST(ArrangeTroops, GivesEachTroopTheCellThatScoresBest) {
  const ArrangementCase cases[] = {
      {"no enemies: melee chooses first", {Ranged, Rider, Melee}, {}, {{2, 20, 15}, {1, 25, 15}, {0, 26, 15}}},
      {.what = "the coin settles ties", .troops = {Melee}, .placed = {{0, 24, 15}}, .coin = true},
      {"shooters stand behind the melee", {Melee, Ranged}, {{Melee, 12}}, {{0, 22, 55}, {1, 27, 74}}},
      {"a second melee gets less for the same prey", {Melee, Melee}, {{Rider, 13}}, {{0, 23, 85}, {1, 28, 37}}},
      {"and so takes other prey", {Melee, Melee}, {{Rider, 11}, {Rider, 13}}, {{0, 21, 85}, {1, 23, 85}}},
      {"riders like prey in the second rank", {Rider}, {{Ranged, 11}, {Ranged, 13}, {Ranged, 8}}, {{0, 28, 75}}},
      {"shooters keep out of the riders' lane", {Ranged}, {{Rider, 10}, {Ranged, 14}}, {{0, 29, 35}}},
      {"only usable cells, and who is left over is left out", {Melee, Rider}, {{Rider, 12}}, {{0, 3, 0}}, {3}},
      {"a troop without a type is left out", {None}, {}, {}},
  };
  for (const ArrangementCase& one : cases) {
    BattlePrepareGrid grid(200, 96);
    // Cells start out disabled, so the case decides what can be chosen.
    for (const int id : one.usable) grid.Cells[id].disabled = false;
    std::vector<ArrangedTroop> troops;
    for (const auto type : one.troops) troops.push_back({type, {-1, 0}, 14});
    std::vector<OpposingTroop> enemies;
    for (const auto& [type, cell] : one.enemies)
      enemies.push_back({type, grid.Cells[cell].GroupPosition(), grid.Cells[cell].GroupPosition()});

    std::vector<std::array<int, 3>> placed;
    // A coin with a fixed answer makes ties repeatable.
    for (const Placement& placement : ArrangeTroops(grid, 200, troops, enemies, [&] { return one.coin; }))
      placed.push_back({placement.troop, placement.cell, placement.score});
    EXPECT_EQ(placed, one.placed) << one.what;
  }
}

}  // namespace
}  // namespace battle
