#pragma once
#include <algorithm>
#include <functional>
#include <vector>

namespace battle {

// A repeating timer that counts battle steps and calls its callbacks. Despite its name it is no Action.
class TickAction {
 public:
  // The callbacks first run in call number `currentTick` of Tick(), then every `tickValue` calls; both are at least 1.
  // `getTick` returns a new period at each restart. While `canResetTick` returns false, the restart waits.
  TickAction(int tickValue, int currentTick, std::function<void()> action, std::function<int()> getTick = {},
             std::function<bool()> canResetTick = {});

  void Add(std::function<void()> action) { mDoActions.push_back(std::move(action)); }
  void UpdateTick(int period) { mTick = std::max(1, period); }
  void Tick();

 private:
  int mTick;
  int mTicksLeft;
  std::function<int()> mGetTick;
  std::function<bool()> mCanResetTick;
  std::vector<std::function<void()>> mDoActions;
};

}  // namespace battle
