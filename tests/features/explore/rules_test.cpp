// The inn's rules, and its pages as pictures.
#include "data/tables/Buy.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "features/explore/treasure/draw_list.h"
#include "features/explore/view_explore_treasure.h"
#include "state/data_helper.h"
#include "state/shops/explore_treasure.h"
#include "tests/features/explore/treasures.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using namespace data::ERId;
using namespace std::chrono_literals;
using state::GameData;

void BeRichGuest() {
  GameData::Player.Level = 70;
  GameData::Player.VIP = 9;
  GameData::Player.Gold = GameData::Player.Gem = GameData::Player.BattleSoul = 9'876'543;
  GameData::ExploreTreasureData.SoulBox = {HERO_DRAGON, HERO_BAREN, HERO_THEO, HERO_NICK, HERO_RENA, HERO_LUKE};
}

SAMPLE(ViewExploreTreasure, Newcomer) {}
SAMPLE(ViewExploreTreasure, LuckyFind) {
  BeRichGuest();
  GameData::UpdateExploreRewardTutorial(TenCardsAndABonus());
  GameData::ExploreTreasureData.TreasureResultLevel = 14;
  view.afterStart.Add(&view, [&view] { view.HomePage().buttonAlreadyExplore->Click(); });
}
SAMPLE(ViewExploreTreasure, Banner) {
  GameData::UpdateExploreRewardTutorial(TenCardsAndABonus());
  GameData::ExploreTreasureData.TreasureResultLevel = 8;
  view.afterStart.Add(&view, [&view] {
    view.HomePage().explored.Raise(true);
    view.widgetExploreTreasure->widgetExploreTreasureGreat->Show(true);
  });
}
SAMPLE(ViewExploreTreasure, Meal) {
  BeRichGuest();
  view.afterStart.Add(&view, &ViewExploreTreasure::EnterMeal);
}
SAMPLE(ViewExploreTreasure, Spars) { view.afterStart.Add(&view, &ViewExploreTreasure::EnterSpar); }
SAMPLE(ViewExploreTreasureDrawList, ThirdHero) { view.SetInfo(2, {}); }

using ExploreRules = ui::UiTest;

TEST_F(ExploreRules, ACountdownShowsNoDaysAndEndsBelowASecond) {
  const std::pair<core::TimeSpan, const char*> cases[] = {
      {25h, "01:00:00"}, {24h, "00:00:00"}, {59min + 9s, "00:59:09"}, {500ms, ""}, {-3s, ""}};
  for (const auto& [left, text] : cases) EXPECT_EQ(explore::TimeText(left), text);
}

TEST_F(ExploreRules, OnlyListedItemsOfAGreatTreasureAreRare) {
  const std::tuple<int, int, explore::CornerMark> cases[] = {{ITEM_RUNE, 0, {}},
                                                             {ITEM_RUNE, 2, {}},
                                                             {ITEM_RUNE, 4, {true, false}},
                                                             {ITEM_RUNE, 8, {false, true}},
                                                             {ITEM_RUNE, 12, {true, true}},
                                                             {ITEM_GOLD, 8, {}},
                                                             {ITEM_GOLD, 12, {true, false}}};
  for (const auto& [item, bits, mark] : cases) EXPECT_EQ(explore::MarkOf(item, bits), mark) << item << " " << bits;
}

TEST_F(ExploreRules, TwoSeatsLockAndNeverTheFirst) {
  const std::tuple<std::vector<int>, int, bool> cases[] = {
      {{}, 0, false}, {{}, 1, true}, {{1}, 5, true}, {{1, 5}, 2, false}, {{1, 5}, 5, true}};
  for (const auto& [locked, seat, may] : cases) EXPECT_EQ(explore::CanToggleSeat(locked, seat), may) << seat;
}

TEST_F(ExploreRules, ABoxIsFreeOnlyWhileFreeOpensRemain) {
  const auto first = state::DataHelper::FindBuyInfoBuyData(BUY_SPAR_DRAW, 1);
  const std::tuple<int, int, int> cases[] = {
      {1, 9, 0}, {0, 0, first.Price}, {-2, 0, first.Price}, {0, 1'000'000, first.MaxPrice}};
  for (const auto& [free, paid, price] : cases) EXPECT_EQ(explore::SparBoxPrice(free, paid), price);
}

TEST_F(ExploreRules, EveryFilterHasItsOwnSparsTheBestFirst) {
  using enum state::HeroSparType;
  size_t count = 0;
  for (const auto type : {RED, YELLOW, BLUE, GREEN, PURPLE, ORANGE, COLOR}) {
    const auto spars = explore::SparsOfType(type);
    ASSERT_FALSE(spars.empty());
    EXPECT_GE(spars.front().SparRarity(), spars.back().SparRarity());
    count += spars.size();
  }
  EXPECT_EQ(explore::SparsOfType(ALL).size(), count);
}

TEST_F(ExploreRules, ASparThatIsGoneIsShownByItsKind) {
  EXPECT_EQ(explore::SparOfRecord(77, ITEM_SPAR_BLUE_ARP_3).value().ItemId, ITEM_SPAR_BLUE_ARP_3);
  EXPECT_FALSE(explore::SparOfRecord(77, ITEM_GOLD));
  EXPECT_FALSE(explore::SparOfRecord(77, 999999));
}

}  // namespace
}  // namespace features
