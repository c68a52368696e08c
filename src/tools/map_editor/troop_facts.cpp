/*
 * Derives from a troop what the editor writes and shows: a cleaned record, its fight power, a
 * title, its level and a block of values. A type of 0 means that the tower, hero or soldiers are
 * absent, and a tower takes precedence over the other two. AsWritten brings a record into its
 * regular form, and FightPowerOf uses it so that soldiers count with their hero's level, star and
 * break. InfoOf works on the battle's finished parameters instead of the record.
 */
#include "tools/map_editor/troop_facts.h"

#include "battle/setup/troop_builders.h"
#include "data/tables/Boss.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"
#include "state/heroes/character_data.h"
#include "state/heroes/fight_power.h"
#include "state/heroes/hero_data.h"

namespace tools {
namespace {

// Resets the hero to neutral values: level and star start at 1, and a factor of 100 leaves the
// table's value unchanged.
void ClearHero(TroopRecord& troop) {
  troop.HeroType = troop.HeroBreak = troop.HeroAuraEffect = 0;
  troop.HeroLevel = troop.HeroStar = 1;
  Equip(troop, 1, 0);
  troop.HeroScaleFactor = troop.HeroHpFactor = troop.HeroDamageFactor = troop.HeroArmorFactor = 100;
  troop.HeroMagicFactor = troop.HeroMagicDefFactor = 100;
}

void ClearSoldiers(TroopRecord& troop) {
  troop.CharacterType = troop.CharacterNum = troop.CharacterBreak = 0;
  troop.CharacterLevel = troop.CharacterStar = 1;
  troop.CharacterScaleFactor = troop.CharacterHpFactor = troop.CharacterDamageFactor = 100;
  troop.CharacterArmorFactor = troop.CharacterMagicDefFactor = 100;
}

void ClearTower(TroopRecord& troop) {
  troop.TowerType = 0;
  troop.TowerLevel = troop.TowerStar = 1;
  troop.TowerScaleFactor = troop.TowerHpFactor = troop.TowerDamageFactor = 100;
  troop.TowerArmorFactor = troop.TowerMagicDefFactor = 100;
}

// The values start in column `indent`.
std::string MainValuesOf(const battle::BattleObjectParam& fighter, int indent) {
  // The width of each label is itself an argument: an indent of 5 pads "HP" with three spaces.
  return fmt::format("{1:{0}}{2}\n{3:{0}}{4}\n{5:{0}}{6}\n", indent, "HP", fighter.HitPoint, "Dmg",
                     fighter.Damage.ToString(), "Amr", fighter.Armor.ToString());
}

// Separate from MainValuesOf because a hero's magic damage is printed between the two.
std::string MagicDefOf(const battle::BattleObjectParam& fighter) {
  return fmt::format("MagDef {}\n", fighter.MagicDef.ToString());
}

std::string HeroInfoOf(const battle::BattleHeroParam& hero, int soldiers) {
  using data::HeroesCsvData;
  // The spaces in these labels are set by hand to match the indent of 6 passed to MainValuesOf;
  // change them together.
  return fmt::format("*HERO*\n{}\n{}\n", HeroesCsvData::RecordIdValue.at(hero.RId), HeroesCsvData::Name(hero.RId)) +
         fmt::format("Lv    {}\nNum   {}\nBreak {}\nStar  {}\n", hero.Level, soldiers, hero.BreakCount, hero.Stars) +
         MainValuesOf(hero, 6) + fmt::format("Mag   {}\n", hero.MagicDamage.ToString()) + MagicDefOf(hero) +
         fmt::format("Com   {}\nInt   {}\nStr   {}\n", hero.Command, hero.Intelligence, hero.Strength) +
         fmt::format("Crit  {}\nAmrPen {}\nMagPen {}\n", hero.CriticalHit.ToString(), hero.ArmorPenetration.ToString(),
                     hero.MagicPenetration.ToString());
}

}  // namespace

TroopRecord AsWritten(const TroopRecord& troop) {
  TroopRecord written = troop;
  if (troop.TowerType > 0)
    written.FormationType = battle::EFormationType::None;
  else
    ClearTower(written);
  // Must precede the hero's part, which then sets level, star and break again. A hero without
  // soldiers thus still has his level in CharacterLevel, where LevelOf looks for it.
  if (troop.CharacterType < 1) ClearSoldiers(written);
  if (troop.HeroType > 0) {
    written.CharacterLevel = troop.HeroLevel;
    written.CharacterStar = troop.HeroStar;
    written.CharacterBreak = troop.HeroBreak;
  } else {
    ClearHero(written);
  }
  return written;
}

int FightPowerOf(const TroopRecord& troop, const battle::BattleMapJsonData* trees) {
  using state::FightPowerHelper;
  // A tower's power depends on its level and star alone; its factors do not enter.
  if (troop.TowerType > 0) return FightPowerHelper::CalculateTowePower(troop.TowerLevel, troop.TowerStar);
  // Stands in when there are no trees, since both builders take a map by reference.
  const battle::BattleMapJsonData plain;
  int power = 0;
  if (troop.HeroType > 0)
    power += FightPowerHelper::CalculateHeroFightPowerWithoutCharacter(CreateHeroData(troop, trees ? *trees : plain));
  if (troop.CharacterType > 0) {
    state::CharacterData soldiers = CreateCharacterData(AsWritten(troop), trees ? *trees : plain);
    // Without trees the soldiers are reckoned with no skill tree at all, not with the one built
    // from the default map.
    if (!trees) soldiers.SkillTree = nullptr;
    power += FightPowerHelper::CalculateCharacterPower(&soldiers);
  }
  return power;
}

// A boss is named by its key in the Boss table, without count or hero. Otherwise a hero with 12
// soldiers gives his name, " + 12 " and the kind's name; a hero alone gives just his name.
std::string TitleOf(const TroopRecord& troop) {
  const int kind = troop.CharacterType;
  if (troop.TowerType > 0) return std::string(data::TowersCsvData::Name(troop.TowerType));
  if (data::BossCsvData::Data.contains(kind)) return std::string(data::BossCsvData::RecordIdValue.at(kind));
  std::string title(troop.HeroType > 0 ? data::HeroesCsvData::Name(troop.HeroType) : "");
  if (kind < 1) return title;
  return fmt::format("{}{}{} {}", title, title.empty() ? "" : " + ", troop.CharacterNum,
                     data::CharactersCsvData::Name(kind));
}

int LevelOf(const TroopRecord& troop) { return troop.TowerType > 0 ? troop.TowerLevel : troop.CharacterLevel; }

// With neither tower nor hero the soldiers must be present, as they are dereferenced untested.
std::string InfoOf(const battle::BattleTroopParam& troop) {
  if (const auto& tower = troop.TowerParam)
    return fmt::format("Lv   {}\n", tower->Level) + MainValuesOf(*tower, 5) + MagicDefOf(*tower);
  const auto& soldiers = troop.CharacterParam;
  if (!troop.HeroParam) {
    return fmt::format("Lv   {}\nNum  {}\n", soldiers->Level, troop.CharacterNum) + MainValuesOf(*soldiers, 5) +
           MagicDefOf(*soldiers);
  }
  const std::string hero = HeroInfoOf(*troop.HeroParam, troop.CharacterNum);
  // Level and number are left out for the soldiers, because the hero's block already shows them.
  return soldiers ? hero + "\n*CHARA*\n" + MainValuesOf(*soldiers, 6) + MagicDefOf(*soldiers) : hero;
}

}  // namespace tools
