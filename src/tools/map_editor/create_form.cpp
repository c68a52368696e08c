#include "tools/map_editor/create_form.h"

#include <algorithm>

#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"
#include "engine/base/log.h"
#include "state/heroes/hero_data.h"

namespace tools {
namespace {

using checks::Integer;
using checks::Require;
using data::HeroesCsvData;

bool IsStar(int star) { return star >= 1 && star <= checks::MaxStar; }

// The housing space that a hero of so many stars commands.
int PopulationOf(int heroId, int star) {
  const int evolveId = HeroesCsvData::EvolveId(heroId);
  return evolveId != 0 ? data::HeroEvolveCsvData::CharacterPopulationFromArray(evolveId, star - 1)
                       : state::HeroData::CHARACTER_COUNT.at(star - 1);
}

TroopRecord ReadHeroAndLevel(const CreateForm& form) {
  Require(HeroesCsvData::IdRecordValue.contains(form.heroIdStr), "Can not find hero id " + form.heroIdStr);
  return {.HeroType = HeroesCsvData::IdRecordValue.at(form.heroIdStr),
          .HeroLevel = checks::Level(form.heroLevelStr, "Hero")};
}

void RequireNewHero(const TroopRecord& troop, std::span<const int> heroesOnMap) {
  Require(std::ranges::count(heroesOnMap, troop.HeroType) == 0,
          "Can Not Create Group Which Hero That Have Already Existed");
}

void ReadBreakAndEquipment(const CreateForm& form, TroopRecord& troop) {
  troop.HeroBreak = checks::HeroBreak(form.heroBreakStr, troop.HeroLevel, "Max hero break count is ");
  checks::Equipment(troop, form.heroEquipmentLevelStr, form.heroEquipmentEvolveStr);
}

int ReadTypedKind(const CreateForm& form) {
  const int kind = Integer(form.characterTypeStr, "Input Override Character Type is Invaild Integer Number");
  checks::CharacterExists(kind);
  return kind;
}

void House(TroopRecord& troop, int housingSpace) {
  troop.CharacterNum = CountFor(housingSpace, troop.CharacterType);
  Require(troop.CharacterNum >= 1 && troop.CharacterNum <= checks::MaxCount,
          fmt::format("Character Number Is Invaild Number: {}", troop.CharacterNum));
}

TroopRecord ReadHeroWindow(const CreateForm& form, std::span<const int> heroesOnMap) {
  TroopRecord troop = ReadHeroAndLevel(form);
  RequireNewHero(troop, heroesOnMap);
  troop.HeroStar = checks::HeroStar(form.heroStarStr);
  ReadBreakAndEquipment(form, troop);
  return troop;
}

TroopRecord ReadTroopWindow(const CreateForm& form, std::span<const int> heroesOnMap) {
  TroopRecord troop = ReadHeroAndLevel(form);
  troop.CharacterType = HeroesCsvData::CharacterType(troop.HeroType);
  if (form.isOverrideCharacterType) {
    troop.CharacterType = ReadTypedKind(form);
    checks::HeroCanLead(troop.CharacterType);
    engine::Log::Info("Character Type: {}", troop.CharacterType);
  }
  troop.HeroStar = checks::HeroStar(form.heroStarStr);
  House(troop, form.isOverrideCharacterHousingSpace
                   ? Integer(form.characterHousingSpaceStr, "Input Override Housing Space is Invaild Integer Number")
                   : PopulationOf(troop.HeroType, troop.HeroStar));
  RequireNewHero(troop, heroesOnMap);
  ReadBreakAndEquipment(form, troop);
  return troop;
}

TroopRecord ReadTowerWindow(const CreateForm& form) {
  const auto& towers = data::TowersCsvData::IdRecordValue;
  Require(towers.contains(form.towerIdStr) && towers.at(form.towerIdStr) >= 1, "Tower Id is Invaild");
  TroopRecord troop = {.TowerType = towers.at(form.towerIdStr)};
  troop.TowerStar = Integer(form.towerStarStr, "Tower Star is Invaild");
  Require(IsStar(troop.TowerStar), fmt::format("tower star value is invaild: {}", troop.TowerStar));
  troop.TowerLevel = checks::Level(form.towerLevelStr, "Tower");
  return troop;
}

TroopRecord ReadCharacterWindow(const CreateForm& form) {
  TroopRecord troop = {.CharacterType = ReadTypedKind(form)};
  House(troop, Integer(form.characterHousingSpaceStr, "Input Housing Space is Invaild Integer Number"));
  troop.CharacterLevel = checks::Level(form.characterLevelStr, "Character");
  troop.CharacterStar = Integer(form.characterStarStr, "character star number is invaild");
  Require(IsStar(troop.CharacterStar), fmt::format("character star value is invaild: {}", troop.CharacterStar));

  const std::string badBreak = "character break number is invaild";
  const int maxBreak = GetMaxBreakCount(troop.CharacterLevel);
  troop.CharacterBreak = Integer(form.characterBreakStr, badBreak);
  Require(troop.CharacterBreak >= 0 && troop.CharacterBreak <= 9, badBreak);
  Require(troop.CharacterBreak <= maxBreak, fmt::format("Max break can only reach to {}", maxBreak));
  return troop;
}

}  // namespace

void CreateForm::Prefill(CreateWnd window) {
  if ((window == CreateWnd::Hero || window == CreateWnd::Troop) && TakeChange(heroLevelStr, oldHeroLevel))
    PrefillForLevel(oldHeroLevel, heroEquipmentLevelStr, heroEquipmentEvolveStr, heroBreakStr);
  if (window == CreateWnd::Troop && TakeChange(heroStarStr, oldHeroStar) && IsStar(oldHeroStar) &&
      HeroesCsvData::IdRecordValue.contains(heroIdStr))
    characterHousingSpaceStr = std::to_string(PopulationOf(HeroesCsvData::IdRecordValue.at(heroIdStr), oldHeroStar));

  if (window != CreateWnd::Character) return;
  if (TakeChange(characterLevelStr, oldCharacterLevel) && oldCharacterLevel > 0)
    characterBreakStr = std::to_string(GetMaxBreakCount(oldCharacterLevel));
  if (TakeChange(characterStarStr, oldCharacterStar) && IsStar(oldCharacterStar))
    characterHousingSpaceStr = std::to_string(state::HeroData::CHARACTER_COUNT.at(oldCharacterStar - 1));
}

TroopRecord CreateForm::Read(CreateWnd window, std::span<const int> heroesOnMap) const {
  if (window == CreateWnd::Hero) return ReadHeroWindow(*this, heroesOnMap);
  if (window == CreateWnd::Troop) return ReadTroopWindow(*this, heroesOnMap);
  return window == CreateWnd::Tower ? ReadTowerWindow(*this) : ReadCharacterWindow(*this);
}

}  // namespace tools
