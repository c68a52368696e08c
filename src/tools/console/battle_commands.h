// Console commands that work on the running battle. Those that need one throw a VellCommandException without it. A
// replay only repeats the player's orders, so a battle that these commands have changed cannot be replayed.
#pragma once
#include <string>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/map/cells.h"
#include "battle/presentation.h"
#include "core/shapes.h"

namespace battlefield {
class VisBattleMap;
}

namespace tools {

struct DebugController {
  // The soldiers, or the heroes, of a group take 9999 points of damage. An unknown group does nothing.
  static void RemoveUnits(int groupId);
  static void RemoveHero(int groupId);
};

struct BattleCommands {
  using FVector2 = core::FVector2;

  static void DrawSector(const core::Sector& sector, battle::Tint color, float duration);
  static void DrawLine(FVector2 start, FVector2 end, battle::Tint color, float duration);
  static void DrawCell(battle::CellCoord coord, battle::Tint color, float duration);
  static void DrawCheckAutoAssinginBox(int groupId);  // what the group sees, in red for ten seconds

  // Both give the id of the new unit.
  static int CreateUnitLater(int rid, FVector2 mapPos, FVector2 direction, battle::ETeamSide side);
  static int CreateUnit(int rid, FVector2 mapPos, FVector2 direction, battle::ETeamSide side);
  static void PlayEffect(int recordId, FVector2 mapPos, float delay);

  // The free cells that the automatic arrangement would give to these troops of the player. Nobody is moved.
  static std::string GetAutoAssiginScoreForPlayer(const std::vector<int>& troopsId);

  static void UpdateConfigParameter();  // reads the settings files of battles again

  static void DisplayMapDebugInfo(battlefield::VisBattleMap& map);
  static void HideMapDebugInfo(battlefield::VisBattleMap& map);
};

}  // namespace tools
