/*
 * Checks the arena's rules by plain calls, without opening a screen. The tests of rewards, win
 * points, bonus time and ticket offers pin the values on both sides of a limit. Those of the
 * battle history append records, log in again and load them, so what they read has to outlast a
 * login.
 */
#include "features/arena/main/arena_rules.h"

#include "core/save_store.h"
#include "data/tables/VIP.h"
#include "features/arena/panes/arena_history.h"
#include "proto/arena.sproto.h"
#include "state/arena/arena_pay.h"
#include "tests/features/feature_test.h"

namespace features {
namespace {

using namespace std::chrono_literals;
using namespace arena_rules;
using state::arena_pay::OfDay;

struct ArenaRules : FeatureTest {
  static arena_history::Battles BattlesFrom(int first, int last) {
    arena_history::Battles battles;
    for (int id = first; id <= last; ++id) battles.push_back(proto::Make<state::wire::ArenaBattle>({.id = id}));
    return battles;
  }
  void SetUp() override { LogIn(); }
};

TEST_F(ArenaRules, PlacesFallIntoBands) {
  EXPECT_EQ(OfDay(4)[0].count, OfDay(10)[0].count);
  EXPECT_LT(OfDay(11)[0].count, OfDay(10)[0].count);
  EXPECT_EQ(OfDay(0)[1].count, OfDay(50'000)[1].count) << "no place is not the first place";
  EXPECT_EQ(TargetOf(5).RankingFrom, 4);
  // Compared by address: TargetOf has to return the table's own row, not a copy, and place 0 gets
  // the last row.
  EXPECT_EQ(&TargetOf(0), &data::ArenaTargetCsvData::Data.back());
}

TEST_F(ArenaRules, TheBestWinNothingFromThoseBelow) {
  // The limit lies at 50: place 50 gets nothing from 51, while 51 still gets 7 from 52.
  const std::tuple<int, int, const char*> cases[] = {{50, 51, "--"}, {50, 49, "+7"}, {51, 52, "+7"}, {0, 1, "--"}};
  for (const auto& [own, other, text] : cases) EXPECT_EQ(WinPointText(own, other, 7), text) << own << " " << other;
}

TEST_F(ArenaRules, ABonusShowsFromAnHourToThreeSecondsBeforeItsEnd) {
  const std::pair<std::chrono::seconds, bool> cases[] = {
      {-5s, false}, {2s, false}, {3s, true}, {60s, true}, {1h, false}};
  for (const auto& [left, running] : cases) EXPECT_EQ(IsBonusRunning(left), running) << left.count();
}

TEST_F(ArenaRules, TicketsGetDearerUntilNoneIsLeft) {
  const int allowed = data::VIPCsvData::ArenaTicket(9);
  EXPECT_EQ(OfferOfTickets(9, 0).purchasesLeft, allowed);
  // Two purchases beyond the allowance leave 0, not -2.
  EXPECT_EQ(OfferOfTickets(9, allowed + 2).purchasesLeft, 0);
  EXPECT_GT(OfferOfTickets(9, allowed).price, OfferOfTickets(9, 0).price);
}

TEST_F(ArenaRules, TheHistoryKeepsTheLatestThirtyAndSurvivesDamage) {
  EXPECT_EQ(arena_history::Append(BattlesFrom(1, 30)).front()->id, 1);
  // A 31st record is one too many: the one with id 1 drops out, so 30 remain and the front is 2.
  arena_history::Append(BattlesFrom(31, 31));
  LogInAgain();
  EXPECT_EQ(arena_history::Load().size(), 30u);
  EXPECT_EQ(arena_history::Load().front()->id, 2);
  EXPECT_EQ(arena_history::MaxId(arena_history::Load()), 31);
  // Load has to answer this value with an empty list and without a logged error, since the test
  // expects none.
  core::VellSave::GetSaveObj(core::VellSave::ARENA_SAVE).SetString("__ArenaDefendCache__", "/w==");
  EXPECT_TRUE(arena_history::Load().empty());
}

TEST_F(ArenaRules, TheMarkOfARevengeIsSaved) {
  arena_history::Append(BattlesFrom(1, 2));
  arena_history::MarkRevenged(2);
  LogInAgain();
  EXPECT_FALSE(arena_history::Load().at(0)->revenged);
  EXPECT_TRUE(arena_history::Load().at(1)->revenged);
}

}  // namespace
}  // namespace features
