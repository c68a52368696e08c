// Chooses the cells for the player's groups: melee in front, riders and shooters behind them, and each opposite an
// enemy that it counters. The groups choose one after another, and each takes the free cell that scores best for it.
#pragma once
#include <functional>
#include <span>
#include <vector>

#include "battle/map/prepare_grid.h"

namespace battle {

class BattleGroup;
class UnitGroup;

enum class Matchup { Even, Counters, Countered };
Matchup MatchupOf(EArmyType own, EArmyType enemy);

struct ArrangedTroop {
  static ArrangedTroop Of(const UnitGroup& group);

  EArmyType armyType;
  FVector2 direction;  // in which the troop looks for enemies
  FInt laneWidth;      // the width of the lane in which it looks
};

struct OpposingTroop {
  static std::vector<OpposingTroop> OnField();

  EArmyType armyType;
  FVector2 centre;  // decides whether a troop sees it
  FVector2 mapPos;  // its distance is measured to here
};

struct Placement {
  int troop;  // index in `troops`
  int cell;
  int score;
};

// Returns the placements in the order of choosing: melee, riders, shooters. A troop of another type, or one that finds
// no free cell, is left out. A cell is free when it is usable and has no group. `coin` decides whether a later cell
// wins a tie.
std::vector<Placement> ArrangeTroops(const BattlePrepareGrid& grid, int mapWidth, std::span<const ArrangedTroop> troops,
                                     std::span<const OpposingTroop> enemies, const std::function<bool()>& coin);

// Whom an arranged group of shooters aims at: the nearest melee group, which it counters, or else the nearest of any
// kind. Null without enemies.
const BattleGroup* TargetForShooters(const UnitGroup& shooters);
FVector2 StepAhead(const UnitGroup& group);  // the first stroke of an arranged group's path

// The first enemy whom a path touches between two of its points, and where. Null if there is none.
std::pair<const BattleGroup*, FVector2> FirstTouched(ETeamSide enemies, FVector2 from, FVector2 to);

}  // namespace battle
