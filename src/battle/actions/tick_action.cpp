/*
 * Counts calls down to a round of callbacks and then restarts the count, with a new period if a
 * getter supplies one.
 */
#include "battle/actions/tick_action.h"

namespace battle {

TickAction::TickAction(int tickValue, int currentTick, std::function<void()> action, std::function<int()> getTick,
                       std::function<bool()> canResetTick)
    : mTick(std::max(1, tickValue)),
      mTicksLeft(std::max(1, currentTick)),
      mGetTick(std::move(getTick)),
      mCanResetTick(std::move(canResetTick)),
      mDoActions{std::move(action)} {}

void TickAction::Tick() {
  const int left = mTicksLeft--;
  if (left > 1) return;
  if (left == 1) {
    for (std::size_t i = 0; i < mDoActions.size(); ++i) {
      const std::function<void()> action = mDoActions[i];  // a copy, since it may add to the list
      action();
    }
  }
  // While the restart is refused, the count falls to 0 and below, so later calls skip the
  // callbacks and only ask again.
  if (mCanResetTick && !mCanResetTick()) return;
  if (mGetTick) UpdateTick(mGetTick());
  mTicksLeft = mTick;
}

}  // namespace battle
