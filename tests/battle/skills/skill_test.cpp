/*
 * Follows skills through their life in the SkillManager, from creation over updates to action,
 * interruption and end, and checks the numbers they compute. ProbeSkill records its calls as
 * letters where their order matters, while PlainSkill carries the values of a record where points
 * and damage are checked. The last tests look at the settings, the skill table, the passive skills
 * and the records themselves.
 */
#include <gmock/gmock.h>

#include "battle/rules/battle_config.h"
#include "battle/skills/generic_skills.h"
#include "battle/skills/passive_skill.h"
#include "battle/skills/skill_factory.h"
#include "battle/states/abnormal_state.h"
#include "data/tables/Characters.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

using namespace data::ERId;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

// A skill with the values of its record and no behaviour.
class PlainSkill final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void OnAction() override {}
};

struct Skills : testing::Test {
  // Some tests replace settings in SkillConfig, which outlives the fixture.
  ~Skills() override { SkillConfig::ReadAllConfig(); }
  Hero& AddHeroOfSkillLevel(int level) {
    Hero& hero = field.AddHero(Side::Player, Field::AnyHero, {120, 48});
    const_cast<BattleHeroParam&>(hero.HeroParam()).SkillLevel = level;
    return hero;
  }

  Field field;
  Unit& caster = AddDummy(field, Side::Player, {100, 48});
};

TEST_F(Skills, ActOnceWhenChantAndDelayHaveRunOut) {
  const ProbeSkill& atOnce = ProbeSkill::Start(caster);
  const ProbeSkill& delayed = ProbeSkill::Start(caster, 0.5_fi);
  const ProbeSkill& chanted = ProbeSkill::Start(caster, 0.5_fi, 0.3_fi);
  field.Step(40);
  EXPECT_EQ(atOnce.calls, "CUAD");
  // 0.5 seconds are 12.5 steps and take 13, and one more update comes with the action, which makes
  // 14.
  EXPECT_EQ(delayed.calls, "C" + std::string(14, 'U') + "AD");
  // Chant and delay are rounded up apart: 8 steps for 0.3 and 13 for 0.5, plus the last update,
  // make 22. As one time of 0.8 they would give 21.
  EXPECT_EQ(chanted.calls, "C" + std::string(22, 'U') + "AD");
  EXPECT_EQ(chanted.Id, 3);
  EXPECT_TRUE(SkillManager::FindAll().empty());
}

TEST_F(Skills, CanBeInterruptedOnlyWhileTheyChant) {
  const struct {
    bool allowed;
    FInt delay, chant;
    int stepsBefore;
    std::string calls;
  } cases[] = {
      {true, 0.1_fi, 0.1_fi, 2, "CUUIUD"},
      {true, 0.1_fi, 0.1_fi, 3, "CUUUUUUUAD"},
      {false, 0.1_fi, 0.1_fi, 0, "CUUUUUUUAD"},
      {true, 0.1_fi, 0, 0, "CIUD"},
      {true, 0, 0, 0, "CIUAD"},  // the last update comes in the step of the action
  };
  // A chant of 0.1 seconds lasts 3 steps, so an interruption after 2 works and one after 3 comes
  // too late. One that works still lets a last update through before Deinit. Before its first step
  // a skill with a delay but no chant can be interrupted too.
  for (const auto& [allowed, delay, chant, stepsBefore, calls] : cases) {
    ProbeSkill& skill = ProbeSkill::Start(caster, delay, chant);
    skill.CanBeInterrupt = allowed;
    field.Step(stepsBefore);
    skill.Interrupt();
    field.Step(10);
    EXPECT_EQ(skill.calls, calls);
  }
}

TEST_F(Skills, AStunReachesTheSkillThroughItsCast) {
  Hero& hero = AddHeroOfSkillLevel(1);
  hero.SkillType = SKILL_RECOVER_TARGET;
  BaseSkill* skill = nullptr;
  hero.CastSkillEvent.Add(this, [&] {
    skill = SkillManager::FindAll().at(0);
    skill->CanBeInterrupt = true;
    // Adding to ActionDelayTime alone lengthens the chant, which is the part beyond
    // ActionFireTime, so the stun finds the skill still open to interruption.
    skill->ActionDelayTime += 1;
  });
  hero.StartCastSkill();
  ASSERT_TRUE(field.StepUntil([&] { return skill != nullptr; }));
  hero.AddAbnormalState(Make<SBUnitStateStun>(hero, 1));
  field.Step();
  EXPECT_TRUE(SkillManager::FindAll().empty());
  EXPECT_FALSE(skill->IsActionFired);
}

TEST_F(Skills, AnErrorEndsItsSkillAlone) {
  for (const auto& [failing, calls] : {std::pair{'U', "CUD"}, {'A', "CUAD"}, {'D', "CUAD"}}) {
    ProbeSkill& broken = ProbeSkill::Start(caster);
    const ProbeSkill& sound = ProbeSkill::Start(caster);
    broken.hook = [failing](char call) {
      if (call == failing) throw std::runtime_error("out of order");
    };
    field.Step(3);
    // An error in the update skips the action, yet Deinit still follows. One in the action or in
    // Deinit changes no call.
    EXPECT_EQ(broken.calls, calls);
    EXPECT_EQ(sound.calls, "CUAD");
    // The number in the message is not the Id, as the first broken skill has Id 1.
    EXPECT_THAT(field.TakeErrors(), ElementsAre(HasSubstr("out of order | skill 2")));
  }
}

TEST_F(Skills, OneThatCannotBeMadeIsLoggedAndTakesNoId) {
  EXPECT_EQ(SkillManager::CreateSkill(4, caster), nullptr);
  EXPECT_THAT(field.TakeErrors(), ElementsAre(HasSubstr("Cann't find skill 4")));
  SkillConfig::Replace(SKILL_RECOVER_TARGET, "{}");
  EXPECT_EQ(SkillManager::CreateSkill(SKILL_RECOVER_TARGET, caster), nullptr);
  EXPECT_THAT(field.TakeErrors(), ElementsAre(HasSubstr("key HealPoint is missing")));
  SkillConfig::ReadAllConfig();
  // Id 1 shows that the failures before took no number.
  EXPECT_EQ(SkillManager::CreateSkill(SKILL_RECOVER_TARGET, caster)->Id, 1);
}

TEST_F(Skills, AResetEndsThemAndAClearOnlyForgets) {
  const ProbeSkill& ended = ProbeSkill::Start(caster, 1);
  SkillManager::Reset();
  const ProbeSkill& forgotten = ProbeSkill::Start(caster, 1);
  SkillManager::Clear();
  field.Step();
  // Reset calls Deinit without the action, Clear drops the skill without a call, and after Reset
  // the numbering starts at 1 again.
  EXPECT_EQ(ended.calls, "CD");
  EXPECT_EQ(forgotten.calls, "C");
  EXPECT_EQ(forgotten.Id, 1);
}

TEST_F(Skills, TakeTheirRecordAtTheCastersLevelAsFarAsItGoes) {
  const data::SkillRecord& record = data::SkillCsvData::At(SKILL_FIRE_METEOR);
  const int last = static_cast<int>(record.BaseDamage.size());
  // A level below 1 counts as 1, and one beyond the record's list counts as its last.
  for (const auto& [casterLevel, level] : {std::pair{0, 1}, {3, 3}, {99, last}}) {
    const PlainSkill skill(SKILL_FIRE_METEOR, AddHeroOfSkillLevel(casterLevel));
    EXPECT_EQ(skill.Level, level);
    EXPECT_EQ(skill.BasePoint, record.BaseDamage[level - 1]);
  }
  const PlainSkill meteor(SKILL_FIRE_METEOR, caster);
  EXPECT_EQ(meteor.TargetSide, Side::Ai);
  EXPECT_EQ(meteor.Spec(), EDamageSourceSpecialization::Blast);
  EXPECT_EQ(meteor.ActionDelayTime, FInt(record.ActionDelay) + FInt(record.ChantTime));
  EXPECT_EQ(PlainSkill(SKILL_PRAY_HEAL, caster).TargetSide, Side::Player);
}

TEST_F(Skills, ComputeTheirPointsFromTheCasterAsHeWasAndTheLastRuleThatFits) {
  JammingRuleManager::Add(DamageSkillJammingRule{{Side::Player}, ESkillDamageType::All, 300});
  // This rule decides, with 50 percent. It comes after the 300, and the two below do not fit, one
  // by its damage type and one by its side.
  JammingRuleManager::Add(DamageSkillJammingRule{{Side::Player}, ESkillDamageType::AOE, 50});
  JammingRuleManager::Add(DamageSkillJammingRule{{Side::Player}, ESkillDamageType::DOT, 10});
  JammingRuleManager::Add(DamageSkillJammingRule{{Side::Ai}, ESkillDamageType::AOE, 10});
  caster.BaseMagic = 40.9_fi;
  PlainSkill skill(SKILL_EARTHQUAKE, caster);
  // The skill took the attack of 50 when it was made, so this no longer reaches it.
  caster.BaseDamage = 9999;
  skill.PhysicalFactor = 2;
  skill.MagicalFactor = 10;
  skill.BasePoint = 20;
  skill.AdjustBasePoint = 3;
  // 50 * 2 is 100, the magic of 40.9 counts as 40 and gives 400, and 20 + 3 are 23. The rule
  // halves 523 to 261.
  EXPECT_EQ(skill.CalculateSkillDamagePoint(), (100 + 400 + 23) / 2);
  skill.DamageType = EDamageType::Magical;
  EXPECT_EQ(skill.CalculateSkillDamagePoint(), (400 + 23) / 2);
  skill.DamageType = EDamageType::None;
  EXPECT_EQ(skill.CalculateSkillDamagePoint(), 0);
  // The rules are for damage, so healing is not halved.
  EXPECT_EQ(skill.CalculateSkillHealPoint(), 423);
}

TEST_F(Skills, MeetTheDefenceOfTheirOwnTypeLessThePenetration) {
  Unit& target = AddDummy(field, Side::Ai, {50, 48});
  target.BaseArmor = 1700;
  target.BaseMagicDef = 9000;
  caster.ArmorPenetration = 100;
  // 1700 less a penetration of 100 leaves 1600, which halves the damage.
  EXPECT_EQ(PlainSkill(SKILL_EARTHQUAKE, caster).Hit(target, 1000), 500);
  EXPECT_EQ(PlainSkill(SKILL_LIGHTNING, caster).Hit(target, 1000), 250);
  EXPECT_EQ(PlainSkill(SKILL_PRAY_HEAL, caster).Hit(target, 1000), 0);
  caster.ArmorPenetration = 5000;
  // More penetration than armour counts as no defence and adds nothing to the 1000.
  EXPECT_EQ(PlainSkill(SKILL_EARTHQUAKE, caster).Hit(target, 1000), 1000);
  EXPECT_EQ(PlainSkill(SKILL_EARTHQUAKE, caster).Hit(target, -5), 0);
  target.DifferentLevel = 30;
  EXPECT_LT(PlainSkill(SKILL_EARTHQUAKE, caster).Hit(target, 1000), 1000);
}

TEST_F(Skills, LogTheTermsOfTheirDamageOnRequest) {
  PlainSkill skill(SKILL_EARTHQUAKE, caster);
  Unit& target = AddDummy(field, Side::Ai, {50, 48});
  target.BaseArmor = 1600;
  const engine::LogCapture log(engine::LogLevel::Info);
  // The capture spans both rounds, so the silent one must come first. After the second the target
  // has taken two equal hits, and half its loss is the damage of one.
  for (const bool isWanted : {false, true}) {
    BattleConfig::PrintSkillLog = isWanted;
    skill.Hit(target, skill.CalculateSkillDamagePoint());
    EXPECT_EQ(log.Contains(fmt::format("= {} points", skill.CalculateSkillDamagePoint())), isWanted);
    EXPECT_EQ(log.Contains(fmt::format("defence 1600, level factor 1: {} damage", LossOf(target) / 2)), isWanted);
  }
  BattleConfig::PrintSkillLog = false;
}

TEST_F(Skills, RepeatFromTheStepAfterTheirAction) {
  class Drum final : public RepeateDamageSkill {
   public:
    using RepeateDamageSkill::RepeateDamageSkill;
    void OnRepeat() override { beats.push_back(BattleData::BattleFrameCount); }
    std::vector<int> beats;
  };
  const std::pair<const char*, std::vector<int>> cases[] = {
      {R"({"RepeatCount": 3, "RepeatInterval": 5})", {2, 7, 12}},
      {R"({"RepeatCount": 2, "RepeatInterval": 1})", {2, 3}},
      {R"({"RepeatInterval": 5})", {2}},
  };
  for (const auto& [settings, beats] : cases) {
    SkillConfig::Replace(SKILL_TORNADO, settings);  // the skill's record has no delay
    Drum& drum = *Make<Drum>(SKILL_TORNADO, caster);
    SkillManager::Add(drum);
    // GameUpdate is called without the field, so the loop counts the frames itself. The action
    // falls in frame 1 and the first beat in frame 2; a count of 3 at an interval of 5 then gives
    // 7 and 12. Without a count there is one beat.
    for (BattleData::BattleFrameCount = 1; !SkillManager::FindAll().empty(); ++BattleData::BattleFrameCount)
      SkillManager::GameUpdate();
    EXPECT_EQ(drum.beats, beats);
  }
  SkillConfig::Replace(SKILL_TORNADO, R"({"RepeatInterval": 0})");
  EXPECT_THROW(Drum(SKILL_TORNADO, caster), std::runtime_error);
}

TEST_F(Skills, ASectorLiesBeforeTheCasterAsHeStandsNow) {
  class Sweep final : public OnceSectorDamageSkill {
   public:
    using OnceSectorDamageSkill::OnceSectorDamageSkill;
    void OnAction() override {}
  };
  SkillConfig::Replace(SKILL_SHOCK_WAVE, R"({"DamageRadius": 20, "DamageTheta": 90})");
  const Sweep sweep(SKILL_SHOCK_WAVE, caster);
  // The caster moves after the skill was made, so an area fixed at that time would fail the checks
  // below.
  caster.SetMapPos({50, 50});
  caster.ChangeDirection({0, 1});
  // 9 across and 10 ahead is 42 degrees off the axis, within 45, while 11 across is about 48. The
  // last point is 21 ahead, past the radius of 20.
  EXPECT_TRUE(sweep.GeneraterDamageArea().IsInSector(FVector2(59, 60)));
  EXPECT_FALSE(sweep.GeneraterDamageArea().IsInSector(FVector2(61, 60)));
  EXPECT_FALSE(sweep.GeneraterDamageArea().IsInSector(FVector2(50, 71)));
}

TEST(SkillSettings, ABadValueNamesFileAndKey) {
  const SkillSettings settings("Stomp", core::JSONObject::Parse(R"({"A": 1.5, "B": "2", "C": 1e12, "D": 0})"));
  // A count may not be a fraction, a string, a number too large, zero or missing. Int takes the
  // zero.
  for (const std::string key : {"A", "B", "C", "D", "E"})
    EXPECT_THAT([&] { settings.Count(key); }, ThrowsMessage<std::runtime_error>(HasSubstr("Stomp: key " + key)));
  EXPECT_EQ(settings.Int("D"), 0);
}

TEST(SkillTable, RefusesASecondClassForAnId) {
  SkillTable table;
  table.Add<PlainSkill>(31, 51);
  EXPECT_TRUE(table.Contains(51));
  EXPECT_THROW(table.Add<TargetRecoverSkill>(51), std::runtime_error);
}

TEST(BattlePassiveSkill, HelpsOnlyAgainstItsOwnKindOfTroop) {
  EXPECT_EQ(BattlePassiveSkill::GetDamageMadeFactor(111, 2, false), 0.15_fi);
  EXPECT_EQ(BattlePassiveSkill::GetDamageMadeFactor(114, 8, true), 0.05_fi);
  // Skill 111 gives 0.15 for a 2 above and nothing for a 1 here.
  for (const int skill : {108, 111, 115}) EXPECT_EQ(BattlePassiveSkill::GetDamageMadeFactor(skill, 1, false), 0);
}

// If a skill cannot be paid for or aimed, the skill AI waits for its caster for ever.
TEST_F(Skills, EveryRecordCanBeMadeAndCastByTheComputer) {
  SkillConfig::ReadAllConfig();  // a bad file would log an error
  for (const auto& [rid, record] : data::SkillCsvData::Data) {
    SCOPED_TRACE(rid);
    const PlainSkill skill(rid, caster);
    EXPECT_THAT(record.TargetTeam, testing::AnyOf("Friendly", "Enemy"));
    // A cost above the most points a team can hold could never be paid.
    EXPECT_LE(record.Mana, BattleConfig::MaxSkillPointCount);
    EXPECT_TRUE(record.DamageType.empty() || skill.DamageType != EDamageType::None);
    // The level is limited by the length of BaseDamage, so a shorter parameter list would have no
    // entry for the highest levels.
    EXPECT_EQ(record.Parameter1.size(), record.BaseDamage.size());
    EXPECT_EQ(record.Parameter2.size(), record.BaseDamage.size());
  }
  // A chasing group that is slowed to almost nothing never speeds up again.
  EXPECT_THAT(data::SkillCsvData::At(SKILL_POISON).Parameter1, testing::Each(testing::Lt(95)));
}

}  // namespace
}  // namespace battle
