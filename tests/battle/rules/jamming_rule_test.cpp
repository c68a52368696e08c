/*
 * Battle rules are read here from small JSON arrays and then looked up by class, side and value.
 * The fixture loads the data tables, builds entries and hands them to the static rule manager.
 * Each Read replaces the rules of the one before, so a test sees what its latest Read left behind.
 * Later tests feed in broken entries and the shipped ones, and hold lineups against the limits.
 * The last test needs no rules and checks bounds in the configuration and the hero table.
 */
#include "battle/rules/jamming_rule.h"

#include "battle/rules/battle_config.h"
#include "battle/rules/start_check.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/files/json_reader.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/TeamBuff.h"
#include "engine/base/resources.h"
#include "state/levels/jamming_rule.h"
#include "tests/battle/field.h"
#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

class BattleRules : public testing::Test {
 protected:
  using Rules = JammingRuleManager;
  BattleRules() { LoadTables(); }
  // The rules live in the manager and not in the fixture, so without this they would reach the
  // next test.
  ~BattleRules() override { Rules::Clear(); }

  // The doubled braces are fmt's escape for literal ones. Entries name the AI side by default, so
  // a rule that turns up on the player's side was put there by the reader.
  static std::string Entry(std::string_view word, int factor, std::string_view side = "AI", int army = 4) {
    return fmt::format(R"({{"rule":"{}","side":"{}","factor":{},"army":{},"character":"CHARA_ARCHER"}})", word, side,
                       factor, army);
  }
  static void Read(std::initializer_list<std::string> entries) {
    Rules::Read({"test", fmt::format("[{}]", fmt::join(entries, ","))});
  }
  // The rule that a file with this word and factor creates. The file also names the enemy's side, riders and archers.
  template <class Rule>
  static Rule Made(std::string_view word, int factor = 25) {
    Read({Entry(word, factor)});
    const Rule* const rule = Rules::Find<Rule>();
    // The copy outlives the next Read, which lets ExpectPair hold two results side by side. A word
    // that creates another class ends the test with an exception instead of a null dereference.
    return rule ? *rule : throw std::runtime_error(fmt::format("{} gives another rule", word));
  }
  // Reads the word as an increase and then as a decrease of 25, so the member behind `percent`
  // must be 100 + 25 = 125 and 100 - 25 = 75. The second word begins and ends in lower case and
  // must match all the same. The decrease stays in the manager, where the caller can look at its
  // other fields.
  template <class Rule>
  static void ExpectPair(std::string_view word, int Rule::* percent, ETeamSide side = Side::Ai) {
    const Rule more = Made<Rule>(fmt::format("Increase{}Rule", word));
    const Rule less = Made<Rule>(fmt::format("decrease{}rule", word));
    EXPECT_EQ(std::tuple(more.*percent, less.*percent, more.TargetSide, less.TargetSide),
              std::tuple(125, 75, side, side))
        << word;
  }
};

TEST_F(BattleRules, ChangesBecomePercentages) {
  ExpectPair("CuringSkillEffect", &CuringSkillJammingRule::FactorPercentage);
  ExpectPair("SkillCooldown", &SkillCooldownJammingRule::PercentageFactor);
  ExpectPair("SkillCostMana", &SkillManaCostJammingRule::ManaPointReduced);
  ExpectPair("ArmyAttackDamage", &ArmyTypeAttackDamageJammingRule::FactorPercentage);
  ExpectPair("ArmyDamageTaken", &ArmyTypeMadeDamageJammingRule::FactorPercentage);
  ExpectPair("CharacterAttackDamage", &UnitTypeAttackDamageJammingRule::FactorPercentage);
  ExpectPair("CharacterDamageTaken", &UnitTypeMadeDamageJammingRule::FactorPercentage);
  EXPECT_EQ(Rules::Find<UnitTypeMadeDamageJammingRule>()->AllowedCharacter, chara::Archer);
  // The entry says AI, yet the rule must land on the player, hence the explicit side.
  ExpectPair("ArmyAttackDamageToTower", &UnitAttackTowerJammingRule::FactorPercentage, Side::Player);
  ExpectPair("TowerAttackDamageToArmy", &TowerAttackUnitJammingRule::FactorPercentage);
  using enum ESkillDamageType;
  // The first pair fixes the element type for the braced ones after it, which could not be deduced
  // by themselves.
  for (auto [word, kind] : {std::pair{"AOESkillEffect", AOE}, {"DOTSkillEffect", DOT}, {"SDTSkillEffect", SDT}}) {
    ExpectPair(word, &DamageSkillJammingRule::FactorPercentage);
    EXPECT_EQ(Rules::Find<DamageSkillJammingRule>()->ApplySkillDamageType, kind);
  }
  EXPECT_EQ(Made<ArmyTypeMoveSpeedJammingRule>("DecreaseArmyMoveSpeedRule").FactorPercentage, 75);
  EXPECT_EQ(Made<TroopRestrictionJammingRule>("IncreaseArmyRestrainEffectRule").FactorPercentage, 125);
  // Recovery runs the other way round: an increase of 50 gives 100 * 100 / 150 = 66, rounded down,
  // and a decrease gives 100 + 50 = 150.
  EXPECT_EQ(Made<BattleManaRecoverSpeedJammingRule>("IncreaseManaPointRecoverSpeed", 50).FactorPercentage, 66);
  EXPECT_EQ(Made<BattleManaRecoverSpeedJammingRule>("DecreaseManaPointRecoverSpeed", 50).FactorPercentage, 150);
}

TEST_F(BattleRules, LimitsAndGoalsAreAlwaysThePlayers) {
  // Army numbers in the file are one higher than the enum, so the default 4 becomes EArmyType(3).
  EXPECT_EQ(Made<BattleLimitArmyTypeJammingRule>("OnlyOneArmyNotOnBattleRule").AllowedArmyType, EArmyType(3));
  EXPECT_EQ(Made<WinBattleTimeJammingRule>("WinBattleTimeLimitedRule").TargetSide, Side::Player);
  EXPECT_EQ(Made<WinBattleSurviveJammingRule>("WinBattleSurviveRule").FactorSeconds, 25);
  EXPECT_EQ(Made<NoCharacterJammingRule>("NoCharacterRule").TargetSide, Side::Player);
  // The first entry has no side and still goes to the player. The second names all sides, so it
  // must be found for the AI too, with 0 standing for no recovery.
  Read({R"({"rule":"OnlyFemaleHeroOnBattleRule"})", R"({"rule":"StopRecoverintManaPoint","side":"All"})"});
  EXPECT_EQ(Rules::Find<BattleLimitHeroGenderJammingRule>(Side::Player)->AllowedHeroGender, EGender::Female);
  EXPECT_EQ(Rules::Find<BattleManaRecoverSpeedJammingRule>(Side::Ai)->FactorPercentage, 0);
}

TEST_F(BattleRules, SomeAddUpAndOthersCountOnceASide) {
  // Curing rules count once a side: the player keeps 1, the AI keeps 2, and the entry for all
  // sides adds nothing. The two army damage rules are both kept in file order, so the second is
  // 100 - 5 = 95. The two group number words share one place although they create different
  // classes, and the first one holds it.
  Read({Entry("IncreaseCuringSkillEffectRule", 1, "Player"), Entry("IncreaseCuringSkillEffectRule", 2, "AI"),
        Entry("IncreaseCuringSkillEffectRule", 3, "All"), Entry("IncreaseArmyAttackDamageRule", 4),
        Entry("DecreaseArmyAttackDamageRule", 5), Entry("GroupNumberRule", 2), Entry("GroupMaxNumberRule", 3)});
  EXPECT_EQ(Rules::FindAll<CuringSkillJammingRule>().size(), 2u);
  EXPECT_EQ(Rules::Find<CuringSkillJammingRule>(Side::Ai)->FactorPercentage, 102);
  EXPECT_EQ(Rules::FindAll<ArmyTypeAttackDamageJammingRule>(Side::Ai).at(1)->FactorPercentage, 95);
  EXPECT_FALSE(Rules::Find<ArmyTypeAttackDamageJammingRule>(Side::Player));
  EXPECT_TRUE(Rules::Find<BattleGroupNumberJammingRule>());
  EXPECT_FALSE(Rules::Find<BattleLimitGroupNumberJammingRule>());
  Read({});
  EXPECT_FALSE(Rules::Has(EJamRule::CuringSkillRule));
}

TEST_F(BattleRules, AFileNamesWhatIsWrong) {
  // Each row below changes one field of this valid array, written as index/field, and gives the
  // start of the message expected. An empty replacement takes the field away.
  const auto sound = core::JSONObject::Parse(fmt::format("[{},{},{}]", Entry("IncreaseManaPointRecoverSpeed", 20),
                                                         Entry("DecreaseCharacterDamageTakenRule", 20),
                                                         Entry("OnlyOneArmyOnBattleRule", 0)));
  // Sides are matched by exact case, unlike rule words. A factor of -100 would make the divisor
  // 100 + factor zero, and a decrease of 101 would leave less than nothing. The last row turns
  // entry 2 into a rule whose factor is a hero's name, so its number 0 is refused.
  ExpectRefused(sound,
                {{"0/rule", R"("Fog")", "[0].rule: Can not handle Fog"},
                 {"0/rule", R"("41")", "[0].rule: Can not handle 41"},
                 {"0/factor", "-100", "[0].factor: "},
                 {"0/side", R"("ai")", "[0].side: "},
                 {"1/side", "", "[1].side: is missing"},
                 {"1/factor", "101", "[1].factor: "},
                 {"1/character", R"("HERO_BAREN")", "[1].character: "},
                 {"2/army", "8", "[2].army: "},
                 {"2/rule", R"("OneHeroMustOnBattleRule")", "[2].factor: must be a text"}},
                Rules::Read);
}

TEST_F(BattleRules, EveryShippedRuleCanBeRead) {
  for (const std::string& path : engine::Resources::List("Map/JammingRule", engine::Resources::Kind::Text))
    EXPECT_EQ(ErrorOf([&] { Rules::Read(BattleFile::Load(path)); }), "");
  // Team buffs hold their rules in table columns, so each is first turned into the JSON form and
  // then takes the same way through the reader.
  for (const auto& [id, row] : data::TeamBuffCsvData::Data) {
    for (int i = 0; i < std::ssize(row.Rule); ++i) {
      const std::string entry = state::JammingRules::ToJsonObject(row, i).ToString();
      EXPECT_EQ(ErrorOf([&] { Read({entry}); }), "") << entry;
    }
  }
}

TEST_F(BattleRules, TheLineupMustMeetEveryLimit) {
  const auto troopOf = [](EGender gender, int soldiers) {
    const auto& heroes = data::HeroesCsvData::Data;
    const int hero = std::ranges::find_if(heroes, [&](auto& row) { return GenderOf(row.first) == gender; })->first;
    return BattleTroopData{hero, BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(hero, soldiers, 4, {})};
  };
  const BattleTroopData him = troopOf(EGender::Male, chara::MaceKnight);
  const BattleTroopData her = troopOf(EGender::Female, chara::Archer);
  // The hero is named by record id text, not by number.
  const std::string needsHer = fmt::format(R"({{"rule":"OneHeroMustOnBattleRule","factor":"{}"}})",
                                           data::HeroesCsvData::RecordIdValue.at(her.Id));
  const std::string womenOnly = R"({"rule":"OnlyFemaleHeroOnBattleRule"})";
  struct Case {
    std::string rule;
    std::vector<BattleTroopData> allowed, refused;
  };
  // Each rule has a lineup that passes and one that fails. Army 4 is that of the mace knight, so
  // adding him breaks the third rule, and one man is enough to break the last.
  for (const Case& c : {Case{needsHer, {him, her}, {him}},
                        {Entry("GroupNumberRule", 2), {him, her}, {her}},
                        {Entry("OnlyOneArmyNotOnBattleRule", 0), {her}, {her, him}},
                        {womenOnly, {her}, {her, him}}}) {
    Read({c.rule});
    EXPECT_TRUE(CanStartBattleByJammingRule(c.allowed)) << c.rule;
    EXPECT_FALSE(CanStartBattleByJammingRule(c.refused)) << c.rule;
  }

  data::LocalizationMgr::Init();
  Read({womenOnly, needsHer});
  // Both limits must be reported, the required hero first, although the file names the women's
  // rule first.
  EXPECT_THAT(StartRefusalMessages(),
              testing::ElementsAre(testing::HasSubstr(data::Loc::Str(data::HeroesCsvData::NameKey(her.Id))),
                                   testing::EndsWith("," + AllowedText(EGender::Female))));
}

// The simulation relies on these bounds without checking them.
TEST(BattleConfig, ShippedValuesAreWithinWhatBattlesCanBear) {
  // There is no fixture here, so the configuration and, further down, the tables must be loaded
  // before their values are read.
  BattleConfig::Init();
  BoidConfig::Init();
  EXPECT_EQ(BattleConfig::BattleStartGroupBackDistance, 3.6_fi);
  EXPECT_EQ(BattleConfig::MaxSkillPointCount, 15);
  EXPECT_GT(BattleConfig::BossDashTick, 0);
  EXPECT_GT(BoidConfig::MinRadiusIgnoreInnerForce, 0);
  EXPECT_LE(BoidConfig::MinBattlePlaceInnerForce, BoidConfig::MaxBattlePlaceInnerForce);
  LoadTables();
  for (const auto& [id, row] : data::HeroesCsvData::Data)
    EXPECT_LT(BoidConfig::MinInnerForce, UnitHelper::GetMaxSteeringForce(id)) << id;
}

}  // namespace
}  // namespace battle
