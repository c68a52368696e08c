// A sample of what `./check battles` fights in full.
#include <gmock/gmock.h>

#include "data/tables/Boss.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "tests/battle/field.h"
#include "tests/battle/survey/trial.h"
#include "tests/state/tables.h"

namespace battle {
namespace {

struct Survey : testing::Test {
  Survey() { LoadTables(); }
};

TEST_F(Survey, GoldenBattlesEndWithTheirHashes) {
  for (const auto& [trial, hash] : GoldenBattles()) {
    const TrialResult result = Fight(trial);
    EXPECT_EQ(result.fault, "");
    EXPECT_EQ(result.lastHash, hash) << fmt::format("level {} now ends with {:#018x}", trial.level, result.lastHash);
  }
}

TEST_F(Survey, ANewcomerWhoOnlyFollowsTheTutorialsWinsTheFirstChapter) {
  for (int level = 101; level <= 110; ++level)
    for (int seed = 1; seed <= 3; ++seed) {
      const TrialResult result = Fight({.level = level, .seed = seed, .replays = false, .isNewcomer = true});
      EXPECT_EQ(result.fault, "");
      EXPECT_EQ(result.outcome, EBattleOutcome::Won) << "level " << level << ", seed " << seed;
    }
}

// Some skills belong to no hero, so five heroes learn each of them in turn.
TEST_F(Survey, EverySkillIsCastInAWholeBattle) {
  auto& heroes = state::Rows<data::HeroesCsvData>();
  const int learners[] = {100, 101, 105, 106, 109};
  std::set<int> uncast;
  for (const auto& [id, skill] : data::SkillCsvData::Data) uncast.insert(id);
  for (int seed = 1; seed <= 30 && !uncast.empty(); ++seed) {
    Trial trial = {.level = 310, .seed = seed};
    for (const int skill : uncast | std::views::take(5)) {
      trial.heroes.push_back(learners[trial.heroes.size()]);
      heroes[trial.heroes.back()].Skill = skill;
    }
    const TrialResult result = Fight(trial);
    EXPECT_EQ(result.fault, "") << "with the skills from " << *uncast.begin();
    for (const int skill : result.skills) uncast.erase(skill);
  }
  EXPECT_THAT(uncast, testing::IsEmpty());
}

// All but the boss of the prologue, who follows a script and is never beaten. His own test plays it.
TEST_F(Survey, EveryKindOfBossIsFoughtToTheEnd) {
  std::set<int> met;
  for (const int level : {110, 420, 720, 920, 1120}) {
    const TrialResult result = Fight({level});
    EXPECT_EQ(result.fault, "") << level;
    met.insert(result.units.begin(), result.units.end());
  }
  using namespace data::ERId;
  EXPECT_THAT(met,
              testing::IsSupersetOf({BOSS_DRAGON, BOSS_ICE_BEAR, BOSS_ICE_BEAR_SON, BOSS_DESERT_WOLF, BOSS_MINOTAUR}));
}

}  // namespace
}  // namespace battle
