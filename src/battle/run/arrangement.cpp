/*
 * Scores the free cells of the preparation grid for one troop after another and gives each its
 * best. ArrangeTroops() uses a single Arrangement for all troops, because its record of taken
 * cells and faced enemies lets earlier choices change later scores. The grid is only read: the
 * result is a list of placements, which the caller has to carry out. The functions at the end
 * choose a target for shooters and find the enemy that a path runs into.
 */
#include "battle/run/arrangement.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "battle/core/battle_helper.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_settings.h"
#include "core/shapes.h"

namespace battle {
namespace {

using GridCell = BattlePrepareGrid::Cell;

constexpr int GridRows = MapSettings::PrepareGridNumY;

// Cell ids run column by column, so the id divided by the rows gives the column. Columns 0 to 3
// score nothing. The tables cover columns 4 to 6, so an id must stay below seven times GridRows.
int ColumnScore(EArmyType type, int cellId) {
  constexpr int FrontColumn = 4;
  constexpr int Melee[] = {15, 7, 0}, Rider[] = {7, 15, 0}, Ranged[] = {0, 15, 7};
  const int rank = cellId / GridRows - FrontColumn;
  if (rank < 0) return 0;
  return (type == EArmyType::Melee ? Melee : type == EArmyType::Rider ? Rider : Ranged)[rank];
}

class Arrangement {
 public:
  // Without an enemy in the lane, target is null and sqrDistance means nothing.
  struct Choice {
    int cell;
    int score;
    const OpposingTroop* target = nullptr;  // the nearest enemy in its lane
    FInt sqrDistance;
  };

  Arrangement(const BattlePrepareGrid& grid, int mapWidth, std::span<const OpposingTroop> enemies)
      : mGrid(grid), mMapWidth(mapWidth), mEnemies(enemies) {}

  std::optional<Choice> Place(const ArrangedTroop& troop, const std::function<bool()>& coin) {
    std::vector<Choice> choices;
    for (const GridCell& cell : mGrid.Cells)
      if (!cell.disabled && !cell.group && !mTaken.contains(cell.id)) choices.push_back(Score(troop, cell));
    // The bonus compares cells with one another, so it has to wait until all are scored and come
    // before the best is picked.
    if (troop.armyType == EArmyType::Melee) RewardNearestCells(choices);

    std::optional<Choice> best;
    // The coin is tossed only on a tie with the best so far. With three equal cells and a fair
    // coin, the last one wins half the time and the first two a quarter each.
    for (const Choice& choice : choices)
      if (!best || choice.score > best->score || (choice.score == best->score && coin())) best = choice;
    if (!best) return {};
    mTaken[best->cell] = troop.armyType;
    // The target may be null here. That does no harm, since Score() looks up only enemies that it
    // has found in a lane.
    mFaced.emplace(best->target, troop.armyType);
    return best;
  }

 private:
  Choice Score(const ArrangedTroop& troop, const GridCell& cell) const {
    const FVector2 place = cell.GroupPosition();
    const core::Box2D lane(place, troop.direction, mMapWidth, troop.laneWidth);
    const auto sqrDistance = [&](const OpposingTroop* enemy) { return (enemy->mapPos - place).SqrMagnitude(); };
    std::vector<const OpposingTroop*> ahead;
    for (const OpposingTroop& enemy : mEnemies)
      if (lane.IsIntersect(enemy.centre)) ahead.push_back(&enemy);
    // From here on, ahead[0] is the nearest enemy and ahead[1] the second. Enemies at the same
    // distance keep their order in mEnemies.
    std::ranges::stable_sort(ahead, {}, sqrDistance);

    const EArmyType type = troop.armyType;
    int score = ColumnScore(type, cell.id);
    if (ahead.empty()) return {cell.id, score};
    // Shooters may all aim at one enemy; the others had better each take their own.
    const bool isFaced = type != EArmyType::Ranged && mFaced.contains({ahead[0], type});
    const Matchup matchup = MatchupOf(type, ahead[0]->armyType);
    // A rider in column 5 gets 15 + 50 = 65 against an enemy it counters, but 15 + 10 = 25 if
    // another rider already faces that enemy. An even match that is still unfaced then wins with
    // 15 + 20 = 35.
    if (matchup == Matchup::Counters) score += isFaced ? 10 : 50;
    if (matchup == Matchup::Even && !isFaced) score += 20;
    const bool countersSecond = ahead.size() > 1 && MatchupOf(type, ahead[1]->armyType) == Matchup::Counters;
    if (type != EArmyType::Melee && countersSecond) score += 10;
    // The id less one column is the same row, one column nearer the front. Only melee troops
    // placed in this run count as cover, which is why they choose first. Cover lifts column 6 to 7
    // + 9 = 16, just above the 15 of an uncovered cell in column 5.
    const auto inFront = mTaken.find(cell.id - GridRows);
    if (type == EArmyType::Ranged && inFront != mTaken.end() && inFront->second == EArmyType::Melee) score += 9;
    return {cell.id, score, ahead[0], sqrDistance(ahead[0])};
  }

  // Of the cells that face an enemy, the first of the nearest gets a bonus.
  static void RewardNearestCells(std::vector<Choice>& choices) {
    // Holds pointers into `choices`, so the vector must not grow while they are in use. A cell has
    // one target at most and thus gets the bonus at most once.
    std::map<const OpposingTroop*, Choice*> nearest;
    for (Choice& choice : choices) {
      if (!choice.target) continue;
      Choice*& holder = nearest[choice.target];
      if (!holder || choice.sqrDistance < holder->sqrDistance) holder = &choice;
    }
    for (const auto& [enemy, choice] : nearest) choice->score += 20;
  }

  const BattlePrepareGrid& mGrid;
  int mMapWidth;
  // The targets and the keys of mFaced are addresses in this span, so the enemies must stay in
  // place as long as the arrangement is used.
  std::span<const OpposingTroop> mEnemies;
  std::map<int, EArmyType> mTaken;                              // by cell
  std::set<std::pair<const OpposingTroop*, EArmyType>> mFaced;  // an enemy, and a type that stands opposite
};

}  // namespace

Matchup MatchupOf(EArmyType own, EArmyType enemy) {
  if (BattleHelper::IsPerferredArmyType(own, enemy)) return Matchup::Counters;
  return BattleHelper::IsPerferredArmyType(enemy, own) ? Matchup::Countered : Matchup::Even;
}

ArrangedTroop ArrangedTroop::Of(const UnitGroup& group) {
  return {group.ArmyType, group.FOV.Direction(), group.FOV.Radius * group.FOV.CosHalfTheta() * 2};
}

std::vector<OpposingTroop> OpposingTroop::OnField() {
  std::vector<OpposingTroop> enemies;
  for (const BattleGroup* enemy : BattleGroupManager::Find(Side::Ai))
    enemies.push_back({enemy->ArmyType, enemy->Center, enemy->MapPos()});
  return enemies;
}

std::vector<Placement> ArrangeTroops(const BattlePrepareGrid& grid, int mapWidth, std::span<const ArrangedTroop> troops,
                                     std::span<const OpposingTroop> enemies, const std::function<bool()>& coin) {
  Arrangement arrangement(grid, mapWidth, enemies);
  std::vector<Placement> placements;
  // Within a type, the troops choose in the order of `troops`, so an earlier one has the wider
  // choice.
  for (const EArmyType type : {EArmyType::Melee, EArmyType::Rider, EArmyType::Ranged}) {
    for (int index = 0; index < std::ssize(troops); ++index) {
      if (troops[index].armyType != type) continue;
      if (const auto choice = arrangement.Place(troops[index], coin))
        placements.push_back({index, choice->cell, choice->score});
    }
  }
  return placements;
}

const BattleGroup* TargetForShooters(const UnitGroup& shooters) {
  const std::vector<BattleGroup*>& enemies = BattleGroupManager::Find(Side::Ai);
  // In the pair, false sorts before true, so a distant melee group still comes before a near group
  // of another type. Distance decides only between groups that are alike in this.
  const auto best = std::ranges::min_element(enemies, {}, [&](const BattleGroup* enemy) {
    return std::pair(enemy->ArmyType != EArmyType::Melee, (enemy->MapPos() - shooters.MapPos()).SqrMagnitude());
  });
  return best != enemies.end() ? *best : nullptr;
}

// Only the sign of X counts: the stroke is 20 to the right or to the left, and an X of 0 goes
// left.
FVector2 StepAhead(const UnitGroup& group) { return {group.StartDirection.X > 0 ? 20 : -20, 0}; }

std::pair<const BattleGroup*, FVector2> FirstTouched(ETeamSide enemies, FVector2 from, FVector2 to) {
  std::pair<const BattleGroup*, FVector2> first;
  FInt nearest = FInt::Max;
  for (const BattleGroup* enemy : BattleGroupManager::Find(enemies)) {
    // The first stroke of a path is not tested, so the next one may begin inside an enemy.
    const core::Box2D box = enemy->TouchBox();
    // A start inside the box counts as touched at the start itself, at distance 0, which no other
    // enemy can undercut.
    for (const FVector2 point : box.IsIntersect(from) ? std::vector{from} : box.Intersect(from, to)) {
      const FInt distance = (point - from).SqrMagnitude();
      if (distance > nearest) continue;
      nearest = distance;
      first = {enemy, point};
    }
  }
  return first;
}

}  // namespace battle
