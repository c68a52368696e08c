// The fields of the map editor's four create windows, as the designer has typed them, and the troop that they describe.
#pragma once
#include <span>
#include <string>

#include "tools/map_editor/field_checks.h"

namespace tools {

// A hero alone, soldiers alone, a tower, and a hero with soldiers.
enum class CreateWnd { None, Hero, Character, Tower, Troop };

struct CreateForm {
  std::string heroIdStr = "HERO_BAREN", heroLevelStr = "1", heroStarStr = "3", heroBreakStr = "1";
  std::string heroEquipmentLevelStr = "1", heroEquipmentEvolveStr = "0";
  bool isOverrideCharacterType = false, isOverrideCharacterHousingSpace = false;
  std::string characterTypeStr = "1", characterHousingSpaceStr = "24";
  std::string characterLevelStr = "1", characterStarStr = "3", characterBreakStr = "1";
  std::string towerIdStr = "TOWER_ARROW", towerLevelStr = "1", towerStarStr = "3";
  // The levels and stars that Prefill() has last acted on.
  int oldHeroLevel = 1, oldHeroStar = 3, oldCharacterLevel = 1, oldCharacterStar = 3;

  // After a level or a star of that window has changed, fills in the fields that depend on it.
  void Prefill(CreateWnd window);
  // Throws a std::runtime_error for the first wrong field. Each window checks its fields in its own order. No hero may
  // stand on the map twice.
  TroopRecord Read(CreateWnd window, std::span<const int> heroesOnMap) const;
};

}  // namespace tools
