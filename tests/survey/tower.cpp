/*
 * Climbs the guild tower on a local server to collect the battles that it deals, as trials to be
 * fought elsewhere. For each climb a new account founds a team of its own, then claims every tour
 * as won without fighting it, until the server calls the tower complete. The dice are seeded and
 * the clock is stopped before the realm is made, so that both are settled for all its answers.
 */
#include "tests/survey/tower.h"

#include "data/tables/MapLevel.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "localserver/prepared_player.h"
#include "localserver/realm.h"
#include "proto/guild_team.sproto.h"
#include "proto/protocol.h"

namespace battle {
namespace {

namespace wire = QuillornSprotoType;

// A player who climbs alone, and only tells the server that he has won.
class Climber {
 public:
  Climber(localserver::Realm& realm, int number) : mRealm(realm) {
    // Doubled braces come out of fmt as single ones, and {0} fills both the account and the name:
    // number 0 becomes "climber0" in both.
    const std::string description = fmt::format(
        R"({{"account": "{0}", "name": "{0}", "level": 70, "heroes": {{"all": {{"level": 50}}}}, "guild": "leader"}})",
        fmt::format("climber{}", number));
    mId = realm.FindAccount(localserver::AddPreparedPlayer(realm, description))->id;
    Ask<wire::CreateGuildTeam>({.heroes = {100, 101, 102, 104, 105}, .playerLimit = 1, .name = "Alone"});
    Ask<wire::EstablishGuildTeam>();
  }

  // Counts on the team that the constructor has founded, as it reads myself without a check.
  bool IsAtTop() { return Ask<wire::GetGuildTeamsInfo>().myself->isComplete; }

  std::shared_ptr<wire::GuildBattleInfo> PassTour() {
    // Must be asked before the win is reported, since that moves the climb on and the enemies of
    // this tour are wanted.
    const auto tour = Ask<wire::GetGuildTeamBattleInfo>().info;
    Ask<wire::GuildTeamStartBattle>();
    Ask<wire::GuildTeamEndBattle>({.isWin = true, .stars = 3});
    Ask<wire::GuildTeamOpenRewardBox>();
    return tour;
  }

 private:
  template <class Call>
  typename Call::response Ask(const typename Call::request& request = {}) {
    typename Call::response response;
    // The answer goes through its encoded form to become the response type that belongs to the
    // call.
    proto::Decode(proto::Encode(mRealm.Answer(mId, Call::Tag, proto::Encode(request))), response);
    // A refused call ends the whole collection here. Otherwise a climb that makes no progress
    // would go on asking forever.
    if (response.error) throw std::runtime_error(std::string(response.error->msg));
    return response;
  }

  // Only borrowed: the realm has to outlive the climber.
  localserver::Realm& mRealm;
  int64_t mId;
};

}  // namespace

std::vector<Trial> TrialsOfTower(int climbs) {
  engine::Random::Seed(1);  // the server draws its luck from it
  // Always the same noon: the towers are closed for an hour before the day turns.
  engine::Time::deviceTicks = [] { return engine::Time::UnixEpochTicks + 12 * 3600 * engine::Time::TicksPerSecond; };
  // No offset from UTC, so noon stays noon in whatever zone the machine stands.
  engine::Time::deviceZone = [](int64_t) { return 0; };
  localserver::Realm realm("");
  std::vector<Trial> trials;
  for (int climb = 0; climb < climbs; ++climb) {
    for (Climber climber(realm, climb); !climber.IsAtTop();) {
      // Counts on through all climbs: if the first has 30 tours, the second begins with seed 31.
      const int seed = int(trials.size()) + 1;
      trials.push_back(
          {.level = data::ERId::LEVEL_GUILD_TOWER, .seed = seed, .replays = false, .tour = climber.PassTour()});
    }
  }
  return trials;
}

}  // namespace battle
