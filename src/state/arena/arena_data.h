#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "core/time_clock.h"
#include "state/heroes/hero_data.h"
#include "state/wire.h"

namespace state {

// The player's standing in the arena. The server sends nothing about winning streaks, so they stay 0.
class ArenaData {
 public:
  // The opponent, from the start of a battle on.
  struct BattleData {
    std::vector<std::shared_ptr<HeroData>> heroes;
    std::vector<FightHeroData> fightHeroes;  // each on a cell of his own
    int playerWinningStreak = 0;
    int opponentWinningStreak = 0;
  };

  // What the last battle changed, until the arena's screen has shown it.
  struct BattleEndData {
    bool HasData = false;
    int ArenaRank = 0;
    int EarnPoint = 0;
    int EarnRank = 0;  // ranks gained
    int NewHighRank = 0;
    bool OpponentRankChange = false;
    proto::Records<wire::Item> NewHightRankRewards;  // in the bag already; kept for their popup

    bool HasBreakHistoryRecord() const { return !NewHightRankRewards.empty(); }
    void Clear() { *this = {}; }
  };

  std::vector<FightHeroData> DefenderHeroes;
  std::vector<FightHeroData> FightHeroes;  // of the last attack
  core::DateTime WinBuffEndTime = core::TimeUtility::EPOCH;
  int WinningStreak = 0;
  int Point = 0;
  int TotalPoint = 0;
  int DailyBuyTicket = 0;  // bought today
  int HistoryHighRank = 0;
  int64_t CheckNewWeekTime = 0;  // ArenaLastWeekInfo.time of the last result that the player has seen
  std::optional<BattleData> Battle;
  BattleEndData EndBattleData;

  void Update(const wire::Player& player);
  void Update(const wire::ArenaStartBattle::response& res);
  void Update(const wire::ArenaEndBattle::response& res);
  std::string DebugInfo() const;
};

// The opponents that the arena screen offers.
struct ArenaBattleData {
  int mRank = 0;  // the player's
  proto::Records<wire::ArenaPlayer> mOpponents;
};

}  // namespace state
