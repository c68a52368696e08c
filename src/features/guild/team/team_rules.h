// The rules of guild teams that need no screen.
#pragma once
#include <array>
#include <span>

#include "data/tables/Heroes.h"
#include "proto/guild_team.sproto.h"
#include "proto/heroes.sproto.h"
#include "state/guild/guild_team_data.h"
#include "state/heroes/player_hero_data.h"
#include "state/wire.h"

namespace state {
class HeroData;
}

namespace features::team {

namespace wire = state::wire;
using Team = std::shared_ptr<wire::GuildTeam>;
using Member = std::shared_ptr<wire::GuildTeamPlayer>;
using TeamHeroes = proto::Records<wire::GuildTeamPlayerHero>;
using Catalogue = std::vector<state::PlayerHeroData>;

constexpr int Seats = 3;
constexpr int StandInHero = data::ERId::HERO_BAREN;  // for a member who has brought none
constexpr int64_t CreateCell = -1, EmptyCell = -2;   // ids of the placeholders in the list

state::GuildTeamData& Data();

std::array<Member, Seats> SeatsOf(const wire::GuildTeam& team);  // null for a free one
std::vector<Member> MembersOf(const wire::GuildTeam& team);      // by their seats
std::vector<Member> LeaderFirst(const wire::GuildTeam& team);
int FirstFreeSeat(const wire::GuildTeam& team);  // from 1; 0: none
bool IsOwn(const wire::GuildTeam& team);
inline bool IsFull(const wire::GuildTeam& team) { return team.playerCount >= team.playerLimit; }
int64_t PowerOf(const wire::GuildTeam& team);
int CalcBestTeamHeroId(const TeamHeroes& heroes);  // the strongest; the first of several equal ones
std::vector<int> HeroIdsOf(const wire::GuildTeamPlayer& member);

// How many heroes the leader of a team of `playerLimit` members brings. The others bring as many as the leader of a
// team of three.
struct HeroBounds {
  int least, most;
};
HeroBounds BoundsFor(int playerLimit);

// The cells of the list: for a player without a team the offer to create one, then the teams, then empty cells up to at
// least 8 and to an even number.
std::vector<Team> ListCells(std::vector<Team> teams, bool hasTeam);

// The heroes of the player, or of another one, in the order of a list to choose from. Those in `chosen` are marked.
Catalogue OwnHeroes(std::span<const int> chosen);
Catalogue HeroesOf(const wire::PlayerAllHeroesInfo::response& player, std::span<const int> chosen);
int CountOfPlayerHeroes();  // how many heroes the game has that a player can own
std::vector<int> Strongest(Catalogue heroes, int count);
TeamHeroes AsTeamHeroes(std::span<const int> ids);  // `ids` of the player's own heroes

// A line of the board as the server keeps it: markup around a name and a message, which are not escaped.
std::string BoardLine(const std::string& name, const std::string& message);
// The same line for a label: of its markup, only the colours of time and name are kept.
std::string SafeBoardLine(std::string_view line);

}  // namespace features::team
