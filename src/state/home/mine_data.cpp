#include "state/home/mine_data.h"

#include <algorithm>

#include "state/game_data.h"

namespace state {

int MineData::TimeIndex() const {
  auto choice = std::ranges::find(TagTime, ContinueTime);
  return choice == std::end(TagTime) ? 0 : static_cast<int>(choice - TagTime) + 1;
}

void MineData::Update(const wire::GoldMineInfo& mine) {
  MineState = GoldMineState(+mine.status);
  ExploredBeginTime = core::TimeUtility::ClampToClientTime(mine.lastUpdateTime);
  ContinueTime = mine.maxTime;
  MineHeroIds.assign(mine.heroes.begin(), mine.heroes.end());
  MineBuff = mine.buff;
}

void MineData::UpdateAfterStartMine(std::vector<int> heroIds, int continueTime) {
  MineState = GoldMineState::MINEING;
  ExploredBeginTime = core::TimeClock::Now();
  ContinueTime = continueTime;
  MineHeroIds = std::move(heroIds);
}

void MineData::UpdateAfterReceiveReward(const wire::ReceiveGoldMine::response& res) {
  MineState = GoldMineState::NOTMINE;
  ExploredBeginTime = core::TimeClock::Now();
  ContinueTime = TagTime[1];
  MineHeroIds.clear();
  if (res.buff.Has()) MineBuff = res.buff;
}

void GameData::UpdateMineData(const wire::GoldMineInfo& mine) { mMine.Update(mine); }

void GameData::Update(const wire::ReceiveGoldMine::response& res) {
  UpdateAddRewards(res.rewards);
  mMine.UpdateAfterReceiveReward(res);
}

}  // namespace state
