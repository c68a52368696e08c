#pragma once
#include <algorithm>
#include <functional>
#include <vector>

namespace battle {

// Counts steps and runs its callbacks every so many of them. It is a plain member of a boss's routine, not an Action.
class TickAction {
 public:
  // The callbacks first run in call number `currentTick` of Tick(), then every `tickValue` calls; both are at least 1.
  // `getTick` gives a new period at each restart. While `canResetTick` says no, the counter waits to restart.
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
