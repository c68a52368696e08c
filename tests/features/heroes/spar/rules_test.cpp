/*
 * Checks the spar rules with small hand-built cases: which slots a colour fits, what counts as a
 * downgrade, how the backpack is sorted, what a quick break-down takes and which suit is marked.
 * Tests that need an inventory fill GameData through Own and compare the ids a rule returns; the
 * others hand their values straight to the rule.
 */
#include <gmock/gmock.h>

#include "data/tables/Item.h"
#include "data/tables/SparSuit.h"
#include "features/heroes/spar/spar_rules.h"
#include "tests/ui/fixture.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using state::SparData;
using testing::ElementsAre;
using testing::IsEmpty;

struct SparRules : ui::UiTest {
  SparRules() { GameData::Init(); }

  // Ids count from 1, in this order.
  static void Own(std::initializer_list<std::pair<int, int>> itemsAndLevels) {
    // The id comes from the number of spars held before the insertion, so a test can name a spar
    // by its place in the list.
    for (const auto& [item, level] : itemsAndLevels)
      GameData::UpdateAddSpar({.id = std::ssize(GameData::SparDatas()) + 1, .type = item, .level = level});
  }
  static std::vector<std::int64_t> Ids(const SparList& spars) {
    std::vector<std::int64_t> ids;
    for (const SparPtr& spar : spars) ids.push_back(spar->Id);
    return ids;
  }
};

TEST_F(SparRules, AColourFitsItsOwnSlotsAndAMixtureThoseOfBothItsParts) {
  using enum HeroSparType;
  // The digits are the slots that accept the colour, in rising order. GREEN gives 23, the slot of
  // YELLOW and that of BLUE together.
  const std::pair<HeroSparType, std::string> cases[] = {{RED, "14"},     {YELLOW, "2"},   {BLUE, "3"}, {GREEN, "23"},
                                                        {PURPLE, "134"}, {ORANGE, "124"}, {COLOR, ""}};
  for (const auto& [type, expected] : cases) {
    std::string slots;
    for (int slot = 1; slot <= 4; ++slot)
      if (spar::Fits(type, spar::SlotType(slot))) slots += std::to_string(slot);
    EXPECT_EQ(slots, expected);
  }
}

TEST_F(SparRules, OnlyAPreciousSparThatMakesWayForALesserOneIsADowngrade) {
  // The kind outweighs the level: ATK_4 at level 1 giving way to ATK_3 at level 10 is a downgrade.
  // Within one kind the level decides. The last row loses in both, yet does not count, because
  // ATK_2 is worn.
  const struct {
    int worn, wornLevel, next, nextLevel;
    bool downgrade;
  } cases[] = {{ITEM_SPAR_RED_ATK_3, 3, ITEM_SPAR_RED_ATK_3, 2, true},
               {ITEM_SPAR_RED_ATK_3, 3, ITEM_SPAR_RED_ATK_3, 3, false},
               {ITEM_SPAR_RED_ATK_3, 3, ITEM_SPAR_RED_ATK_4, 1, false},
               {ITEM_SPAR_RED_ATK_4, 1, ITEM_SPAR_RED_ATK_3, 10, true},
               {ITEM_SPAR_RED_ATK_2, 9, ITEM_SPAR_RED_ATK_1, 1, false}};
  for (const auto& c : cases)
    EXPECT_EQ(spar::IsDowngrade({1, c.worn, 0, c.wornLevel}, {2, c.next, 0, c.nextLevel}), c.downgrade)
        << c.worn << " for " << c.next;
}

TEST_F(SparRules, TheBackpackListsTheBestFirstBehindThePinnedOnes) {
  Own({{ITEM_SPAR_RED_ATK_1, 1},
       {ITEM_SPAR_RED_ATK_1, 1},
       {ITEM_SPAR_BLUE_ARP_1, 1},
       {ITEM_SPAR_RED_ATK_1, 2},
       {ITEM_SPAR_RED_ATK_2, 1}});
  // Spar 5 leads by its kind and 4 by its level; of the equal spars 1 and 2 the higher id comes
  // first.
  EXPECT_THAT(Ids(spar::Backpack(HeroSparType::ALL)), ElementsAre(5, 4, 3, 2, 1));
  EXPECT_THAT(Ids(spar::Backpack(HeroSparType::ALL, 1, 2)), ElementsAre(1, 2, 5, 4, 3));
  // The colour filter holds for pinned spars too: 1 is red and drops out.
  EXPECT_THAT(Ids(spar::Backpack(HeroSparType::BLUE, 1, 3)), ElementsAre(3));
  EXPECT_THAT(spar::Backpack(HeroSparType::GREEN), IsEmpty());
}

TEST_F(SparRules, TheQuickBreakDownLeavesPreciousSparsAlone) {
  Own({{ITEM_SPAR_COLOR_1, 1},
       {ITEM_SPAR_COLOR_3, 1},
       {ITEM_SPAR_COLOR_4, 1},
       {ITEM_SPAR_RED_ATK_1, 1},
       {ITEM_SPAR_RED_ATK_2, 5},
       {ITEM_SPAR_RED_ATK_3, 1},
       {ITEM_SPAR_RED_ATK_4, 1}});
  const auto [colour, green, blue] = spar::QuickBreakDownLists();
  EXPECT_THAT(Ids(colour), ElementsAre(1, 2));
  EXPECT_THAT(Ids(green), ElementsAre(4));
  EXPECT_THAT(Ids(blue), ElementsAre(5));
  SparList asked;
  for (const auto& [id, spar] : GameData::SparDatas())
    if (spar::IsPrecious(*spar)) asked.push_back(spar);
  // Being precious does not follow from the lists: 2 and 5 are precious and in a list, while 3, 6
  // and 7 are in none.
  EXPECT_THAT(Ids(asked), ElementsAre(2, 3, 5, 6, 7));
}

TEST_F(SparRules, TheStrongestSuitThatIsReachedIsMarked) {
  constexpr int Green = ITEM_SPAR_RED_ATK_1, Purple = ITEM_SPAR_RED_ATK_3, Orange = ITEM_SPAR_RED_ATK_4;
  // A better spar also counts towards a lesser suit, so Green and Orange make a green pair. In the
  // fourth row Purple and Orange make a purple pair, and only that stronger suit is marked.
  const std::pair<std::vector<int>, std::vector<int>> cases[] = {
      {{}, {}},
      {{Orange}, {}},
      {{Green, Orange}, {SPAR_SUIT_GREEN_1}},
      {{Green, Green, Purple, Orange}, {SPAR_SUIT_PURPLE_1}},
      {{Purple, Purple, Purple, Purple}, {SPAR_SUIT_PURPLE_2}}};
  for (const auto& [items, marked] : cases) {
    SparList worn;
    for (const int item : items) worn.push_back(std::make_shared<SparData>(1, item, 0, 1));
    EXPECT_EQ(spar::MarkedSuits(worn), marked);
  }
}

}  // namespace
}  // namespace features
