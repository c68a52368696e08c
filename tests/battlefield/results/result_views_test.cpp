/*
 * Fills the victory, defeat, pause and guild arena views with made-up data, and checks the rules
 * behind their buttons and rewards. The samples each bring one view into a certain state; most
 * data for the victory view comes from one helper that also writes the shared GameData. The tests
 * then cover the tracked equipment, the refusal of another try and the ways out of a battle.
 */
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_pause.h"
#include "battlefield/results/view_battle_victory.h"
#include "battlefield/results/view_guild_arena_result.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/battle/enter_battle.h"
#include "proto/guild_arena.sproto.h"
#include "state/game_data.h"
#include "tests/ui/every_view.h"

namespace battlefield {
namespace {

using state::GameData;
using namespace data::ERId;
namespace wire = state::wire;

// Takes at most 6 heroes, the length of the array below. It starts GameData anew, so whatever a
// test needs there has to be set after this call.
BattleSpoils SpoilsOf(int heroes, int items) {
  constexpr int Heroes[] = {HERO_BAREN, HERO_NICK, HERO_ULEULE, HERO_LUKE, HERO_KAREN, HERO_THEO};
  GameData::Init();
  GameData::Player.Level = 24;
  GameData::Player.Exp = GameData::Player.FullExp() * 2 / 3;
  BattleSpoils spoils{.stars = 2, .earnExp = 12, .earnHeroExp = 1240, .oldPlayer = GameData::Player.Copy()};
  for (int i = 0; i < heroes; ++i) {
    // Each hero differs from the one before: the third, with i = 2, has level 22, evl 3 and 180
    // exp. He must be added before the next line can look him up.
    GameData::AddHero({.id = Heroes[i], .lv = 20 + i, .evl = 1 + i, .exp = 90 * i});
    spoils.heroes.push_back(GameData::Hero(Heroes[i]));
  }
  // Rewards follow the order of the item table until there are enough; with items = 0 none is
  // added.
  for (const auto& [id, row] : data::ItemCsvData::Data)
    if (std::ssize(spoils.rewards) < items)
      spoils.rewards.push_back(proto::Make<wire::Reward>({.id = id, .count = id == ITEM_GOLD ? 1234567 : 3}));
  return spoils;
}

SAMPLE(ViewBattleVictory, Full) { view.SetInfo(SpoilsOf(6, 9)); }
SAMPLE(ViewBattleVictory, Bare) {
  BattleSpoils spoils = SpoilsOf(1, 0);
  spoils.stars = spoils.earnExp = spoils.earnHeroExp = 0;
  view.SetInfo(spoils);
}
SAMPLE(ViewBattleVictory, Offline) { view.SetInfo({}); }
SAMPLE(ViewBattleLose, Offline) { GameData::Init(); }
SAMPLE(ViewBattlePause, Story) {}
SAMPLE(ViewGuildArenaResult, FirstRound) {
  GameData::Player.Name = "Marla of the Tin Hills";
  state::GuildArenaData match;
  proto::Records<wire::GuildArenaTroopBase> lineups;
  for (const int id : {1, 2, 3}) {
    lineups.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = id, .battlePower = 9}));
    lineups.back()->heroes = {proto::Make<wire::GuildArenaHeroBase>({.id = HERO_BAREN})};
  }
  // The same lineups serve as the arena's fighting heroes and as the player's own. They and the
  // opponent are set before the preview is worked out, and the view gets the match last.
  match.Update({.fightHeroes = lineups});
  match.UpdatePlayerLineup(lineups);
  match.SetOpponentPlayerInfo(proto::Make<wire::GuildArenaPlayerBase>({.name = "Osric"}), 0);
  match.UpdateBattlePreviewResult();
  match.GetCurrentBattle()->WaitingToBattle = false;
  view.SetInfo(match);
}

using ResultViews = ui::UiTest;

TEST_F(ResultViews, TrackedEquipmentIsAddedUpAndAnUnknownItemLeftOut) {
  constexpr int Kit = ITEM_CORPS_BREAK_INFANTRY_WHITE_1;
  BattleSpoils spoils = SpoilsOf(0, 0);
  for (const int id : {Kit, 987654, Kit}) spoils.rewards.push_back(proto::Make<wire::Reward>({.id = id, .count = 2}));
  // This is shared by all tests, so it is set before SetInfo reads it and emptied again right
  // after. The two Kit rewards add up to 2 + 2 = 4 of the 9 that are tracked. The unknown id takes
  // no place, so of three rewards only items 0 and 1 are in use.
  features::trackedEquipment = {Kit, 9};
  auto& view = ui::ViewManager::Show<ViewBattleVictory>();
  view.SetInfo(spoils);
  features::trackedEquipment = {};
  EXPECT_TRUE(view.items[1]->Running());
  EXPECT_FALSE(view.items[2]->Running());
  EXPECT_THAT(engine::Scenes::Find("ToastGood")->GetBelow<engine::Label>()->text, testing::HasSubstr(" 4 (0 of 9)"));
}

TEST_F(ResultViews, AnotherTryNeedsEntriesAndEnergy) {
  const state::LevelData story{.Id = 101}, elite{.Id = 10101}, usedUp{.Id = 101, .Entry = story.MaxEntry()};
  EXPECT_EQ(BattleAgainRefusal(story, 6), 0);
  EXPECT_EQ(BattleAgainRefusal(story, 5), LOC_NO_ENOUGH_ENERGY_2);
  EXPECT_EQ(BattleAgainRefusal(elite, 12), 0);
  EXPECT_EQ(BattleAgainRefusal(elite, 11), LOC_NO_ENOUGH_ENERGY_2);
  // Used-up entries are told before missing energy, as both apply here. A result of 0 means that
  // nothing stands in the way.
  EXPECT_EQ(BattleAgainRefusal(usedUp, 0), LOC_CHALLENGE_TIMES_MAX);
}

TEST_F(ResultViews, NotEveryBattleCanBeQuit) {
  using enum battle::ELevelType;
  // Only the number differs between these first two: a story battle cannot be left at 102 but can
  // at 103. The limit does not hold for Troops, which can quit at 102 as well.
  EXPECT_EQ(WayOutOf(Story, 102), WayOut::None);
  EXPECT_EQ(WayOutOf(Story, 103), WayOut::Quit);
  EXPECT_EQ(WayOutOf(Story, 0), WayOut::Quit);
  EXPECT_EQ(WayOutOf(Troops, 102), WayOut::Quit);
  EXPECT_EQ(WayOutOf(Arena, 500), WayOut::None);
  EXPECT_EQ(WayOutOf(GuildArena, 500), WayOut::Surrender);
}

}  // namespace
}  // namespace battlefield
