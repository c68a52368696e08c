// What the playground's creating clicks and commands make. The values last as long as the program.
#pragma once
#include <string>

#include "battle/setup/battle_troop.h"

namespace tools {

enum class AiPlaygroupndCreateMode { Group, Hero };  // troops alone, or a hero with them

struct AiTestUISettings {
  static inline AiPlaygroupndCreateMode createMode = AiPlaygroupndCreateMode::Hero;
  static inline battle::ETeamSide teamSide = battle::ETeamSide::Team1;
  static inline int heroType = 100;     // of the Heroes table
  static inline int groupUnitType = 1;  // of the Characters table
  static inline int groupUnitNum = 20;
  static inline battle::EFormationType formationType = battle::EFormationType::Square;
  // The action of a new group, and the one that "Change Action" sets (group_actions.h).
  static inline std::string groupAction = "UnitGroupDebugAction", groupChangeAction = "GroupBattle";

  static battle::BattleTroopParam GetUnitGroupData();
  static battle::BattleTroopParam GetHeroGroupData();
  static battle::BattleTroopParam GetDefaultUnitGroupData();  // as many soldiers as fit into 40 units of housing space

  static void DrawGUI();
};

}  // namespace tools
