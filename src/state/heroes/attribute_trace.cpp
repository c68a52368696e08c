// Prints to the debug log, step by step, how attributes are computed, for whoever balances the game. Spars and emblems
// are left out.
#include "data/localisation.h"
#include "data/tables/CharacterSkillTree.h"
#include "data/tables/Characters.h"
#include "data/tables/CorpsBreakHeroAttribute.h"
#include "data/tables/Equipment.h"
#include "data/tables/EquipmentMaster.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "engine/base/log.h"
#include "state/heroes/attribute_steps.h"
#include "state/heroes/hero_data.h"
#include "state/heroes/skill_tree_data.h"

namespace state {

using engine::Log;
using enum AttributeType;

namespace {

std::string Text(const core::Decimal& value) { return value.ToString(); }
// Goes through Decimal so that floats print in the same form as table values.
std::string Text(float value) { return core::Decimal::FromFloat(value).ToString(); }

// The column of a table that feeds an attribute.
std::string_view ColumnOf(AttributeType type) { return type == HP ? "Hitpoints" : NameOf(type); }

// The texts of one total around a single step, ready for the log.
struct Change {
  std::string before, after;
};

// The old text has to be taken before the addition. If the owner lacks the attribute, the totals
// drop the amount and both texts are equal.
Change Add(AttributeTotals& totals, AttributeType type, const core::Decimal& amount) {
  std::string before = Text(totals[type]);
  totals.Add(type, amount);
  return {std::move(before), Text(totals[type])};
}

// Prints what a whole section did to each attribute, then moves `sectionStart` up to the present
// totals. The next section thus begins where this one ended, and a call left out would merge two
// sections into one.
void PrintSection(AttributeTotals& sectionStart, const AttributeTotals& totals) {
  static constexpr std::pair<std::string_view, AttributeType> Lines[] = {{"HP", HP},
                                                                         {"Damage", Damage},
                                                                         {"Armor", Armor},
                                                                         {"Magic", Magic},
                                                                         {"MagicDef", MagicDef},
                                                                         {"CriticalHit", CriticalHit},
                                                                         {"ArmorPen", ArmorPenetration},
                                                                         {"MagicPene", MagicPenetration},
                                                                         {"MoveSpeed", MoveSpeed},
                                                                         {"CriticalDmg", CriticalDamage}};
  for (auto [name, type] : Lines) Log::Debug("{:<12}{} -> {}", name, Text(sectionStart[type]), Text(totals[type]));
  sectionStart = totals;
}

// Adds the passive skills of a hero to himself or to his troop, and prints each step. The troop shows the column Name,
// starts from the values before the first skill, and leaves out the speed.
void TracePassiveSkills(AttributeTotals& totals, const HeroData& hero, bool forTroop) {
  // A copy, because `totals` changes with each skill while the troop's lines keep showing these
  // values.
  const AttributeTotals sectionStart = totals;
  for (int id : hero.GetPassiveSkills()) {
    const data::PassiveSkillRecord& skill = data::PassiveSkillCsvData::At(id);
    if (!skill.IsAttributeSkill) continue;
    Log::Debug(
        "Passive Skill {}, AttributeType1: {}, BuffType1: {}, Value1: {}, MaxValue1: {}, AttributeType2: {}, "
        "BuffType2: {}, Value2: {}, MaxValue2: {}",
        forTroop ? skill.Name : id, skill.Attribute1Type, skill.Attribute1BuffType, skill.Attribute1Num,
        skill.Attirbute1Max, skill.Attribute2Type, skill.Attribute2BuffType, skill.Attribute2Num, skill.Attirbute2Max);
    int number = 0;
    for (const PassiveBonus& bonus : BonusesOf(skill)) {
      // Counted before the test below, so that the second bonus is still labelled 2 when the first
      // one is skipped.
      ++number;
      if (!totals.Has(bonus.type)) continue;
      // The gain is worked out from the totals as they stand now, with earlier skills in them. Two
      // skills of 10 per cent without a limit take 1000 to 1100 and then to 1210.
      auto [before, after] = Add(totals, bonus.type, bonus.Gain(totals));
      // Stands after the addition on purpose: a troop's speed bonus has to count although it isn't
      // printed.
      if (forTroop && !CheckAttributeType(bonus.type)) continue;
      if (forTroop) before = Text(sectionStart[bonus.type]);
      std::string name = fmt::format("{}{}", forTroop ? "Base." : "", NameOf(bonus.type));
      // A bonus of another buff type gets no line here, though its gain has been through Add()
      // already.
      if (bonus.buffer == "Constant") {
        Log::Debug("<{}> + <PassiveSkill.Attribute{}Type> <color=red>=</color> {} + {} =  <color=green>{}</color>",
                   name, number, before, bonus.amount, after);
      } else if (bonus.buffer == "Percentage") {
        // The amount is shown as a factor, 15 as 0.15. The line doesn't mention the limit of the
        // skill, so the result can be smaller than the printed product suggests.
        Log::Debug(
            "<{0}> + <{0}> * <PassiveSkill.Attribute{1}Type> <color=red>=</color> {2} + {2} * {3} =  "
            "<color=green>{4}</color>",
            name, number, before, Text(static_cast<float>(bonus.amount) / 100.0f), after);
      }
    }
  }
}

// 1: what level and star give.
void TraceBase(AttributeTotals& totals, const HeroData& hero) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(hero.Id);
  // Star 1 uses the first factor, hence the - 1.
  std::string starFactor = Text(data::HeroEvolveCsvData::GrowthFactorFromArray(row.EvolveId, hero.Star - 1));
  // Prints the formula with its inputs, but `value` is the stat stored in the hero and isn't
  // worked out here. By the formula, base 20, level 10, potential 1.5 and star factor 1.2 give 20
  // + 10 * 1.5 * 1.2 = 38. Unlike a troop, a hero multiplies by the level itself, not by the level
  // less 1.
  auto printStat = [&](std::string_view name, std::string_view column, int base, const core::Decimal& potential,
                       int value) {
    Log::Debug(
        "{0} = <HeroCsv.{1}_Base> + <Level> * <HeroCsv.{1}Potential_Base> * <Star Factor> = {2} + {3} * {4} * {5} = "
        "<color=green>{6}</color>",
        name, column, base, hero.Level, Text(potential), starFactor, value);
  };
  printStat("Command", "Cmd", row.Cmd_Base, row.CmdPotential_Base, hero.Command);
  printStat("Strength", "Str", row.Str_Base, row.StrPotential_Base, hero.Strength);
  printStat("Intelligence", "Int", row.Int_Base, row.IntPotential_Base, hero.Intelligence);
  // Replaces the totals outright, so this step has to be the first.
  totals = BaseOf(hero);
  // The factors in this and the next lines are mere text, while the results come from BaseOf(). A
  // change to the formulas there has to be copied here by hand, or the log will explain the
  // numbers wrongly.
  Log::Debug("HP = 150 + command * 16 = <color=green>{}</color>", Text(totals[HP]));
  Log::Debug("Damage = <MainDamage> + 20 = {} + 20 = <color=green>{}</color>", hero.MainDamage(), Text(totals[Damage]));
  Log::Debug("Armor = command * 0.43 + strength * 0.12 = <color=green>{}</color>", Text(totals[Armor]));
  Log::Debug("Magic = intelligence * 1.5 = <color=green>{}</color>", Text(totals[Magic]));
  Log::Debug("MagicDef = intelligence * 0.55 = <color=green>{}</color>", Text(totals[MagicDef]));
  Log::Debug("CriticalHit = strength * 0.4 = <color=green>{}</color>", Text(totals[CriticalHit]));
}

// 2: what each piece gives.
void TraceEquipment(AttributeTotals& totals, const HeroData& hero) {
  for (const auto& piece : hero.GetAllEquipments()) {
    std::string name = data::Loc::Str(data::EquipmentCsvData::NameKeyFromArray(piece->Id, 0));
    Log::Debug("Equipment: {}, Level: {}, Evolve: {}", name, piece->Level, piece->Evolve);
    for (auto [type, amount] : piece->GetAttributes()) {
      // An attribute that the hero doesn't have still gets a line, with the same value on both
      // ends.
      auto [before, after] = Add(totals, type, amount);
      Log::Debug("{} = {} + {} <color=red>=</color> <color=green>{}</color>", NameOf(type), before, amount, after);
    }
  }
}

// 3 and 4: what a row of a table gives at a level.
void TraceGains(AttributeTotals& totals, const AttributeGains& gains, std::string_view table, std::string_view row,
                std::string_view level) {
  // The gains have been chosen by the caller already; `table`, `row` and `level` only label the
  // lines and select nothing.
  for (auto [type, amount] : gains) {
    auto [before, after] = Add(totals, type, amount);
    Log::Debug("<Base.{}> + <{}.{} Type: {}>[{} - 1] <color=red>=</color> {} + {} = <color=green>{}</color>",
               NameOf(type), table, ColumnOf(type), row, level, before, amount, after);
  }
}

void PrintEnd(const AttributeTotals& totals, const HeroData& hero) {
  // Totals are rounded down only here, at the end; the steps before carry fractions on. Speed
  // stays unrounded, and the critical rate is the one stored in the hero. As the text has it, a
  // CriticalHit of 46 at level 60 gives 46 / (13 + 10) / 100 = 0.02.
  Log::Debug(
      "Final HP: {} Final Damage: {} Final Armor: {} Final Magic: {} Final MagicDef: {} \r\n"
      "Final CriticalHit: {} Final ArmorPen: {} Final MagicPen: {} Final Critical<CriticalHit/(13 + "
      "Level/6)/100>: {} Final Speed: {} Final CriticalDamage: {}",
      totals.Floor(HP), totals.Floor(Damage), totals.Floor(Armor), totals.Floor(Magic), totals.Floor(MagicDef),
      totals.Floor(CriticalHit), totals.Floor(ArmorPenetration), totals.Floor(MagicPenetration), Text(hero.Critical),
      Text(totals[MoveSpeed]), totals.Floor(CriticalDamage));
}

}  // namespace

// Repeats the computation on totals of its own and leaves the hero unchanged. Main stats and the
// critical rate are read as stored, so the log fits only a hero whose attributes are up to date.
// Each step adds to the same totals, and PrintSection() then closes its section.
void HeroData::PrintUpdateAttributesLog() const {
  AttributeTotals totals, sectionStart;
  const int type = static_cast<int>(Type);
  Log::Debug("<color=red>#### 计算英雄属性 Hero {}, Lv:{}, Break{}, Star{}</color>", data::HeroesCsvData::Name(Id),
             Level, Break, Star);
  Log::Debug("#1 #### 基础属性计算 ####");
  TraceBase(totals, *this);
  PrintSection(sectionStart, totals);

  Log::Debug("#2 #### 装备属性计算 ####");
  TraceEquipment(totals, *this);
  PrintSection(sectionStart, totals);

  Log::Debug("#3 #### 装备大师属性计算 ####");
  Log::Debug("Master Lv: {}", Master);
  // The hero's type serves as index for the row's name in the log, and at() throws if there is no
  // such row.
  TraceGains(totals, EquipmentMasterGains(*this), "EquipmentMaster",
             data::EquipmentMasterCsvData::RecordIdValue.at(type), "Master");
  PrintSection(sectionStart, totals);

  // The gains of break n stand at place n - 1, so break 0 has none to show.
  if (Break > 0) {
    Log::Debug("#4 #### 军团突破属性计算 ####");
    TraceGains(totals, CorpsBreakGains(*this), "CorpsBreakHeroAttribute",
               data::CorpsBreakHeroAttributeCsvData::RecordIdValue.at(type), "Break");
    PrintSection(sectionStart, totals);
  } else {
    Log::Debug("#4 #### 无军团突破属性(Break == 0) ####");
  }

  Log::Debug("#5 #### 晶石属性计算 ####");
  Log::Debug("TODO");
  Log::Debug("#6 #### 被动技能属性计算 ####");
  // Comes after the flat gains because percentages count everything added before them.
  TracePassiveSkills(totals, *this, false);
  PrintSection(sectionStart, totals);
  PrintEnd(totals, *this);
}

namespace {

void TraceBase(AttributeTotals& totals, const CharacterData& troop) {
  const data::CharactersRecord& row = data::CharactersCsvData::At(troop.Id);
  SetGrown(totals, row, troop.Level, troop.Star);
  // SetGrown() covers only four attributes. Without this line the troop would have no speed in its
  // totals, and bonuses to it would be dropped.
  totals.Set(MoveSpeed, row.Speed);
  auto print = [&](AttributeType type, std::string_view column, int base, const core::Decimal& potential,
                   const std::vector<core::Decimal>& factors) {
    // With base 200, level 11, potential 8 and factor 1.5 the line reads 200 + (10 * 8 * 1.5) =
    // 320. Potential and factor are shown in single precision, as SetGrown() multiplies them. A
    // star of 0 doesn't get this far, since SetGrown() throws on the same index.
    Log::Debug(
        "<Csv.{0}> + (<Level-1> * <Csv.{1}Potential> * <Csv.{1}PotentialFactor[Star-1]>) <color=red>=</color> {2} + "
        "({3} * {4} * {5}) = <color=green>{6}</color>",
        ColumnOf(type), column, base, troop.Level - 1, Text(potential.ToFloat()),
        Text(factors.at(troop.Star - 1).ToFloat()), Text(totals[type]));
  };
  print(HP, "Hp", row.Hitpoints, row.HpPotential, row.HpPotentialFactor);
  print(Damage, "Damage", row.Damage, row.DamagePotential, row.DamagePotentialFactor);
  print(Armor, "Armor", row.Armor, row.ArmorPotential, row.ArmorPotentialFactor);
  print(MagicDef, "MagicDef", row.MagicDef, row.MagicDefPotential, row.MagicDefPotentialFactor);
}

void TraceCorpsBreak(AttributeTotals& totals, const CharacterData& troop) {
  // Here and below, returning the call to Debug() prints the reason and leaves at once.
  if (troop.Break < 1) return Log::Debug("#2 #### 无突破属性 (Break is zero)");
  // 0 stands for a troop without a row of break gains, whatever its break is.
  if (data::CharactersCsvData::BreakAttribute(troop.Id) == 0) {
    return Log::Debug("#2 #### 无突破属性 (CharactersCsvData.BreakAttribute is None)");
  }
  Log::Debug("#2 #### 突破属性计算 ####");
  for (auto [type, amount] : CorpsBreakGains(troop)) {
    auto [before, after] = Add(totals, type, amount);
    Log::Debug(
        "<Base.{}> + <CorpsBreakCharacterAttribute.{}>[Break - 1] <color=red>=</color> {} + {} =  "
        "<color=green>{}</color>",
        NameOf(type), ColumnOf(type), before, amount, after);
  }
}

void TraceHero(AttributeTotals& totals, const HeroData* hero) {
  // Both sections get a line even without a hero, so that the numbering in the log stays complete.
  if (!hero) {
    Log::Debug("#3 #### 无军团装备属性计算 #### (Hero is none)");
    return Log::Debug("#4 #### 无英雄被动技能 #### (Hero is none)");
  }
  Log::Debug("#3 #### 军团装备属性计算 ####");
  // The lines of all items start from these values, while the result is the running total. Two
  // items of 50 HP on 1000 print 1000 + 50 = 1050 and then 1000 + 50 = 1100.
  const AttributeTotals sectionStart = totals;
  for (const FittedCorpsItem& item : FittedCorpsItems(*hero)) {
    totals.Add(item.type, item.amount);
    // Tested after the addition, so that an item for another attribute is only left out of the
    // log, not treated differently in the totals.
    if (!CheckAttributeType(item.type)) continue;
    Log::Debug(
        "<Base.{}> + <CorpsBreakCsv.Attribute{}_Num>[Break] <color=red>=</color> {} + {} =  "
        "<color=green>{}</color>",
        NameOf(item.type), item.place, Text(sectionStart[item.type]), item.amount, Text(totals[item.type]));
  }
  // The fitted items are in the totals by now, so percentages count them, and the skills' lines
  // start from values that include them.
  TracePassiveSkills(totals, *hero, true);
}

void TraceSkillTree(AttributeTotals& totals, const CharacterData& troop) {
  if (!troop.SkillTree) return Log::Debug("#5 #### 无技能树 #### (No SkillTree data)");
  int row = data::CharactersCsvData::CharacterSkillTree(troop.Id);
  if (row == 0) return Log::Debug("#5 #### 无技能树 #### (Character SkillTree is none)");
  // Walks through the levels of the tree alongside the gains. This relies on SkillTreeGains()
  // giving its gains in the order of AttributeLevels; with more gains than levels, at() throws.
  int line = 0;
  for (auto [type, amount] : SkillTreeGains(troop)) {
    auto [before, after] = Add(totals, type, amount);
    Log::Debug(
        "<Base.{}> + <SkillTree Type: {}, Stage: {}, Step: {}> <color=red>=</color> {} + {}  =  "
        "<color=green>{}</color>",
        NameOf(type), data::CharacterSkillTreeCsvData::RecordIdValue.at(row), troop.SkillTree->Stage,
        troop.SkillTree->AttributeLevels.at(line++), before, amount, after);
  }
}

}  // namespace

void CharacterData::PrintUpdateAttributesLog() const {
  // A copy, because UpdateAttributes() changes the troop, and printing a log must not.
  CharacterData troop = *this;
  troop.UpdateAttributes();  // for the level, promotions and stars of its hero
  std::string hero = Hero ? fmt::format("Hero {}, ", data::HeroesCsvData::Name(Hero->Id)) : "";
  Log::Debug("#### 计算小兵属性 <color=red>{}Character {}, Lv:{}, Break{}, Star{}</color>", hero,
             data::CharactersCsvData::Name(Id), troop.Level, troop.Break, troop.Star);
  Log::Debug("#1 #### 基础属性计算 ####");
  AttributeTotals totals;
  // Has to come first: it sets the attributes that the troop owns, and the later steps can only
  // add to those.
  TraceBase(totals, troop);
  TraceCorpsBreak(totals, troop);
  TraceHero(totals, Hero.Get());
  TraceSkillTree(totals, troop);
  Log::Debug("Final HP: {} Final Damage: {} Final Armor: {} Final MagicDef: {}", totals.Floor(AttributeType::HP),
             totals.Floor(AttributeType::Damage), totals.Floor(AttributeType::Armor),
             totals.Floor(AttributeType::MagicDef));
}

}  // namespace state
