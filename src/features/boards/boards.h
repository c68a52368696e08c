// The ten leaderboards as one family: what each counts, how it is fetched, and one form for all their answers.
#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <variant>

#include "engine/scene/routine.h"
#include "proto/leaderboards.sproto.h"
#include "state/wire.h"

namespace features::boards {

namespace wire = QuillornSprotoType;

enum class Board {
  Person,
  Guild,
  Battle,
  ArenaRealTime,
  ArenaDaily,
  Corps,
  GuildTeamGuild,
  GuildTeamTeam,
  GuildArenaGuild,
  GuildArenaPerson
};
BOOST_DESCRIBE_ENUM(Board, Person, Guild, Battle, ArenaRealTime, ArenaDaily, Corps, GuildTeamGuild, GuildTeamTeam,
                    GuildArenaGuild, GuildArenaPerson)

// The `type` of LeaderboardPlayer and of LeaderboardArena.
namespace RankType {
inline constexpr int ALLHEROES = 1, LEVELSTARS = 2, CORPS = 3;
inline constexpr int ARENAREALTIEM = 1, ARENADAILY = 2;
}  // namespace RankType

// One line of a board.
struct Entry {
  // std::monostate: the player, his guild or his team is not on this board.
  std::variant<std::monostate, wire::PlayerBaseInfo, wire::ArenaPlayer, wire::GuildBaseInfo,
               wire::GuildTeamTeamBaseInfo>
      who;
  std::int64_t rank = 0, lastRank = 0;  // 0: none
  std::int64_t score = 0;
  std::optional<std::int64_t> fightPower;  // only for guilds ranked by their stars
};

struct Standings {
  std::vector<Entry> entries;
  Entry own;
};

struct Kind {
  enum class Of { Players, Guilds, Teams };
  Of of;
  int scoreTitle;         // a text
  const char* scoreIcon;  // a sprite
  bool hasLastRank;
  engine::Routine<std::optional<Standings>> (*fetch)();  // none when it failed; the player has been told why
};
const Kind& KindOf(Board board);

Standings Read(const wire::LeaderboardPlayer::response& answer);
Standings Read(const wire::LeaderboardGuild::response& answer);
Standings Read(const wire::LeaderboardArena::response& answer);
Standings Read(const wire::LeaderboardGuildTeamGuildStars::response& answer);
Standings Read(const wire::LeaderboardGuildTeamTeamStars::response& answer);
Standings Read(const wire::LeaderboardGuildArenaGuild::response& answer);
Standings Read(const wire::LeaderboardGuildArenaPlayer::response& answer);

// The leader first, then the others by seat.
std::vector<std::shared_ptr<wire::GuildTeamPlayer>> MembersOf(const wire::GuildTeamTeamBaseInfo& team);

inline constexpr const char* Nothing = "--";
std::string RankText(std::int64_t rank);

struct RankChange {
  bool up;
  std::string text;
  bool operator==(const RankChange&) const = default;
};
RankChange ChangeOf(std::int64_t rank, std::int64_t lastRank);

}  // namespace features::boards
