// Shows what a server's answer has given, one popup after another:
//
//   if (const auto answer = co_await state::Ask<wire::BuyGold>({.count = 1}))
//     ViewRewardHelper::ShowReward(answer.before, answer->rewards);
//
// New heroes first, then heroes whom the player had already and who became pennants, then everything in one view, with
// a new level of the player above it.
#pragma once
#include "engine/base/event.h"
#include "state/player_data.h"
#include "state/wire.h"

namespace features {

struct ViewRewardHelper {
  using Rewards = proto::Records<QuillornSprotoType::Reward>;

  // `heroes` runs when all heroes have been shown, `items` when the view of all items closes. With
  // `isLoveHeroReward` that view stands nearer to the camera, in front of the figure on the favourite hero's page.
  static void ShowReward(const state::PlayerData& oldPlayer, const Rewards& rewards, engine::Callback<> heroes = {},
                         engine::Callback<> items = {}, bool isLoveHeroReward = false);
  // One small popup without heroes, which closes by itself.
  static void ShowRewardPopup(const state::PlayerData& oldPlayer, const Rewards& rewards);
};

}  // namespace features
