// Locks, due tutorials and the targets of every "go to".
#include "features/home/rules/due_tutorial.h"
#include "features/home/rules/gates.h"
#include "features/home/rules/routes.h"
#include "state/guild/guild_data.h"
#include "state/levels/level_data.h"
#include "tests/features/home/home_test.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using To = Route::To;

struct HomeRules : HomeTest {
  void SetUp() override { LogIn(); }
  static Route OfQuest(std::string_view type, const std::vector<int>& levels = {}) {
    return Route::OfQuest({.Id = 1}, type, levels);
  }
};

TEST_F(HomeRules, AGateOpensAtTheLevelThatItsRefusalNames) {
  for (const Gate gate : {Gate::Troops, Gate::Corps, Gate::Crusade, Gate::Arena, Gate::DailyQuest, Gate::Guild}) {
    GameData::Player.Level = LevelOf(gate);
    EXPECT_TRUE(Passes(gate)) << int(gate);
    --GameData::Player.Level;
    EXPECT_FALSE(Passes(gate)) << int(gate);
    ASSERT_TRUE(See("ToastBad"));
    Pass(0.2f);
    if (gate == Gate::Corps) continue;  // its message names no level
    EXPECT_THAT(engine::Scenes::Find("ToastBad")->GetBelow<engine::Label>()->text,
                testing::HasSubstr(std::to_string(LevelOf(gate))));
  }
}

TEST_F(HomeRules, TutorialsFallDueInTheirOrder) {
  auto& record = Become(70, {107, 109, 202});
  GameData::Player.VIP = 9;
  GameData::GuildData.Id = 5;
  const std::pair<int, std::string_view> order[] = {{108, "TutorialUnlockDailyQuest"},
                                                    {111, "TutorialUnlockCompetitionArena"},
                                                    {109, "TutorialUnlockTroopsChallenge"},
                                                    {107, "TutorialUnlockEliteLevel"},
                                                    {117, "TutorialUnlockTroopsChallengeBattleSoul"},
                                                    {203, "TutorialUnlockGuild"},
                                                    {116, "TutorialUnlockTroopsChallengeGold"},
                                                    {114, "TutorialUnlockSkillTree"},
                                                    {110, "TutorialUnlockCorpsChallenge"},
                                                    {204, "TutorialUnlockHeroSpar"},
                                                    {113, "TutorialUnlockCrusadeChallenge"},
                                                    {205, "TutorialUnlockHeroSparSlot"},
                                                    {103, "TutorialHeroEquipment"},
                                                    {115, "TutorialUnlockRandomQuest"},
                                                    {202, "TutorialUnlockShop"},
                                                    {201, "TutorialExploreMeal"},
                                                    {208, "TutorialUnlockGuildTeam"},
                                                    {206, "TutorialUnlockHeroEmblem"},
                                                    {211, "TutorialUnlockGuildSports"}};
  GameData::GuildData.OpenGuildTeam = true;
  for (const auto& [id, className] : order) {
    EXPECT_EQ(DueTutorial(false), className);
    if (id == 211) EXPECT_EQ(DueTutorial(true), "") << "not after a battle on the tower";
    record.showedTutorial.push_back(id);
  }
  EXPECT_EQ(DueTutorial(false), "");
}

TEST_F(HomeRules, TheGuidedStartComesBeforeAllOtherTutorials) {
  auto& record = Become(70);
  const std::tuple<int, bool, std::string_view> steps[] = {{4, false, "TutorialExploreTreasure"},
                                                           {5, true, "TutorialChangeName"},
                                                           {5, false, "TutorialBattleLevel1"},
                                                           {6, false, "TutorialBattleLevel2"},
                                                           {7, false, "TutorialHeroUpgrade"}};
  for (const auto& [step, nameless, className] : steps) {
    record.tutorial = step;
    record.needSetName = nameless;
    EXPECT_EQ(DueTutorial(false), className);
  }
}

TEST_F(HomeRules, EachTypeOfQuestHasItsTarget) {
  const std::tuple<std::string_view, To, To> types[] = {// on the board, of the day
                                                        {"Level", To::Levels, To::Nowhere},
                                                        {"AllItem", To::Levels, To::Nowhere},
                                                        {"KillHero", To::Chapter, To::Nowhere},
                                                        {"CompleteNormalLevel", To::Levels, To::Levels},
                                                        {"CompleteElitelLevel", To::Levels, To::Levels},
                                                        {"UpgradeHeroTo", To::Hero, To::Nowhere},
                                                        {"BreakHero", To::Hero, To::Hero},
                                                        {"EvolveEquipment", To::Hero, To::Hero},
                                                        {"TroopsBattle", To::Nowhere, To::Troops},
                                                        {"TroopsBattleSoul", To::Troops, To::TroopsMode},
                                                        {"ArenaWin", To::Arena, To::Arena},
                                                        {"CrusadeBattle", To::Crusade, To::Crusade},
                                                        {"CorpsBattle", To::Corps, To::Corps},
                                                        {"corpsbattle", To::Nowhere, To::Nowhere}};
  for (const auto& [type, board, daily] : types) {
    EXPECT_EQ(OfQuest(type, {203}).to, board) << type;
    EXPECT_EQ(Route::OfDailyQuest(type).to, daily) << type;
  }
  EXPECT_EQ(Route::OfDailyQuest("TroopsBattleSoul").number, 2);
  EXPECT_EQ(OfQuest("CompleteElitelLevel").levels, std::vector{GameData::GetNewestLevel(true)->Id});
  EXPECT_EQ(OfQuest("EvolveHeroStarTo").hero.page, HomeHUD::HeroPage::Ability);
  EXPECT_TRUE(OfQuest("UpgradeHero").hero.hero->CanUpgrade());
  GameData::Player.BattleSoul = 0;
  EXPECT_EQ(OfQuest("UpgradeHero").hero.hero, GameData::GetHeroes(state::HeroData::HeroType::None).front())
      << "nobody can: the weakest";
}

TEST_F(HomeRules, WhatIsOutOfReachIsRefusedWithItsReason) {
  Become(10, {101, 201});
  const std::pair<Route, int> refusals[] = {{Route::ToChapter(3, false), LOC_CHAPTER_LOCK},
                                            {Route::ToLevels({301, 101}), LOC_CHAPTER_LOCK},
                                            {Route::ToLevels({10101}), LOC_CHAPTER_LOCK},
                                            {OfQuest("CompleteElitelLevel"), LOC_ELITE_LOCK},
                                            {OfQuest("UpgradeEquipment"), LOC_EQUIPMENT_LEVEL_UP_LOCK},
                                            {OfQuest("EvolveEquipment"), LOC_EQUIPMENT_EVOLVE_LOCK}};
  for (const auto& [route, text] : refusals) EXPECT_EQ(route.refusal, Str(text));
  EXPECT_THAT(Route::OfDailyQuest("TroopsBattleGold").refusal, testing::HasSubstr("24"));
  EXPECT_EQ(Route::ToChapter(2, false).to, To::Chapter);
}

TEST_F(HomeRules, UnknownLevelsAreLeftOutOfARoute) {
  EXPECT_EQ(Route::ToLevels({}).to, To::Nowhere);
  EXPECT_EQ(Route::ToLevels({0}).to, To::Nowhere);
  EXPECT_EQ(Route::ToLevels({199, 102}).levels, std::vector{102});
}

TEST_F(HomeRules, WithoutAnEliteRecordItsQuestLeadsToTheChapter) {
  Become(20, {101});
  const Route route = OfQuest("CompleteElitelLevel");
  EXPECT_EQ(std::tuple(route.to, route.number, route.elite), std::tuple(To::Chapter, 1, true));
}

}  // namespace
}  // namespace features
