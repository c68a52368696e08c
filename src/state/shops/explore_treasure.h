#pragma once
#include <memory>
#include <vector>

#include "core/time_clock.h"
#include "state/wire.h"

namespace state {

// The dig: a treasure that stays open for a while, the permits that open one, and the feast (SoulBox) with its heroes.
// Times are server times.
class ExploreTreasureData {
 public:
  static constexpr int MAX_TICKET_NUM = 5;  // with fewer in the bag, the player may get another

  int ExploreCount = 0;             // in all
  int DailyExplore = 0;             // today
  std::int64_t FreeTicketTime = 0;  // when the next free permit comes
  int DailyBuyTicket = 0;           // bought today
  int DailyBuySoulbox = 0;          // bought today

  proto::Records<wire::Reward> Treasures;  // in the open treasure, the best last
  std::int64_t ExpireAt = 0;               // when it closes
  int TotalGem = 0;                        // what it is worth
  int TreasureResultLevel = 0;             // bits: 2 half price, 4 double, 8 rare

  std::vector<int> SoulBox;    // the heroes offered, by slot; the week's own first
  std::vector<int> LockIndex;  // slots that a refresh leaves alone, from 0

  core::DateTime FreeTicketEndTime() const { return core::TimeUtility::ClampToClientTime(FreeTicketTime); }
  core::DateTime ExpireAtEndTime() const { return core::TimeUtility::ClampToClientTime(ExpireAt); }
  bool isCanFree() const { return FreeTicketEndTime() <= core::TimeClock::Now(); }
  bool isCanGet() const { return ExpireAtEndTime() > core::TimeClock::Now(); }  // a treasure is open
  std::shared_ptr<wire::Reward> RewardTreasure() const { return Treasures.empty() ? nullptr : Treasures.back(); }
  int WeekHotHero() const { return SoulBox.empty() ? 0 : SoulBox.front(); }

  void Update(const wire::ExploreTreasure& treasure);  // unlocks all slots
  void CheckHasFreeTicket() const;                     // the red dot at home
};

}  // namespace state
