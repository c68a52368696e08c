#include "features/guild/arena/ring_rules.h"

#include <gtest/gtest.h>

#include "data/tables/Localization.h"
#include "proto/guild_arena.sproto.h"
#include "ui/widgets/clock_text.h"

namespace features::guild_arena {
namespace {

using namespace data::ERId;

TEST(RingRules, TellsTheFirstReasonAgainstAMatch) {
  EXPECT_EQ(WhyNoBattle(0, 120, 10, false), LOC_PAN_GUILD_BATTLE_NO_MORE_CHANCES);
  EXPECT_EQ(WhyNoBattle(1, 1, 10, false), LOC_PAN_GUILD_BATTLE_IN_CD);
  EXPECT_EQ(WhyNoBattle(1, 0, 10, false), LOC_PAN_GUILD_BATTLE_HAVE_NOT_11_HEROES);
  EXPECT_EQ(WhyNoBattle(1, -5, 11, false), LOC_PAN_GUILD_BATTLE_NO_EMPTY);
  EXPECT_EQ(WhyNoBattle(1, 0, 11, true), 0);
}

TEST(RingRules, WritesWaitsAndChanges) {
  EXPECT_EQ(ui::MinutesText(61), "01:01");
  EXPECT_EQ(ui::MinutesText(6000), "100:00");
  EXPECT_EQ(ChangeText(0, true), "+0");
  EXPECT_EQ(ChangeText(0, false), "-0");
  EXPECT_EQ(ChangeText(7, false), "+7");
  EXPECT_EQ(ChangeText(-7, true), "-7");
}

TEST(RingRules, EditsThreeTroopsInOrderWhateverHasCome) {
  Troops received;
  for (const int id : {3, 9, 1}) {
    received.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = id}));
    for (int hero = 0; hero < 2 * id; ++hero)
      received.back()->heroes.push_back(proto::Make<wire::GuildArenaHeroBase>({.id = 100 + hero}));
  }
  const Troops troops = EditableTroops(received);
  ASSERT_EQ(troops.size(), 3u);
  EXPECT_EQ(troops[0]->heroes.size(), 2u);
  EXPECT_EQ(troops[1]->heroes.size(), 0u);
  EXPECT_EQ(troops[2]->heroes.size(), 5u);
  troops[0]->heroes[0]->pos = 4;
  EXPECT_EQ(received[2]->heroes[0]->pos, 0);
}

TEST(RingRules, PagesALogFromItsNewestEntry) {
  using Entry = wire::GuildArenaPlayerLog;
  using Request = wire::GetGuildArenaPlayerLog::request;
  const auto page = [](int first, int last) {
    proto::Records<Entry> entries;
    for (int id = first; id <= last; ++id) entries.push_back(proto::Make<Entry>({.id = id}));
    return entries;
  };
  LogPages<Entry> log;
  EXPECT_EQ(log.NextRequest<Request>().type, 1);
  EXPECT_EQ(log.Add(page(11, 35)).size(), 20u);
  EXPECT_EQ(log.NextRequest<Request>().type, 2);
  EXPECT_EQ(log.NextRequest<Request>().id, 16);
  const auto older = log.Add(page(13, 17));  // two of these entries are known
  ASSERT_EQ(older.size(), 3u);
  EXPECT_EQ(older[0]->id, 15);

  LogPages<Entry> empty;
  empty.Add({});
  EXPECT_EQ(empty.NextRequest<Request>().id, std::numeric_limits<int64_t>::max());
}

}  // namespace
}  // namespace features::guild_arena
