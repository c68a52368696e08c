/*
 * Translates a troop record into editable texts and back. Load fills the texts and remembers the
 * level and stars, Prefill adjusts dependent texts when one of these has changed, and Read checks
 * the texts and builds a new record. Read starts from an empty record and consults the loaded one
 * for what the form does not hold and for values that may stay because they are unchanged. The
 * order of the checks decides which complaint is seen first. Tables of member pointers tie each
 * factor's text to its percent field, so loading and reading use the same pairs.
 */
#include "tools/map_editor/modify_form.h"

#include <span>

#include "data/tables/Boss.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "state/data_helper.h"
#include "state/heroes/equipment_data.h"

namespace tools {
namespace {

using checks::Integer;
using checks::Require;
using data::HeroesCsvData;

// Each list is in the order of its checks.
struct FactorField {
  // Pointers to members let one loop serve the hero, soldier and tower fields. A new factor needs
  // a row in the right list, and its place there sets when it is checked.
  std::string ModifyForm::* text;
  int TroopRecord::* percent;
  const char* complaint;
};
// Kept apart from HeroFactors because ReadHeroPath checks the aura effect between the two.
constexpr FactorField HeroScale[] = {
    {&ModifyForm::modHeroScaleStr, &TroopRecord::HeroScaleFactor, "Invaild hero scale"}};
constexpr FactorField HeroFactors[] = {
    {&ModifyForm::modHeroHPFactorStr, &TroopRecord::HeroHpFactor, "Invaild hero hp factor"},
    {&ModifyForm::modHeroDamageFactorStr, &TroopRecord::HeroDamageFactor, "Invaild hero damage factor"},
    {&ModifyForm::modHeroArmorFactorStr, &TroopRecord::HeroArmorFactor, "Invaild hero armor factor"},
    {&ModifyForm::modHeroMagicDamageFactorStr, &TroopRecord::HeroMagicFactor, "Invaild hero magic damage factor"},
    {&ModifyForm::modHeroMagicDefFactorStr, &TroopRecord::HeroMagicDefFactor, "Invaild hero magic def factor"},
};
constexpr FactorField SoldierFactors[] = {
    {&ModifyForm::modUnitScaleStr, &TroopRecord::CharacterScaleFactor, "Invaild character scale"},
    {&ModifyForm::modUnitHPFactorStr, &TroopRecord::CharacterHpFactor, "Invaild character hp"},
    {&ModifyForm::modUnitDamageFactorStr, &TroopRecord::CharacterDamageFactor, "Invaild character damage"},
    {&ModifyForm::modUnitArmorFactorStr, &TroopRecord::CharacterArmorFactor, "Invaild character armor"},
    {&ModifyForm::modUnitMagicDefFactorStr, &TroopRecord::CharacterMagicDefFactor, "Invaild character magic def"},
};
constexpr FactorField TowerFactors[] = {
    {&ModifyForm::modTowerScaleStr, &TroopRecord::TowerScaleFactor, "Invaild tower scale"},
    {&ModifyForm::modTowerHPFactorStr, &TroopRecord::TowerHpFactor, "Invaild tower hp"},
    {&ModifyForm::modTowerDamageFactorStr, &TroopRecord::TowerDamageFactor, "Invaild tower damage"},
    {&ModifyForm::modTowerArmorFactorStr, &TroopRecord::TowerArmorFactor, "Invaild tower armor"},
    {&ModifyForm::modTowerMagicDefFactorStr, &TroopRecord::TowerMagicDefFactor, "Invaild tower magic def"},
};

// The 8 is plain text here and in the tower's complaint; both must follow checks::MaxStar if that
// changes.
constexpr std::string_view StarRemark = " maximum hero star is 8";
constexpr std::string_view BreakTooHigh = "Max break count is ";

void LoadFactors(ModifyForm& form, std::span<const FactorField> fields, const TroopRecord& troop) {
  // Dividing by 100.0 keeps the fraction: 150 becomes 1.5, where an integer division would give 1.
  // ReadFactors turns 1.5 back into 150.
  for (const FactorField& field : fields) form.*field.text = fmt::format("{}", troop.*field.percent / 100.0);
}

void ReadFactors(const ModifyForm& form, std::span<const FactorField> fields, TroopRecord& troop) {
  for (const FactorField& field : fields) troop.*field.percent = checks::Percent(form.*field.text, field.complaint);
}

// Covers the upper end only; ReadTowerPath adds its own lower limit.
void RequireKnownLevel(int level) {
  Require(level <= checks::MaxLevel(), fmt::format("Maximum level number is {}", checks::MaxLevel()));
}

int ReadHeroType(const ModifyForm& form) {
  // Zero stands for no hero throughout the records, so an empty field is a valid answer and not an
  // error.
  if (form.modHeroTypeStr.empty()) return 0;
  Require(HeroesCsvData::IdRecordValue.contains(form.modHeroTypeStr), "Hero Type is Invaild");
  return HeroesCsvData::IdRecordValue.at(form.modHeroTypeStr);
}

// Both ends are allowed. A hero may stand alone, so his path passes 0 as `least`; soldiers without
// him need at least 1.
int ReadCount(const ModifyForm& form, int least, std::string_view remark) {
  const int count = Integer(form.modUnitNumStr, "Input Character Number is Invaild Integer Number");
  Require(count >= least && count <= checks::MaxCount,
          fmt::format("Character Number Is Invaild Number: {}{}", count, remark));
  return count;
}

int ReadCountWithoutHero(const ModifyForm& form) { return ReadCount(form, 1, " , is out of range (0, 50)"); }

// Reads a troop that was loaded with a hero, who may have been removed since. The one typed level,
// star and break go to both the hero and his soldiers.
ModifyForm::Result ReadHeroPath(const ModifyForm& form, const TroopRecord& old) {
  TroopRecord troop = {.HeroType = ReadHeroType(form)};
  // Must come before the break and the equipment, which are both measured against this level.
  troop.HeroLevel = troop.CharacterLevel = checks::Level(form.modLevelStr, "Hero");
  // The weight is not part of the troop record, so it travels beside it in the Result.
  const int weight = Integer(form.modCastSkillWeightStr, "Cast Skill Weight Is Invaild Integer Number");
  Require(weight >= 0 && weight <= 10, "Cast Skill Weight Is Ranged [0, 10]");
  troop.CharacterNum = ReadCount(form, 0, " it is out of range (0 ,50)");
  troop.HeroStar = troop.CharacterStar = checks::HeroStar(form.modHeroStarStr, StarRemark);
  troop.HeroBreak = troop.CharacterBreak = checks::HeroBreak(form.modHeroBreakStr, troop.HeroLevel, BreakTooHigh);
  troop.CharacterType = Integer(form.modUnitTypeStr, "Character Type is Invaild");
  // Type 0 is a hero without soldiers, which no table needs to know.
  if (troop.CharacterType != 0) checks::CharacterExists(troop.CharacterType);

  checks::Equipment(troop, form.modEquipLevelStr, form.modEquipEvolveStr);
  // Equipment has just given all four pieces the same values, so the armor speaks for the new set.
  // Gear left as loaded skips only the stricter range check. If evolve 1 needs 10 and evolve 2
  // needs 20, level 25 with evolve 1 passes Equipment but would fail that check.
  const bool keepsGear = troop.HeroArmorLevel == old.HeroArmorLevel && troop.HeroArmorEvolve == old.HeroArmorEvolve;
  if (!keepsGear)  // some of the game's heroes have never refined theirs
    checks::CheckEquipmentLevelValidation(troop.HeroArmorLevel, troop.HeroArmorEvolve, troop.HeroLevel);
  ReadFactors(form, HeroScale, troop);
  troop.HeroAuraEffect = Integer(form.modHeroAuraEffectStr, "Invaild hero effect");
  Require(troop.HeroAuraEffect >= 0 && troop.HeroAuraEffect <= 3, "Invaild hero effect");
  ReadFactors(form, HeroFactors, troop);
  ReadFactors(form, SoldierFactors, troop);

  if (troop.HeroType == 0) {  // somebody must be left
    checks::CharacterExists(troop.CharacterType);
    // Called for its check alone: the count is already stored, but was allowed to be 0 while a
    // hero was assumed.
    ReadCountWithoutHero(form);
  } else if (troop.CharacterType != old.CharacterType) {  // some of the game's maps have heroes who lead monsters
    // A hero whose soldiers were taken away passes too, since type 0 is below 10.
    checks::HeroCanLead(troop.CharacterType);
  }
  return {troop, weight};
}

// Reads a troop that was loaded without a hero. If one has been typed in, he takes the soldiers'
// level, star and break, as the hero's own fields were not loaded.
TroopRecord ReadTroopPath(const ModifyForm& form, const TroopRecord& old) {
  TroopRecord troop = {.HeroType = ReadHeroType(form)};
  troop.HeroStar = troop.CharacterStar = checks::HeroStar(form.modUnitStarStr, StarRemark);
  troop.CharacterType = Integer(form.modUnitTypeStr, "Character Type is Invaild");
  // A boss may stay the boss it was, found in the Boss table. A newly typed kind must be in the
  // Characters table.
  const bool staysBoss =
      troop.CharacterType == old.CharacterType && data::BossCsvData::Data.contains(old.CharacterType);
  if (!staysBoss) checks::CharacterExists(troop.CharacterType);
  troop.CharacterNum = ReadCountWithoutHero(form);

  const int level = Integer(form.modLevelStr, "Hero Level is Invaild");
  RequireKnownLevel(level);
  troop.HeroLevel = troop.CharacterLevel = level;
  troop.HeroBreak = troop.CharacterBreak = Integer(form.modUnitBreakStr, "break number is invaild");
  Require(troop.CharacterBreak <= GetMaxBreakCount(level), fmt::format("{}{}", BreakTooHigh, GetMaxBreakCount(level)));
  ReadFactors(form, SoldierFactors, troop);

  // Unlike in ReadHeroPath, the kind is tested even if unchanged, because here the hero is new to
  // it.
  if (troop.HeroType > 0) checks::HeroCanLead(troop.CharacterType);
  // The equipment texts are not read on this path, so the gear follows from the level. AsWritten
  // resets it if there is no hero.
  Equip(troop, level, state::EquipmentData::GetUsualEvolve(level));
  return troop;
}

TroopRecord ReadTowerPath(const ModifyForm& form, const TroopRecord& old) {
  // The form has no field for the tower's type, so it is carried over.
  TroopRecord troop = {.TowerType = old.TowerType};
  troop.TowerLevel = Integer(form.modTowerLevelStr, "Tower Level is Invaild");
  RequireKnownLevel(troop.TowerLevel);
  Require(troop.TowerLevel >= 1, "Minimum level number is 1");
  troop.TowerStar = Integer(form.modTowerStarStr, "Invaild tower star");
  Require(troop.TowerStar >= 1 && troop.TowerStar <= checks::MaxStar,
          fmt::format("tower star value is invaild: {} maximum tower star is 8", troop.TowerStar));
  ReadFactors(form, TowerFactors, troop);
  return troop;
}

void LoadHero(ModifyForm& form, const TroopRecord& troop, std::optional<int> castWeight) {
  form.modHeroTypeStr = HeroesCsvData::RecordIdValue.at(troop.HeroType);
  form.modHeroStarStr = std::to_string(troop.HeroStar);
  form.modHeroBreakStr = std::to_string(troop.HeroBreak);
  // The form has one pair of equipment fields for four pieces, and the armor fills it. Reading the
  // form gives that pair to all four, so pieces that differed become equal.
  form.modEquipLevelStr = std::to_string(troop.HeroArmorLevel);
  form.modEquipEvolveStr = std::to_string(troop.HeroArmorEvolve);
  form.modCastSkillWeightStr = castWeight ? std::to_string(*castWeight) : "None";
  form.modHeroAuraEffectStr = std::to_string(troop.HeroAuraEffect);
  LoadFactors(form, HeroScale, troop);
  LoadFactors(form, HeroFactors, troop);
}

}  // namespace

void ModifyForm::Load(const TroopRecord& troop, std::optional<int> castWeight) {
  if (troop.TowerType > 0) {
    modTowerLevelStr = std::to_string(troop.TowerLevel);
    modTowerStarStr = std::to_string(troop.TowerStar);
    // Leaves early: the hero and soldier texts keep what they had, and Read does not look at them
    // for a tower.
    return LoadFactors(*this, TowerFactors, troop);
  }
  const bool hasHero = troop.HeroType > 0;
  const bool hasSoldiers = troop.CharacterType > 0;
  // LoadHero sets this only for a troop with a hero. Without the clearing, the previous troop's
  // hero would remain and Read would add him to this one.
  modHeroTypeStr.clear();
  if (hasHero) LoadHero(*this, troop, castWeight);
  // These are the values that Prefill compares with, so a fresh load does not count as a change
  // and overwrite the loaded texts.
  oldChangeHeroLevel = hasHero ? troop.HeroLevel : troop.CharacterLevel;
  oldChangeHeroStar = hasHero ? troop.HeroStar : troop.CharacterStar;
  if (hasSoldiers) oldChangeCharacterStar = troop.CharacterStar;

  modLevelStr = std::to_string(oldChangeHeroLevel);
  modUnitTypeStr = std::to_string(troop.CharacterType);
  modUnitNumStr = std::to_string(troop.CharacterNum);
  // Without soldiers the fields show the neutral star 1 and break 0, the same values that
  // ClearSoldiers writes.
  modUnitStarStr = std::to_string(hasSoldiers ? troop.CharacterStar : 1);
  modUnitBreakStr = std::to_string(hasSoldiers ? troop.CharacterBreak : 0);
  LoadFactors(*this, SoldierFactors, troop);
}

// Can be called repeatedly: a change is acted on once, and what is then typed into the dependent
// fields stays until the level or star changes again.
void ModifyForm::Prefill(const TroopRecord& old) {
  if (old.TowerType > 0) return;
  const bool hasHero = old.HeroType > 0;
  // TakeChange has already stored the new level, so oldChangeHeroLevel is the typed one in this
  // block.
  if (TakeChange(modLevelStr, oldChangeHeroLevel)) {
    if (hasHero)
      PrefillForLevel(oldChangeHeroLevel, modEquipLevelStr, modEquipEvolveStr, modHeroBreakStr);
    else if (oldChangeHeroLevel > 0)
      modUnitBreakStr = std::to_string(GetMaxBreakCount(oldChangeHeroLevel));
  }

  // A reference, so that TakeChange updates the remembered star and the range tests after it see
  // the new value. Going from 3 to 9 stores 9 and stops; going back to 3 is a change again and
  // refills the count.
  int& star = hasHero ? oldChangeHeroStar : oldChangeCharacterStar;
  if (!TakeChange(hasHero ? modHeroStarStr : modUnitStarStr, star) || star < 1 || star > checks::MaxStar) return;
  const int kind = old.CharacterType;
  // The kind is looked up before its housing space is asked for. A kind that takes no room has no
  // number that would fill it.
  if (!data::CharactersCsvData::Data.contains(kind) || data::CharactersCsvData::HousingSpace(kind) < 1) return;
  constexpr int PlainHero = 100;  // soldiers on their own are as many as he would lead
  modUnitNumStr = std::to_string(state::DataHelper::GetCharacterCount(hasHero ? old.HeroType : PlainHero, kind, star));
}

ModifyForm::Result ModifyForm::Read(const TroopRecord& old) const {
  if (old.TowerType > 0) return {ReadTowerPath(*this, old)};
  // The loaded troop picks the path, not the typed hero, because Load fills the hero's texts only
  // if there was one. On the troop path castWeight keeps its default of 1.
  Result result = old.HeroType > 0 ? ReadHeroPath(*this, old) : Result{ReadTroopPath(*this, old)};
  // The form does not show the formation, so it is copied; the record built from the texts lacks
  // it.
  result.troop.FormationType = old.FormationType;
  return result;
}

}  // namespace tools
