#include "state/arena/arena_top_rank.h"

#include "core/save_store.h"
#include "proto/player.sproto.h"
#include "state/screen_port.h"
#include "tests/state/opponents.h"
#include "tests/state/scripted_server.h"

namespace state {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The server knows one player for the podium.
class Podium : public Opponents {
 protected:
  struct Screen : ScreenPort {
    void ShowTopRanks() override { ++shown; }
    int shown = 0;
  };

  Podium() {
    ArenaTopRankMgr::ClearRecord();
    Ports::screen.reset(screen = new Screen);
    server.Answer<wire::HomeTopArenaPlayers>({.players = {Make<wire::HomeTopArenaPlayerInfo>({.name = "Ugo"})}});
  }
  ~Podium() override { Ports::screen = std::make_unique<ScreenPort>(); }

  // Starts the home screen. Returns the calls that it has sent to the server.
  std::vector<std::string> GoHome() {
    GameData::GetArenaTopRankData() = {};
    ArenaTopRankMgr::GetData();
    server.Play();
    return std::exchange(server.calls, {});
  }
  static std::string First() {
    const auto& heroes = GameData::GetArenaTopRankData().HeroesData;
    return heroes.empty() ? "" : heroes[0]->name;
  }

  Screen* screen;
  ScriptedServer server;
};

TEST_F(Podium, AsksOnceADay) {
  EXPECT_THAT(GoHome(), ElementsAre("HomeTopArenaPlayers"));
  EXPECT_EQ(First(), "Ugo");
  EXPECT_THAT(GoHome(), IsEmpty());
  EXPECT_EQ(First(), "Ugo");
  EXPECT_EQ(screen->shown, 2);

  elapsed = 86400;
  server.Answer<wire::HomeTopArenaPlayers>({.error = Make<wire::Error>({.code = 1})});
  EXPECT_THAT(GoHome(), ElementsAre("HomeTopArenaPlayers"));
  EXPECT_EQ(First(), "") << "yesterday's are not used";
  EXPECT_THAT(GoHome(), ElementsAre("HomeTopArenaPlayers"));
}

TEST_F(Podium, AsksAgainWhenItCannotReadTheAnswer) {
  engine::LogCapture log;
  for (const char* damaged : {"", "no Base64!", "/////w=="}) {
    GoHome();
    core::VellSave::GetSaveObj(core::VellSave::RANK_SAVE).SetString("ArenaTopRankRecodeCache", damaged);
    EXPECT_THAT(GoHome(), ElementsAre("HomeTopArenaPlayers")) << damaged;
    EXPECT_EQ(First(), "Ugo");
  }
}

TEST_F(Opponents, GiveRewardsToVisitors) {
  GameData::Update(
      wire::HomeClaimPromotePlayerReward::response{.rewards = Reward(500, 6), .claimPromotePlayerRewardCount = 3});
  GameData::Update(wire::HomeClaimPromotePlayerReward::response{});
  EXPECT_EQ(GameData::ItemCount(500), 6);
  EXPECT_EQ(GameData::GetHomeClaimPromotePlayerRewardCount(), 3);
}

}  // namespace
}  // namespace state
