/*
 * Queues the player's orders until a step takes them, or serves them by frame from a record during
 * a replay.
 */
#include "battle/run/battle_operator_manager.h"

#include <utility>

namespace battle {

void BattleOperatorManager::Clear() {
  mBuffer.clear();
  mOperatorDic = {};
  mIsReplay = false;
}

void BattleOperatorManager::Replay(BattleOperators recorded) {
  mBuffer.clear();
  mOperatorDic = std::move(recorded);
  mIsReplay = true;
}

void BattleOperatorManager::AddOnBuffer(BattleOperator order) {
  if (!mIsReplay) mBuffer.push_back(order);
}

std::vector<BattleOperator> BattleOperatorManager::Take(int frame) {
  if (mIsReplay) {
    const auto recorded = mOperatorDic.find(frame);
    return recorded != mOperatorDic.end() ? recorded->second : std::vector<BattleOperator>();
  }
  for (BattleOperator& order : mBuffer) {
    // The stamp goes on the queued order itself, so the recorded copy and the returned one carry
    // the same frame.
    order.Frame = frame;
    mOperatorDic[frame].push_back(order);
  }
  // Empties the buffer, so no order is applied twice.
  return std::exchange(mBuffer, {});
}

}  // namespace battle
