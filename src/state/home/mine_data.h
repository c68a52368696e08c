#pragma once
#include <string>
#include <vector>

#include "core/time_clock.h"
#include "state/wire.h"

namespace state {

enum class GoldMineState { NOTMINE, MINEING, MINEOVER };

// The gold mine at home. Gold gathers by itself since the last collection, or five heroes dig for a chosen time.
class MineData {
 public:
  static constexpr int TOTAL_SELECT_NUM = 5;
  static constexpr int TagTime[] = {900, 7200, 28800};  // seconds to choose from

  GoldMineState MineState = GoldMineState::NOTMINE;  // the screen sets MINEOVER when the time is up
  core::DateTime ExploredBeginTime{};                // of the digging, or the last collection
  int ContinueTime = 0;                              // seconds of digging
  std::vector<int> MineHeroIds;                      // at work
  proto::Records<wire::GoldMineBuff> MineBuff;

  core::DateTime ExploredEndTime() const { return ExploredBeginTime + std::chrono::seconds(ContinueTime); }
  int TimeIndex() const;  // place of ContinueTime among the choices, from 1; 0: none of them

  void Update(const wire::GoldMineInfo& mine);
  void UpdateAfterStartMine(std::vector<int> heroIds, int continueTime);
  void UpdateAfterReceiveReward(const wire::ReceiveGoldMine::response& res);
};

// The mine's sums and conditions: its screen promises what the game's server pays. `power` is the player's total fight
// power; above 200 000 it yields no more.
int MineEstimate(int power, int conditionsMet, int seconds);  // gold of a shift
int MineBasicProduce(int power);                              // gold of five idle minutes
int MineFloatingGain(int power);                              // gold that the name tag shows every three seconds
// `condition` is GoldMine.ConditionType. The type "Hero" wants `wantedHero`.
bool SuitsMine(int hero, int star, int promotions, const std::string& condition, int wantedHero);

}  // namespace state
