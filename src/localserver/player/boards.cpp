// The leaderboards, and the podium at home.
#include "localserver/battles/battles.h"
#include "localserver/guild/guild.h"
#include "localserver/player/calls.h"
#include "localserver/world/rankings.h"
#include "proto/leaderboards.sproto.h"

namespace localserver {

namespace {

constexpr size_t TeamsOnBoard = 20;  // each comes with all its heroes

// A player without a guild is shown with guild id 0 and an empty name. The unary plus turns the
// stored field into a plain number, so that both arms of the choice have a common type.
std::shared_ptr<PlayerBaseInfo> PlayerOnBoard(const World& world, int64_t id) {
  const Person person = PersonOf(world, id);
  const auto guild = FindGuild(world, id);
  return Make<PlayerBaseInfo>({.id = id,
                               .head = person.head,
                               .frame = person.frame,
                               .name = person.name,
                               .level = person.level,
                               .guildId = guild ? +guild->id : 0,
                               .guildName = guild ? guild->name : "",
                               .battlepower = person.Power(),
                               .vipLevel = person.vip});
}

// The id must belong to an existing guild, as the result is used without a test. The member count
// is taken from the list and the leader's name is looked up at each call, so neither can go stale.
std::shared_ptr<GuildBaseInfo> GuildOnBoard(const World& world, int64_t id) {
  const Guild& guild = GuildById(world, id);
  return Make<GuildBaseInfo>({.id = id,
                              .head = guild.flag,
                              .count = std::ssize(guild.members),
                              .name = guild.name,
                              .leader = PersonOf(world, guild.leader).name,
                              .announcement = guild.announcement});
}

// Four boards share one form. `myId` is 0 for a player without a guild on a board of guilds.
template <class Response, class Entries, class Describe>
void FillBoard(const World& world, const Ranking& ranking, int64_t myId, Describe describe, Entries& entries,
               Response& response) {
  // Entries and scores are filled side by side, so an index means the same player or guild in
  // both. The entries are passed apart from the response because their field is called players on
  // some boards and guilds on others.
  for (const auto& [id, score] : ranking.Top()) {
    entries.push_back(describe(world, id));
    response.scores.push_back(score);
  }
  // With id 0 myself stays unset, and the guild boards test just that before they ask for the
  // caller's guild.
  if (myId != 0) response.myself = describe(world, myId);
  response.myselfScore = ranking.ScoreOf(myId);
  response.myselfRank = ranking.RankOf(myId);
}

// Type 1 ranks by power, 2 by stars on levels and 3 by stars of the corps. The ranking is worked
// out anew for each request.
void ShowPlayerBoard(Caller& me, In<LeaderboardPlayer> request, Out<LeaderboardPlayer> response) {
  const int64_t type = Within(request.type, 1, 3);
  const Ranking ranking = RankPlayers(me.world, [type](const Person& person) {
    return type == 1 ? person.Power() : type == 2 ? person.levelStars : person.corpsStars;
  });
  FillBoard(me.world, ranking, me.player.id, PlayerOnBoard, response.players, response);
  // The account's lastPowerRank belongs to the power board alone, so the other two types report 0.
  response.myselfRankLast = type == 1 ? +me.account.lastPowerRank : 0;
}

void ShowMemberBoard(Caller& me, In<LeaderboardGuildArenaPlayer>, Out<LeaderboardGuildArenaPlayer> response) {
  FillBoard(me.world, RankMembersByPoints(me.world), me.player.id, PlayerOnBoard, response.players, response);
  response.myselfRankLast = me.account.guildArena->lastRank;
}

void ShowGuildBoard(Caller& me, In<LeaderboardGuild>, Out<LeaderboardGuild> response) {
  FillBoard(me.world, RankGuildsByPower(me.world), me.player.guildId, GuildOnBoard, response.guilds, response);
  // Only a caller with a guild has myself set, so MyGuild is not asked on behalf of somebody who
  // has none.
  if (response.myself) response.myselfRankLast = MyGuild(me).lastPowerRank;
}

void ShowGuildArenaBoard(Caller& me, In<LeaderboardGuildArenaGuild>, Out<LeaderboardGuildArenaGuild> response) {
  FillBoard(me.world, RankGuildsByPoints(me.world), me.player.guildId, GuildOnBoard, response.guilds, response);
  if (response.myself) response.myselfRankLast = MyGuild(me).lastPointRank;
}

// Type 1 shows the ladder as it stands and type 2 the one kept from before; both list ids with the
// best first.
void ShowArenaBoard(Caller& me, In<LeaderboardArena> request, Out<LeaderboardArena> response) {
  const bool isLive = Within(request.type, 1, 2) == 1;
  const Ids& ladder = isLive ? me.world.ladder : me.world.lastLadder;
  const auto describe = [&](int64_t id, int64_t rank) {
    // For the kept ladder the rank is handed over, since the person's place on the live one may
    // have changed.
    return isLive ? InArena(me.world, id) : InArenaYesterday(me.world, id, rank);
  };
  // A ladder shorter than the board is shown whole. Places count from 0 and ranks from 1, so place
  // 0 is rank 1.
  for (size_t place = 0; place < std::min(BoardLength, ladder.size()); ++place)
    response.players.push_back(describe(ladder[place], int64_t(place + 1)));
  response.myselfRankLast = me.account.arena->lastRank;
  // The caller may stand below the part shown, so his rank is found separately. 0 means he has no
  // place on that ladder, and then myself stays unset.
  const int64_t rank = isLive ? ArenaRankOf(me.world, me.player.id) : +me.account.arena->lastRank;
  if (rank != 0) response.myself = describe(me.player.id, rank);
}

void ShowPodium(Caller& me, In<HomeTopArenaPlayers>, Out<HomeTopArenaPlayers> response) {
  for (const int64_t rank : {1, 2, 3}) {
    const auto player = InArena(me.world, Nth(me.world.ladder, rank));
    // Picks the hero with the highest battle power: of 300, 900 and 500 the second, and in a tie
    // the earlier one. The list must not be empty, as there would be no greatest element to
    // return.
    const auto best = std::ranges::max(player->heroes, {}, [](const auto& hero) { return +hero->battlePower; });
    response.players.push_back(Make<HomeTopArenaPlayerInfo>({.id = player->id,
                                                             .name = player->name,
                                                             .level = player->level,
                                                             .heroes = player->heroes,
                                                             .battlePower = player->battlePower,
                                                             .bestHero = best}));
  }
}

void ShowGuildStars(Caller& me, In<LeaderboardGuildTeamGuildStars>, Out<LeaderboardGuildTeamGuildStars> response) {
  // Both rankings are built once and then consulted for each guild, instead of being worked out
  // again per entry. Stars decide the order; power is just shown beside them.
  const Ranking stars = RankGuildsByStars(me.world), powers = RankGuildsByPower(me.world);
  const auto describe = [&](int64_t id) {
    const auto guild = GuildOnBoard(me.world, id);
    return Make<GuildTeamGuildBaseInfo>({.id = id,
                                         .leader = guild->leader,
                                         .name = guild->name,
                                         .stars = stars.ScoreOf(id),
                                         .head = guild->head,
                                         .count = guild->count,
                                         .battlePower = powers.ScoreOf(id),
                                         .rank = stars.RankOf(id),
                                         .lastRank = GuildById(me.world, id).lastStarRank,
                                         .announcement = guild->announcement});
  };
  for (const auto& entry : stars.Top()) response.guilds.push_back(describe(entry.id));
  // The same description serves the caller's guild, so it is shown even when it stands too low for
  // the list.
  if (me.player.guildId != 0) response.myself = describe(me.player.guildId);
}

void ShowTeamStars(Caller& me, In<LeaderboardGuildTeamTeamStars>, Out<LeaderboardGuildTeamTeamStars> response) {
  const Ranking ranking = RankTeamsByStars(me.world);
  // Takes the id of a team, not of a guild, and searches the guilds for the one that has it. The
  // result of the search is dereferenced untested, so the id must come from an existing team, as
  // those from the ranking and from FindTeam do.
  const auto describe = [&](int64_t id) {
    const Guild& guild =
        **std::ranges::find_if(me.world.guilds, [id](const auto& one) { return !!Find(one->teams, id); });
    const auto team = Describe(me.world, *Find(guild.teams, id));
    // Stars and rank are those the team's description carries; the ranking decides just which
    // teams appear and in what order.
    return Make<GuildTeamTeamBaseInfo>({.id = id,
                                        .name = team->name,
                                        .guildId = guild.id,
                                        .guildName = guild.name,
                                        .stars = team->lastTeamStars,
                                        .leaderIndex = team->leaderIndex,
                                        .playerInfo1 = team->playerInfo1,
                                        .playerInfo2 = team->playerInfo2,
                                        .playerInfo3 = team->playerInfo3,
                                        .rank = team->lastTeamRank});
  };
  // The field is called guilds, but its entries are teams.
  for (const auto& entry : ranking.Top(TeamsOnBoard)) response.guilds.push_back(describe(entry.id));
  if (const auto mine = FindTeam(me.world, me.player.id)) response.myself = describe(mine->id);
}

// Building this object is what puts the handlers into the shared table; nothing needs to call it
// by name. A handler left out of the list would not be found by its tag.
const Answers BoardAnswers = {On<LeaderboardPlayer>(ShowPlayerBoard),
                              On<LeaderboardGuildArenaPlayer>(ShowMemberBoard),
                              On<LeaderboardGuild>(ShowGuildBoard),
                              On<LeaderboardGuildArenaGuild>(ShowGuildArenaBoard),
                              On<LeaderboardArena>(ShowArenaBoard),
                              On<HomeTopArenaPlayers>(ShowPodium),
                              On<LeaderboardGuildTeamGuildStars>(ShowGuildStars),
                              On<LeaderboardGuildTeamTeamStars>(ShowTeamStars)};

}  // namespace

}  // namespace localserver
