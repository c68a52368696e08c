// Every skill with the record and the settings that the game ships.
#include <gmock/gmock.h>

#include "battle/groups/battle_group_manager.h"
#include "data/tables/Effects.h"
#include "tests/battle/hero_skills/skirmish.h"

namespace battle {
namespace {

using namespace data::ERId;

std::vector<int> AllSkillIds() {
  LoadTables();
  std::vector<int> rids;
  for (const auto& [rid, record] : data::SkillCsvData::Data) rids.push_back(rid);
  return rids;
}

// What a skill has failed to clean up: endless effects that still play, damage totals that still stand, and models that
// are still there.
std::vector<std::string> LeftOvers(const Field& field) {
  std::vector<std::string> left;
  const auto has = [](const auto& cues, auto id) {
    return std::ranges::any_of(cues, [&](const auto& cue) { return cue.id == id; });
  };
  const std::vector<cue::StopEffect> stops = field.Cues<cue::StopEffect>();
  for (const cue::Effect& effect : field.Cues<cue::Effect>()) {
    if (data::EffectsCsvData::LiveTime(effect.rid) <= 0 && !has(stops, effect.id))
      left.push_back(fmt::format("effect {}", effect.rid));
  }
  constexpr int RunningTotal = 6;
  for (const cue::Text& text : field.Cues<cue::Text>())
    if (text.rid == RunningTotal && !has(field.Cues<cue::EndText>(), text.id)) left.push_back("running total");
  for (const cue::Model& model : field.Cues<cue::Model>())
    if (!has(field.Cues<cue::RemoveModel>(), model.id)) left.push_back("model");
  return left;
}

void SetSkillLevel(Hero& hero, int level) { const_cast<BattleHeroParam&>(hero.HeroParam()).SkillLevel = level; }

// States end with their units, so what is left when all are dead was left by the skill.
void ExpectCleanEnd(Skirmish& scene) {
  scene.FinishSkills();
  for (Unit* const unit : BattleObjectManager::FindUnit(ETeamSide::All)) {
    unit->StateBuff.RemoveModifier(EUnitStateModiferType::AttackImmune);
    unit->MadeDamage(DebugDamageSource(), unit->CurHitPoint, true, false);
  }
  EXPECT_THAT(LeftOvers(scene), testing::IsEmpty());
  EXPECT_THAT(scene.TakeErrors(), testing::IsEmpty());
}

TEST(RealSkills, WorkAtTheFirstAndTheLastLevelWhenCastByAHero) {
  for (const int rid : AllSkillIds()) {
    for (const int level : {1, static_cast<int>(data::SkillCsvData::At(rid).BaseDamage.size())}) {
      SCOPED_TRACE(fmt::format("skill {} at level {}", rid, level));
      Skirmish scene;
      const int groupCount = BattleGroupManager::GroupCount();
      SetSkillLevel(*scene.caster, level);
      scene.caster->SkillType = rid;
      scene.caster->StartCastSkill();
      // The tutorial's meteor skill ends in the step in which it is made, so the test learns of it by an event.
      bool isFired = false;
      scene.caster->CastSkillEvent.Add(&isFired, [&] {
        isFired = true;
        EXPECT_EQ(SkillManager::FindAll().at(0)->Level, level);
      });
      ASSERT_TRUE(scene.StepUntil([&] { return isFired; }));
      scene.FinishSkills();
      const bool hasSummoned = BattleGroupManager::GroupCount() > groupCount;
      if (!hasSummoned) scene.Settle();
      EXPECT_EQ(hasSummoned || !scene.Outcome().empty(), rid != SKILL_RECOVER_TARGET);
      ExpectCleanEnd(scene);
    }
  }
}

// By the table few skills can be interrupted, and only while chanting. Here all can, with the whole delay as chant, and
// even after the action.
TEST(RealSkills, CanBeInterruptedAtAnyStep) {
  for (const int rid : AllSkillIds()) {
    bool isAtWork = true;
    for (int step = 0; isAtWork; ++step) {
      SCOPED_TRACE(fmt::format("skill {} after {} steps", rid, step));
      Skirmish scene;
      BaseSkill* const skill = scene.Cast(rid);
      ASSERT_TRUE(skill);
      scene.Step(step);
      isAtWork = !SkillManager::FindAll().empty();
      skill->CanBeInterrupt = true;
      skill->ActionFireTime = -1;
      if (isAtWork) skill->Interrupt();
      scene.Step();
      EXPECT_THAT(SkillManager::FindAll(), testing::IsEmpty());
      ExpectCleanEnd(scene);
    }
  }
}

// An interrupted cast does not stop the axes' effect, so it must end by itself.
TEST(RealSkills, TheWindAxesAreSeenUntilTheyMeet) {
  Skirmish scene;
  scene.Cast(SKILL_WIND_AXE);
  ASSERT_TRUE(scene.StepUntil([&] { return !scene.Cues<cue::StopEffect>().empty(); }));
  EXPECT_LT(scene.Steps() / 25.f, data::EffectsCsvData::LiveTime(EFFECT_WIND_AXE));
}

TEST(RealSkills, EndWithoutEnemiesAndAfterTheirCastersDeath) {
  enum class Loss { EnemiesBefore, EnemiesDuring, FriendsBefore, FriendsDuring };
  for (const int rid : AllSkillIds()) {
    for (const Loss loss : {Loss::EnemiesBefore, Loss::EnemiesDuring, Loss::FriendsBefore, Loss::FriendsDuring}) {
      SCOPED_TRACE(fmt::format("skill {}, loss {}", rid, static_cast<int>(loss)));
      Skirmish scene;
      if (loss == Loss::EnemiesBefore) scene.KillSide(Side::Ai);
      if (loss == Loss::FriendsBefore) scene.KillSide(Side::Player);
      ASSERT_TRUE(scene.Cast(rid));
      if (loss == Loss::EnemiesDuring) scene.KillSide(Side::Ai);
      if (loss == Loss::FriendsDuring) scene.KillSide(Side::Player);
      scene.FinishSkills();
      EXPECT_THAT(scene.TakeErrors(), testing::IsEmpty());
    }
  }
}

TEST(RealSkills, HaveTheDelaysThatTheirScriptsNeed) {
  LoadTables();
  const auto delay = [](int rid) {
    return FInt(data::SkillCsvData::ActionDelay(rid)) + FInt(data::SkillCsvData::ChantTime(rid));
  };
  EXPECT_GE(delay(SKILL_BURST_LIGHT), 0.72_fi);  // the beam lights up in step 20
  EXPECT_LE(delay(SKILL_OCEAN_RUSH), 0.27_fi);   // the second fish comes in step 8
  EXPECT_EQ(delay(SKILL_TORNADO), 0);            // these two travel from their first step
  EXPECT_EQ(delay(SKILL_CROSS_SLASH), 0);
}

}  // namespace
}  // namespace battle
