// The red dots of the HUD: each lights up for its own reasons, and leaves the others dark.
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/LevelRewards.h"
#include "data/tables/MainQuest.h"
#include "features/home/rules/gates.h"
#include "proto/player.sproto.h"
#include "state/quests/activity_info.h"
#include "state/quests/quest_data.h"
#include "tests/features/home/home_test.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using testing::ElementsAre, testing::IsEmpty;

struct RedDots : HomeTest {
  void SetUp() override { LogIn(); }

  // Gives the client a player for whom no red dot is due. The state keeps his records, so a test can still change them.
  void BecomeContent(int level = 10) {
    player = state::Snapshot();
    player.level = level;
    player.vip = 0;
    player.gold = 0;
    player.seqNum = GameData::SeqNum();
    player.dailyInfo->buyGold = 1;
    for (const auto& row : data::LevelRewardsCsvData::Data) player.recordInfo->rewardedLevel.push_back(row.Level);
    player.levels.push_back(proto::Make(state::wire::Level{.id = 107, .str = 3}));
    player.heroes.push_back(proto::Make(state::wire::Hero{.id = HERO_BAREN, .lv = 10, .evl = 1}));
    // The clock moves on to an hour at which no free meal is served.
    std::int64_t time = core::TimeUtility::ToServerTime(core::TimeClock::Now());
    do {
      GameData::Update(player, time, 0, {}, false);
      time += 3600;
    } while (GameData::HasFreeEnergyAvailable());
    GameData::ActivityInfo = {};
  }

  std::vector<std::string> Lit() {
    HomeHUD& hud = Hud();
    hud.CheckHints();
    hud.Update();
    std::vector<std::string> lit;
    for (const auto& dot : {hud.eventHint, hud.hasNewMainQuestHint, hud.hasCompletedMainQuestHint, hud.dailyQuestHint,
                            hud.bagHint, hud.equipmentHint, hud.heroHint, hud.characterSkillTreeHint, hud.buyGoldHint,
                            hud.vipPackageHint, hud.sevenTargetRewardHint})
      if (dot->ActiveSelf()) lit.push_back(dot->name);
    return lit;
  }

  state::wire::Player player;
};

TEST_F(RedDots, EachReasonLightsItsOwnDot) {
  const struct {
    const char* reason;
    const char* dot;
    std::function<void()> make;
  } cases[] = {{"login reward", "eventHint", [&] { player.dailyInfo->loginRewardAvailable = true; }},
               {"a hero to love", "eventHint", [&] { player.dailyInfo->loveHeroAvailable = true; }},
               {"unrewarded hearts", "eventHint", [&] { player.dailyInfo->loveHeroHeart = 1; }},
               {"level reward", "eventHint", [&] { player.recordInfo->rewardedLevel.clear(); }},
               {"first purchase", "eventHint", [&] { player.recordInfo->totalPurchasedGem = 60; }},
               {"the server's word", "eventHint", [] { GameData::ActivityInfo.hasRewardSynServer = true; }},
               {"no gold bought", "buyGoldHint", [&] { player.dailyInfo->buyGold = 0; }},
               {"a VIP package", "vipPackageHint", [] { GameData::Player.VIP = 1; }},
               {"a chest in the bag", "bagHint", [] { GameData::UpdateAddItem(ITEM_RANDOM_EMBLEM_PACKAGE, 1); }},
               {"a hero can evolve", "heroHint", [] {
                  GameData::UpdateAddItem(ITEM_EMBLEM_BAREN, 600);
                  GameData::Player.Gold = 1'000'000;
                }}};
  for (const auto& [reason, dot, make] : cases) {
    SCOPED_TRACE(reason);
    BecomeContent();
    EXPECT_THAT(Lit(), IsEmpty());
    make();
    EXPECT_THAT(Lit(), ElementsAre(dot));
  }
}

TEST_F(RedDots, GearAndSkillTreeGoDarkWhenTheMeansAreSpent) {
  EXPECT_THAT(Lit(), testing::Not(testing::Contains("equipmentHint")));
  GameData::Hero(HERO_GRIZZLY)->Level = 2;  // now his equipment can be raised to his level
  EXPECT_THAT(Lit(), testing::IsSupersetOf({"equipmentHint", "characterSkillTreeHint"}));
  for (const int item : {ITEM_GOLD, ITEM_HILL_STONE, ITEM_RUNE, ITEM_NORMAL_RUNE})
    GameData::UpdateRemoveItem(item, GameData::ItemCount(item));
  EXPECT_THAT(Lit(), testing::Each(testing::Not(testing::AnyOf("equipmentHint", "characterSkillTreeHint"))));
}

TEST_F(RedDots, AReachedTargetKeepsItsButtonAfterTheSevenDays) {
  const int target = GameData::GetSevenDailyQuests().at(0)->Id;
  BecomeContent();
  ASSERT_TRUE(GameData::IsSevenLimitExpire());
  GameData::UpdateSevenDailyQuest({.id = target, .progress = 1, .progressTotal = 1});
  EXPECT_THAT(Lit(), ElementsAre("sevenTargetRewardHint"));
  EXPECT_TRUE(Hud().buttonSevenTargetReward->GetObject().ActiveSelf());
  GameData::UpdateSevenDailyQuest({.id = target, .progress = 1, .progressTotal = 1, .accepted = true});
  EXPECT_THAT(Lit(), IsEmpty());
  EXPECT_FALSE(Hud().buttonSevenTargetReward->GetObject().ActiveSelf());
}

TEST_F(RedDots, AFinishedQuestOutshinesAnOfferedOne) {
  BecomeContent();
  std::vector<int> sideQuests;
  for (const auto& [id, row] : data::MainQuestCsvData::Data)
    if (state::QuestData{.Id = id}.IsRandomQuest()) sideQuests.push_back(id);
  GameData::UpdateMainQuest({.id = sideQuests.at(0), .progress = 0, .progressTotal = 2, .slot = 1});
  GameData::UpdateMainQuest({.id = sideQuests.at(1), .progress = 1, .progressTotal = 2, .accepted = true, .slot = 2});
  EXPECT_THAT(Lit(), ElementsAre("hasNewMainQuestHint"));
  GameData::UpdateMainQuest({.id = sideQuests[1], .progress = 2, .progressTotal = 2, .accepted = true, .slot = 2});
  EXPECT_THAT(Lit(), ElementsAre("hasCompletedMainQuestHint"));
}

TEST_F(RedDots, AFinishedTaskOfTheDayCountsOnlyOnceThoseAreOpen) {
  const int task = GameData::GetDailyQuests().at(0)->Id;
  const int opening = LevelOf(Gate::DailyQuest);
  BecomeContent(opening - 1);
  GameData::UpdateDailyQuest({.id = task, .progress = 1, .progressTotal = 1});
  EXPECT_THAT(Lit(), IsEmpty());
  GameData::Player.Level = opening;
  EXPECT_THAT(Lit(), ElementsAre("dailyQuestHint"));
}

}  // namespace
}  // namespace features
