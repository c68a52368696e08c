// What the player's state asks of the screens in this room (state/screen_port.h).
#include "app/landing/landing.h"
#include "features/rewards/view_reward_helper.h"
#include "ui/ports/ports.h"

namespace features {
namespace {

class StateScreen : public ui::StateScreen {
  void ShowRewards(const state::PlayerData& before, const ViewRewardHelper::Rewards& rewards,
                   std::function<void()> ended) override {
    ViewRewardHelper::ShowReward(before, rewards, {}, engine::Unowned([ended] {
                                   if (ended) ended();
                                 }));
  }
};

// A landing has installed the plain one of the room below by then.
const bool stateScreenInstalled = [] {
  app::Landing::started.Add([] { state::Ports::screen = std::make_unique<StateScreen>(); });
  return true;
}();

}  // namespace
}  // namespace features
