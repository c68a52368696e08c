#include "features/guild/main/guild_rules.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/guild/main/guild_emblem.h"
#include "features/guild/main/view_guild.h"
#include "features/guild/main/view_guild_none.h"
#include "features/guild/panels/guild_members.h"
#include "features/guild/panels/guild_sign.h"
#include "features/guild/shop/view_guild_shop.h"
#include "proto/guild.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "tests/ui/every_view.h"
#include "tests/ui/fixture.h"

namespace features {
namespace {

using namespace std::chrono_literals;
using namespace data::ERId;
using state::GameData;
namespace wire = state::wire;

std::shared_ptr<wire::GuildInfo> CrowdedGuild() {
  auto guild =
      proto::Make<wire::GuildInfo>({.id = 1234567,
                                    .flag = 3,
                                    .name = "TheLowerFordFerry",
                                    .announcement = "Sign the book before supper, and wipe your boots, please!!!",
                                    .arenaPoint = 7654321});
  const int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  for (int i = 0; i < guild::MostMembers; ++i)
    guild->members.push_back(proto::Make<wire::GuildPlayer>({.id = GameData::Player.Id + i,
                                                             .name = i % 2 ? "[ff0000]Red" : "Wilhelmina·Woodward",
                                                             .level = 80,
                                                             .vip = 15,
                                                             .battlePower = 1234567,
                                                             .role = i == 1 ? 1 : 2,
                                                             .time = now - i * 86000}));
  return guild;
}

SAMPLE(ViewGuild, Crowded) {
  GameData::Player.Level = 35;
  view.SetInfo(CrowdedGuild());
}
SAMPLE(ViewGuild, Book) {
  view.SetInfo(CrowdedGuild());
  view.guildRewardSign->SetInfo(proto::Make<wire::GuildSignInfo>({.guildSignCount = 7}), {});
}
SAMPLE(ViewGuildNone, Founding) { view.toggleCreat->SetOn(true); }
SAMPLE(ViewGuildShop, Rules) {
  view.SetInfo(proto::Make<wire::GetGuildArenaInfo::response>({.myCoin = 1234567, .arenaPointMax = 7654321}));
  view.afterStart.Add(&view, [&view] {
    view.toggleInfantry->changed.Clear();  // there is no server to ask for goods
    view.btnHelp->Click();
  });
}
SAMPLE(ViewGuildItemBuy, TooDear) {
  view.SetInfo(proto::Make<wire::ShopItem>({.id = ITEM_CORPS_BREAK_INFANTRY_WHITE_1,
                                            .count = 1,
                                            .currency = ITEM_GOLD,
                                            .price = 1234567,
                                            .maxBuyNum = 23}),
               proto::Make<wire::GetGuildArenaInfo::response>({.myCoin = 5}));
}

struct GuildRules : ui::UiTest {};

TEST_F(GuildRules, WhoMayDoWhatToWhom) {
  using enum guild::Power;
  const core::DateTime now = core::TimeUtility::ToClientTime(2'000'000'000);
  const struct {
    int myRole, member, role;
    std::chrono::hours away;
    guild::Power power;
  } cases[] = {{1, 1, 1, 0h, Dismiss}, {2, 1, 2, 0h, Leave},         {1, 2, 2, 0h, Manage},
               {2, 2, 2, 999h, None},  {2, 2, 1, 14 * 24h, Impeach}, {2, 2, 1, 14 * 24h - 1h, ImpeachLater}};
  for (const auto& each : cases) {
    const wire::GuildPlayer member{
        .id = each.member, .role = each.role, .time = core::TimeUtility::ToServerTime(now - each.away)};
    EXPECT_EQ(guild::PowerOver(member, 1, each.myRole, now), each.power) << &each - cases;
  }
}

TEST_F(GuildRules, TheBarFillsStretchByStretch) {
  using Filled = std::array<float, 4>;
  for (const auto& [signatures, filled] : {std::pair(0, Filled{0, 0, 0, 0}),
                                           {5, {1, 0, 0, 0}},
                                           {7, {1, 0.4f, 0, 0}},
                                           {25, {1, 1, 1, 0.5f}},
                                           {33, {1, 1, 1, 1}}})
    EXPECT_EQ(guild::SignProgress(signatures, {5, 10, 20, 30}), filled) << signatures;
}

TEST_F(GuildRules, TheWaitToJoinIsNeverBelowZero) {
  const core::DateTime now = core::TimeUtility::ToClientTime(100'000);
  EXPECT_TRUE(guild::WaitToJoin(100'000 + 25 * 3600 + 300, now).ends_with("25h 5min."));
  EXPECT_TRUE(guild::WaitToJoin(90'000, now).ends_with(" 0h 0min."));
}

TEST_F(GuildRules, AnUnknownDeedOrRoleCostsOnlyItself) {
  wire::GuildLogDateInfo day;
  for (const auto& [type, role] : {std::pair(1, 1), {9, 2}, {8, 77}})
    day.logs.push_back(proto::Make<wire::GuildLogTimeInfo>(
        {.time = "09:00", .role = role, .type = type, .name = "Ann", .nameOperate = "Bo"}));
  const std::string leader = data::Loc::Str(LOC_GUILDROLE_ROLE_1);
  EXPECT_EQ(guild::LogText(day), data::Loc::Str(LOC_GUILD_LOG_ESTABLISH, "09:00 " + leader + " Ann") + "\n\n" +
                                     data::Loc::Str(LOC_PAN_GUILD_DETAIL_SOMEONE_BE_KICKED_OUT, "09:00  Ann", "Bo"));
}

}  // namespace
}  // namespace features
