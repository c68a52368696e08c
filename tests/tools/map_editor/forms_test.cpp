/*
 * Checks how the editor's text forms become troop records, without opening a map. The fixture
 * reads one filled CreateForm through three windows to get a led troop, plain soldiers and a
 * tower. The tests for modifying load such a record into a ModifyForm, type over some fields and
 * read it back. A refused input is thrown as a runtime_error, whose text is compared word for
 * word. Records pass through AsWritten before they are compared, so both sides have the same
 * shape.
 */
#include <gmock/gmock.h>

#include "data/csv_manager.h"
#include "data/tables/Heroes.h"
#include "engine/base/resources.h"
#include "tools/map_editor/create_form.h"
#include "tools/map_editor/modify_form.h"
#include "tools/map_editor/troop_facts.h"

namespace tools {
namespace {

// Pairs of a form's field and the text typed into it, so that a row of a table can name just the
// fields in which it differs.
template <class Form>
using Typed = std::vector<std::pair<std::string Form::*, const char*>>;

// Gives the text of the complaint, or "" if the reading went through. Other kinds of exception
// pass on and fail the test: a std::invalid_argument from std::stoi, for instance, is a
// logic_error and is not taken for a complaint.
std::string ComplaintOf(const std::function<void()>& read) {
  try {
    read();
    return "";
  } catch (const std::runtime_error& complaint) {
    return complaint.what();
  }
}

class EditorForms : public testing::Test {
 protected:
  EditorForms() {
    // The tables must be loaded before a form looks up heroes, characters or towers in them.
    data::CsvManager::Init();
    CreateForm form = {.heroLevelStr = "20"};
    // Fills the fields that depend on level and star. The level is set before this, so the
    // equipment fits level 20.
    form.Prefill(CreateWnd::Troop);
    led = AsWritten(form.Read(CreateWnd::Troop, {}));
    soldiers = AsWritten(form.Read(CreateWnd::Character, {}));
    tower = AsWritten(form.Read(CreateWnd::Tower, {}));
  }
  // Starts from a new form on each call, so nothing typed for one case reaches the next.
  static ModifyForm Loaded(const TroopRecord& troop) {
    ModifyForm form;
    form.Load(troop, 1);
    return form;
  }
  TroopRecord led, soldiers, tower;
};

TEST_F(EditorForms, ACreateWindowNamesTheFirstFault) {
  using F = CreateForm;
  using enum CreateWnd;
  const std::string twice = "Can Not Create Group Which Hero That Have Already Existed";
  // Rows with two faults fix the order of the checks: an unknown hero is named before a bad level.
  // With the hero already on the map, the Hero window names the duplicate before star 9, but the
  // Troop window names the star first and the duplicate before a bad break. Housing space is
  // divided by the space of one character, here 2, so 102 gives 51 characters and -4 gives -2.
  const struct {
    CreateWnd window;
    Typed<F> typed;
    std::string complaint;
    // Says that the hero of the led troop already stands on the map, which makes the form's own
    // hero a duplicate.
    bool isOnMap = false;
  } cases[] = {
      {Hero, {}, ""},
      {Hero, {{&F::heroIdStr, "baren"}, {&F::heroLevelStr, "x"}}, "Can not find hero id baren"},
      {Hero, {{&F::heroLevelStr, "1.5"}}, "Hero Level is Invaild"},
      {Hero, {{&F::heroLevelStr, "101"}}, "Hero Level must be between 1 to 100"},
      {Hero, {{&F::heroStarStr, "9"}}, twice, true},
      {Troop, {{&F::heroStarStr, "9"}}, "hero star value is invaild: 9", true},
      {Troop, {{&F::heroBreakStr, "9"}}, twice, true},
      {Hero, {{&F::heroStarStr, ""}}, "hero star number is invaild"},
      {Hero, {{&F::heroBreakStr, "x"}}, "hero break number is invaild"},
      {Hero, {{&F::heroBreakStr, "2"}}, "Max hero break count is 1"},
      {Hero, {{&F::heroEquipmentLevelStr, "x"}}, "equipment level is invaild"},
      {Hero, {{&F::heroEquipmentLevelStr, "2"}}, "equipment level can not be larger than hero's level"},
      {Hero, {{&F::heroEquipmentLevelStr, "0"}}, "equipment level can not be less than zero"},
      {Hero, {{&F::heroEquipmentEvolveStr, "x"}}, "equipment evolve is invaild"},
      {Hero, {{&F::heroEquipmentEvolveStr, "10"}}, "equipment evolve can not be larger than 9"},
      {Hero, {{&F::heroEquipmentEvolveStr, "1"}}, "equipment level does not reach the evolve level 5"},
      {Troop, {{&F::characterTypeStr, "9"}}, ""},
      {Troop, {{&F::characterTypeStr, "x"}}, "Input Override Character Type is Invaild Integer Number"},
      {Troop, {{&F::characterTypeStr, "3"}}, "Can not Find Character Type 3"},
      {Troop, {{&F::characterTypeStr, "21"}}, "Hero only accept character rid < 10, not include wide monster and boss"},
      {Troop, {{&F::characterHousingSpaceStr, "x"}}, "Input Override Housing Space is Invaild Integer Number"},
      {Troop, {{&F::characterHousingSpaceStr, "-4"}}, "Character Number Is Invaild Number: -2"},
      {Tower, {{&F::towerIdStr, "10001"}}, "Tower Id is Invaild"},
      {Tower, {{&F::towerStarStr, "x"}, {&F::towerLevelStr, "x"}}, "Tower Star is Invaild"},
      {Tower, {{&F::towerStarStr, "0"}}, "tower star value is invaild: 0"},
      {Tower, {{&F::towerLevelStr, "x"}}, "Tower Level is Invaild"},
      {Tower, {{&F::towerLevelStr, "0"}}, "Tower Level must be between 1 to 100"},
      {Character, {{&F::characterTypeStr, "21"}}, ""},
      {Character, {{&F::characterHousingSpaceStr, "x"}}, "Input Housing Space is Invaild Integer Number"},
      {Character, {{&F::characterHousingSpaceStr, "102"}}, "Character Number Is Invaild Number: 51"},
      {Character, {{&F::characterLevelStr, "x"}}, "Character Level is Invaild"},
      {Character, {{&F::characterStarStr, "x"}}, "character star number is invaild"},
      {Character, {{&F::characterStarStr, "9"}}, "character star value is invaild: 9"},
      {Character, {{&F::characterBreakStr, "10"}}, "character break number is invaild"},
      {Character, {{&F::characterBreakStr, "9"}}, "Max break can only reach to 1"},
  };
  for (const auto& [window, typed, complaint, isOnMap] : cases) {
    // Both overrides are on, so that the character type and housing space typed in the Troop rows
    // are read at all.
    F form = {.isOverrideCharacterType = true, .isOverrideCharacterHousingSpace = true};
    for (const auto& [field, text] : typed) form.*field = text;
    // The list has one entry in either case; 0 is the type of a troop without a hero and so
    // matches none.
    const std::vector heroesOnMap = {isOnMap ? led.HeroType : 0};
    EXPECT_EQ(ComplaintOf([&] { form.Read(window, heroesOnMap); }), complaint);
  }
}

TEST_F(EditorForms, ModifyNamesTheFirstFault) {
  using F = ModifyForm;
  // Here too, pairs of faults show which one is named first: scale before aura, aura before hit
  // points. Limits depend on the troop. A led troop may have 0 soldiers, but one whose hero is
  // taken away may not; level 0 is refused for a hero and a tower but passes for soldiers. "nan"
  // and "1e30" are refused although they can be read as numbers.
  const struct {
    // Refers to a troop of the fixture, which outlives the table.
    const TroopRecord& troop;
    Typed<F> typed;
    const char* complaint;
  } cases[] = {
      {led, {{&F::modHeroTypeStr, "x"}}, "Hero Type is Invaild"},
      {led, {{&F::modLevelStr, "0"}}, "Hero Level must be between 1 to 100"},
      {led, {{&F::modCastSkillWeightStr, "None"}}, "Cast Skill Weight Is Invaild Integer Number"},
      {led, {{&F::modCastSkillWeightStr, "11"}}, "Cast Skill Weight Is Ranged [0, 10]"},
      {led, {{&F::modCastSkillWeightStr, "10"}, {&F::modUnitNumStr, "0"}}, ""},
      {led, {{&F::modUnitNumStr, "x"}}, "Input Character Number is Invaild Integer Number"},
      {led, {{&F::modUnitNumStr, "51"}}, "Character Number Is Invaild Number: 51 it is out of range (0 ,50)"},
      {led, {{&F::modHeroStarStr, "9"}}, "hero star value is invaild: 9 maximum hero star is 8"},
      {led, {{&F::modHeroBreakStr, "4"}}, "Max break count is 3"},
      {led, {{&F::modUnitTypeStr, "x"}}, "Character Type is Invaild"},
      {led,
       {{&F::modEquipEvolveStr, "-1"}},
       "Has negative number hero level: 20, equipment level: 20, equipment evolve: -1"},
      {led,
       {{&F::modEquipEvolveStr, "1"}},
       "Equipment level should be in range from 5 to 18 when equipment evolve is 1"},
      {led, {{&F::modHeroScaleStr, "nan"}, {&F::modHeroAuraEffectStr, "4"}}, "Invaild hero scale"},
      {led, {{&F::modHeroAuraEffectStr, "4"}, {&F::modHeroHPFactorStr, ""}}, "Invaild hero effect"},
      {led, {{&F::modHeroMagicDamageFactorStr, "1e30"}}, "Invaild hero magic damage factor"},
      {led, {{&F::modUnitArmorFactorStr, "x"}, {&F::modUnitTypeStr, "21"}}, "Invaild character armor"},
      {led, {{&F::modUnitTypeStr, "21"}}, "Hero only accept character rid < 10, not include wide monster and boss"},
      {led, {{&F::modHeroTypeStr, ""}, {&F::modUnitTypeStr, "0"}}, "Can not Find Character Type 0"},
      {led,
       {{&F::modHeroTypeStr, ""}, {&F::modUnitNumStr, "0"}},
       "Character Number Is Invaild Number: 0 , is out of range (0, 50)"},
      {soldiers, {{&F::modUnitStarStr, "x"}, {&F::modUnitTypeStr, "0"}}, "hero star number is invaild"},
      {soldiers, {{&F::modUnitTypeStr, "0"}}, "Can not Find Character Type 0"},
      {soldiers, {{&F::modLevelStr, "101"}}, "Maximum level number is 100"},
      {soldiers, {{&F::modLevelStr, "0"}, {&F::modUnitBreakStr, "0"}}, ""},
      {soldiers, {{&F::modUnitBreakStr, "x"}}, "break number is invaild"},
      {tower, {{&F::modTowerLevelStr, "0"}}, "Minimum level number is 1"},
      {tower, {{&F::modTowerStarStr, "x"}}, "Invaild tower star"},
      {tower, {{&F::modTowerStarStr, "9"}}, "tower star value is invaild: 9 maximum tower star is 8"},
      {tower, {{&F::modTowerMagicDefFactorStr, "x"}}, "Invaild tower magic def"},
  };
  for (const auto& [troop, typed, complaint] : cases) {
    F form = Loaded(troop);
    for (const auto& [field, text] : typed) form.*field = text;
    EXPECT_EQ(ComplaintOf([&] { form.Read(troop); }), complaint);
  }
}

TEST_F(EditorForms, UntouchedFieldsGiveTheSameTroop) {
  led.HeroMagicFactor = 35;
  led.CharacterHpFactor = 107;
  led.FormationType = battle::EFormationType::Round;
  // Factors are kept in percent and typed as fractions. 29 is a telling value: 0.29 * 100 in
  // double precision lies just below 29, and cutting it off would give 28.
  tower.TowerArmorFactor = 29;
  // The braces copy the three records at this point, so the changes above have to come first.
  for (const TroopRecord& troop : {led, soldiers, tower}) EXPECT_EQ(AsWritten(Loaded(troop).Read(troop).troop), troop);
}

TEST_F(EditorForms, TheGamesOwnEnemiesPassUnchanged) {
  const auto maps = engine::Resources::List("Map/BattleMap", engine::Resources::Kind::Text);
  // Makes sure that the loop has maps to go through.
  EXPECT_GT(maps.size(), 300u);
  for (const std::string& map : maps)
    for (const TroopRecord& troop : battle::BattleMapJsonData::Read(battle::BattleFile::Load(map)).EnemyTroopsData)
      EXPECT_EQ(ComplaintOf([&] {
                  // Runs inside ComplaintOf, so a refusal is reported with its map and troop, and
                  // the loop goes on to the next one.
                  TroopRecord read = Loaded(troop).Read(troop).troop;
                  // The id is put back before the comparison, which then judges the rest of the
                  // record.
                  read.Id = troop.Id;
                  EXPECT_EQ(AsWritten(read), AsWritten(troop));
                }),
                "")
          << map << ", troop " << troop.Id;
}

TEST_F(EditorForms, ATroopLosesAndGainsItsHero) {
  ModifyForm form = Loaded(led);
  // An empty hero type takes the hero away. The troop keeps level 20 as its character level, and a
  // hero typed in again gets everything back as it was.
  form.modHeroTypeStr = "";
  const TroopRecord leaderless = AsWritten(form.Read(led).troop);
  EXPECT_EQ(leaderless.HeroType, 0);
  EXPECT_EQ(leaderless.CharacterLevel, 20);

  form = Loaded(leaderless);
  // A hero can be typed by name. The result equals led, so this is also the hero whom a new form
  // starts with.
  form.modHeroTypeStr = "HERO_BAREN";
  EXPECT_EQ(AsWritten(form.Read(leaderless).troop), led);
}

TEST_F(EditorForms, ANewLevelOrStarFillsItsFieldsOnce) {
  // Level 12 and star 8 differ from what the form was last filled for, so Prefill sets equipment
  // level 12, evolve 1, break 2 and housing space 50.
  CreateForm form = {.heroLevelStr = "12", .heroStarStr = "8"};
  form.Prefill(CreateWnd::Troop);
  EXPECT_THAT((std::array{form.heroEquipmentLevelStr, form.heroEquipmentEvolveStr, form.heroBreakStr,
                          form.characterHousingSpaceStr}),
              testing::ElementsAre("12", "1", "2", "50"));
  // Level and star have not changed since the last Prefill, so the second one must leave a value
  // typed by hand alone.
  form.heroBreakStr = "0";
  form.Prefill(CreateWnd::Troop);
  EXPECT_EQ(form.heroBreakStr, "0");

  ModifyForm modify = Loaded(soldiers);
  modify.modLevelStr = "26";
  modify.modUnitStarStr = "8";
  modify.Prefill(soldiers);
  EXPECT_EQ(modify.modUnitBreakStr, "4");
  EXPECT_EQ(modify.modUnitNumStr, "25");
  EXPECT_EQ(GetMaxBreakCount(200), 0);
}

TEST(EditorFactors, AreRoundedInSinglePrecisionAndHalvesToEven) {
  // In single precision 1.015 * 100 comes to exactly 101.5, which goes to the even 102. Double
  // precision would stay just below the half and give 101.
  EXPECT_EQ(checks::Percent("1.015", ""), 102);
  // 12.5 and 37.5 are exact halves in binary, so these two show the rule itself: down to 12, but
  // up to 38.
  EXPECT_EQ(checks::Percent("0.125", ""), 12);
  EXPECT_EQ(checks::Percent("0.375", ""), 38);
}

}  // namespace
}  // namespace tools
