/*
 * Checks the rules behind the world map as plain functions, without putting a map view on the
 * screen. Progress goes in through SetLevel and WinLevels, which feed GameData with answers such
 * as a server sends; the rules then read it from there or take a level as an argument. The fixture
 * sets up GameData before each test, so a test states the progress it relies on. Many expected
 * values follow from the data tables, so a changed row can fail a test here.
 */
#include <gmock/gmock.h>

#include "data/tables/Localization.h"
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "data/tables/MapLevelChest.h"
#include "features/worldmap/level/level_rules.h"
#include "proto/quests.sproto.h"
#include "tests/features/worldmap/progress.h"
#include "tests/state/tables.h"
#include "tests/ui/fixture.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using testing::ElementsAre;
using testing::IsEmpty;

struct MapRules : ui::UiTest {
  MapRules() { GameData::Init(); }
};

TEST_F(MapRules, ALevelLooksAsItsKindAndItsStarsSay) {
  // Level 101 is a plain spot: once won it can't be tapped, and it shows no stars even with 3.
  // Flagged levels stay tappable after a win.
  const struct {
    int level, star;
    NodeLook look;
  } cases[] = {{101, 0, {"Map_Spot_Locked_Normal", "", true, 0}},
               {101, 3, {"Map_Spot_Finished_Normal", "", false, 0}},
               {102, 0, {"Map_Spot_Flag_RedSpot", "Map_Spot_Flag_Red", true, 0}},
               {102, 2, {"Map_Spot_Flag_BlueSpot", "Map_Spot_Flag_Blue", true, 2}},
               {110, 0, {"Map_Spot_Flag_RedSpot", "Map_Spot_Boss", true, 0}},
               {10103, 1, {"Map_Spot_Flag_BlueSpot", "Map_Spot_Flag_Blue", true, 1}}};
  for (const auto& [level, star, wanted] : cases) {
    const NodeLook look = LookOfLevel(level, star);
    EXPECT_EQ(std::tie(look.spot, look.mark, look.tappable, look.stars),
              std::tie(wanted.spot, wanted.mark, wanted.tappable, wanted.stars))
        << level << " with " << star;
  }
}

TEST_F(MapRules, AQuestMarksTheLevelsThatCanStillBeFought) {
  WinLevels(1, false, 3);
  // 101 and 103 are won and drop out, while 102 is won too but can be fought again.
  EXPECT_THAT(GetNeedLevels(101, 105), ElementsAre(102, 104, 105));
  EXPECT_THAT(GetNeedLevels(110, 201), ElementsAre(110, 201));
  for (const auto& [from, to] : {std::pair(0, 105), {101, 0}, {105, 101}, {150, 205}})
    EXPECT_THAT(GetNeedLevels(from, to), IsEmpty()) << from << " to " << to;
}

TEST_F(MapRules, AChestOpensForExactlyItsStarsAndOnlyOnce) {
  using enum ChapterChest::Status;
  // Nine wins and 2 stars on 110 give 14, not 29, since only some levels count: four of the nine
  // give 12, and 110 adds 2. One more star reaches the 15 set here.
  state::Rows<data::MapLevelChestCsvData>()[MAP_CHEST_1].Stars = 15;
  WinLevels(1, false, 9);
  SetLevel(110, 2);
  EXPECT_EQ(ChestOf(1, false).stars, 14);
  EXPECT_EQ(ChestOf(1, false).status, NOT);
  SetLevel(110, 3);
  EXPECT_EQ(ChestOf(1, false).status, TODO);
  EXPECT_EQ(ChestOf(1, true).status, NOT);
  EXPECT_TRUE(HasChestToClaim(1, 3, false));
  EXPECT_FALSE(HasChestToClaim(2, 3, false));
  GameData::Update(state::wire::ReceiveMapChest::response{}, ChestOf(1, false).id);
  EXPECT_EQ(ChestOf(1, false).status, DONE);
  EXPECT_FALSE(HasChestToClaim(1, 3, false));
  EXPECT_EQ(ChestOf(99, false).id, 0);
}

TEST_F(MapRules, TheFirstThingMissingIsTold) {
  const int all = data::MapLevelCsvData::NumOfTime(102);
  // Level 102 costs 6 energy, so five sweeps need 30 and 29 is refused; 10101 costs 12, so they
  // need 60. Where several things are missing, the row fixes which is told first.
  const struct {
    state::LevelData level;
    Supplies has;
    int battle, sweep, fiveMore;
  } cases[] = {{{102, 3, 0}, {30, 5, true}, 0, 0, 0},
               {{102, 3, 0}, {29, 5, true}, 0, 0, LOC_NO_ENOUGH_ENERGY_TO_RUSH},
               {{102, 3, 0}, {30, 4, true}, 0, 0, LOC_NO_ENOUGH_TICKET_TO_RUSH},
               {{102, 3, 0}, {30, 0, true}, 0, LOC_INSUFFCIENT_SWEEP, LOC_NO_ENOUGH_TICKET_TO_RUSH},
               {{102, 3, all}, {5, 0, true}, LOC_NO_ENOUGH_ENERGY, LOC_INSUFFCIENT_HP, LOC_NO_ENOUGH_ENERGY_TO_RUSH},
               {{102, 3, all}, {30, 5, true}, LOC_CANT_BATTLE_TODAY, LOC_NOT_FIGHT, LOC_CANT_BATTLE_TODAY},
               {{102, 2, 0}, {30, 5, true}, 0, LOC_INSUFFCIENT_LEVEL_STAR, 0},
               {{102, 2, 0}, {30, 5, false}, 0, LOC_INSUFFCIENT_LEVEL, 0},
               {{10101, 3, 0}, {11, 5, true}, LOC_NO_ENOUGH_ENERGY, LOC_INSUFFCIENT_HP, LOC_NO_ENOUGH_ENERGY_TO_RUSH},
               {{10101, 3, 0}, {59, 5, true}, 0, 0, LOC_NO_ENOUGH_ENERGY_TO_RUSH}};
  for (const auto& one : cases) {
    // The loop variable has to be a reference: its address less the start of the array is the
    // row's number.
    SCOPED_TRACE(&one - cases);
    EXPECT_EQ(BattleRefusal(one.level, one.has), one.battle);
    EXPECT_EQ(SweepRefusal(one.level, one.has), one.sweep);
    EXPECT_EQ(SweepAgainRefusal(one.level, one.has, 5), one.fiveMore);
  }
  for (const auto& [left, atOnce] : {std::pair(8, 5), {3, 3}, {0, 0}, {-1, 0}})
    EXPECT_EQ(SweepsAtOnce({102, 3, all - left}), atOnce);
}

TEST_F(MapRules, AQuestsItemIsListedOnlyWhileTheQuestAsksForIt) {
  static constexpr int Quest = 4;  // asks for grain
  const auto grain = [](bool accepted) {
    const auto quest = std::make_shared<state::QuestData>(state::QuestData{.Id = Quest, .Accepted = accepted});
    // The item is no ordinary drop of 106, so a count of 1 can only come from the quest.
    return std::ranges::count(GetDropItems(106, {quest}), data::MainQuestCsvData::ConditionParamId(Quest), &Drop::item);
  };
  EXPECT_EQ(GetDropItems(106, {}).size(), 3u);
  EXPECT_EQ(grain(false), 0);
  EXPECT_EQ(grain(true), 1);
}

}  // namespace
}  // namespace features
