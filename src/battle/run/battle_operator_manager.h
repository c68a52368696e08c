// The player's orders. They wait in a buffer for the next step, which applies them and records them under its number.
// The record becomes the replay.
#pragma once
#include <vector>

#include "battle/setup/replay_data.h"

namespace battle {

class BattleOperatorManager {
 public:
  static void Clear();
  // Plays a record: from now on the orders come from it, and AddOnBuffer() does nothing.
  static void Replay(BattleOperators recorded);
  static bool IsReplay() { return mIsReplay; }

  static void AddOnBuffer(BattleOperator order);
  // Returns the orders to apply in the step that starts at `frame`, and records them.
  static std::vector<BattleOperator> Take(int frame);
  static const BattleOperators& Recorded() { return mOperatorDic; }

 private:
  static inline std::vector<BattleOperator> mBuffer;
  static inline BattleOperators mOperatorDic;
  static inline bool mIsReplay = false;
};

}  // namespace battle
