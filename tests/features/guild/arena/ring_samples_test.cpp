// The guild arena's views with long names, large numbers and markup in what players have written.
#include "core/time_clock.h"
#include "data/tables/GuildRole.h"
#include "features/guild/arena/log_rows.h"
#include "features/guild/arena/view_battle_log.h"
#include "features/guild/arena/view_formation.h"
#include "features/guild/arena/view_guild_arena.h"
#include "features/guild/arena/view_player_detail.h"
#include "features/guild/arena/view_report.h"
#include "proto/guild.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "state/game_data.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

namespace wire = state::wire;

int64_t RingTime(int64_t secondsFromNow) {
  return core::TimeUtility::ToServerTime(core::TimeClock::Now()) + secondsFromNow;
}

guild_arena::Troops RingTroops(std::vector<int> powers) {
  guild_arena::Troops troops;
  for (int id = 1; id <= std::ssize(powers); ++id) {
    troops.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = id, .battlePower = powers[id - 1]}));
    for (int hero = 0; hero < 6 - id; ++hero)
      troops.back()->heroes.push_back(proto::Make<wire::GuildArenaHeroBase>({.id = 95 + 5 * id + hero, .pos = hero}));
  }
  return troops;
}

std::shared_ptr<wire::GuildArenaEnemyBase> RingCaptain(std::string guild) {
  return proto::Make<wire::GuildArenaEnemyBase>({.playerName = "[ff0000]Osric the Tall",
                                                 .playerLevel = 100,
                                                 .guildName = guild,
                                                 .guildHead = 3,
                                                 .guildRole = 1,
                                                 .enemyStatus = 2,
                                                 .playerVip = 15});
}

void ShowRingReport(ViewGuildArenaReport& view, std::vector<int> opponent) {
  state::GameData::Player.Name = "Marla of the Tin Hills";
  state::GuildArenaData match;
  match.Update({.fightHeroes = RingTroops(opponent)});
  match.UpdatePlayerLineup(RingTroops({1234567, 99000, 88000}));
  match.SetOpponentPlayerInfo(*RingCaptain(""), 0);
  match.UpdateBattlePreviewResult();
  view.SetInfo(match);
}

SAMPLE(ViewGuildArena, Full) {
  const auto standing = proto::Make<ViewGuildArena::Standing>(
      {.guildPoint = 1234567, .myPoint = 1234567, .myCoin = 2000, .myBattleTime = RingTime(299), .myBattleCount = 4});
  standing->fightHeroes = RingTroops({1234567, 99000, 88000});
  standing->maxPlayerLogId = 1;
  for (int i = 0; i < 6; ++i)
    standing->opponents.push_back(proto::Make<wire::GuildArenaGuildBase>(
        {.name = "[b]Wardens of the Weir", .guildPoint = 1234567, .head = i, .enemyStatus = i % 4, .rank = i + 1}));
  view.SetInfo(proto::Make<wire::GuildInfo>({.name = "Wardens of the Weir"}), data::ERId::GUILD_ROLE_OWNER, standing);
}

SAMPLE(ViewGuildArena, Empty) {
  view.SetInfo(proto::Make<wire::GuildInfo>({.name = "Otters"}), 0, proto::Make<ViewGuildArena::Standing>({}));
}

SAMPLE(ViewGuildArenaBattleLog, Entries) {
  for (const int type : {2, 1, 0, 2}) {
    auto& row = view.gridPlayerLog->row.Make<WidgetGuildArenaPlayerLog>(view.gridPlayerLog->rows.Get());
    row.SetInfo(proto::Make<wire::GuildArenaPlayerLog>({.type = type,
                                                        .pointChange = type == 2 ? -10 : 30,
                                                        .coinChange = type == 2 ? -20 : 200,
                                                        .enemy = RingCaptain(type == 1 ? "" : "Wardens of the Weir"),
                                                        .winScore = 3 - type,
                                                        .loseScore = type,
                                                        .time = RingTime(-86000)}));
  }
}

SAMPLE(ViewGuildArenaFormation, NoHeroes) { view.SetInfo(RingTroops({1})); }

SAMPLE(ViewGuildArenaPlayerDetail, SomeHeroesUnknown) {
  wire::GetGuildArenaTroopInfo::response detail{.fightHeroes = RingTroops({1234567, 99000}),
                                                .player = RingCaptain("Wardens of the Weir")};
  for (int id = 100; id < 109; ++id)
    detail.heroes.push_back(proto::Make<wire::Hero>({.id = id, .lv = id - 8, .evl = id - 100, .brk = id - 98}));
  view.SetInfo(detail, 1);
}

SAMPLE(ViewGuildArenaReport, OneRound) { ShowRingReport(view, {1234567, 20000, 88000}); }
SAMPLE(ViewGuildArenaReport, Settled) { ShowRingReport(view, {123456, 99000, 0}); }

}  // namespace
}  // namespace features
