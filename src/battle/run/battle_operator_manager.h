// The player's orders. They wait in a buffer for the next step, which applies them and files them under its number.
// The file is the replay.
#pragma once
#include <vector>

#include "battle/setup/replay_data.h"

namespace battle {

class BattleOperatorManager {
 public:
  static void Clear();
  // From now on the orders come from this file, and the buffer stays empty.
  static void Replay(BattleOperators recorded);
  static bool IsReplay() { return mIsReplay; }

  static void AddOnBuffer(BattleOperator order);
  // The orders to apply in the step that starts at `frame`. Without any, nothing is filed.
  static std::vector<BattleOperator> Take(int frame);
  static const BattleOperators& Recorded() { return mOperatorDic; }

 private:
  static inline std::vector<BattleOperator> mBuffer;
  static inline BattleOperators mOperatorDic;
  static inline bool mIsReplay = false;
};

}  // namespace battle
