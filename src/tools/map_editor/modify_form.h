// The values of the map editor's selected troop as texts, and the troop that the edited texts describe. A troop can
// lose its hero and gain one; a tower stays the tower that it is. Factors are shares of the table's value: 1 is 100 %.
#pragma once
#include <optional>
#include <string>

#include "tools/map_editor/field_checks.h"

namespace tools {

struct ModifyForm {
  std::string modTowerLevelStr, modTowerStarStr, modTowerScaleStr;
  std::string modTowerHPFactorStr, modTowerDamageFactorStr, modTowerArmorFactorStr, modTowerMagicDefFactorStr;

  std::string modUnitNumStr, modUnitTypeStr, modUnitStarStr, modUnitBreakStr, modUnitScaleStr;
  std::string modUnitHPFactorStr, modUnitDamageFactorStr, modUnitArmorFactorStr, modUnitMagicDefFactorStr;
  std::string modLevelStr;     // the hero's, or without one the soldiers'
  std::string modHeroTypeStr;  // a key name of the Heroes table; empty: no hero

  std::string modHeroStarStr, modHeroBreakStr, modEquipLevelStr, modEquipEvolveStr;
  std::string modCastSkillWeightStr, modHeroScaleStr, modHeroAuraEffectStr;
  std::string modHeroHPFactorStr, modHeroDamageFactorStr, modHeroArmorFactorStr;
  std::string modHeroMagicDamageFactorStr, modHeroMagicDefFactorStr;
  // The level and stars that were loaded, or that Prefill() has last acted on.
  int oldChangeHeroLevel = 1, oldChangeHeroStar = 1, oldChangeCharacterStar = 1;

  struct Result {
    TroopRecord troop;
    int castWeight = 1;  // of its hero
  };

  void Load(const TroopRecord& troop, std::optional<int> castWeight);
  // `old` is the troop that was loaded.
  void Prefill(const TroopRecord& old);       // updates the fields that depend on a changed level or star
  Result Read(const TroopRecord& old) const;  // throws a std::runtime_error for the first wrong field
};

}  // namespace tools
