// What the pages do with an answer's rewards, besides showing them.
#pragma once
#include "app/services/analytics.h"
#include "data/tables/Item.h"
#include "features/rewards/view_fight_power.h"
#include "features/rewards/view_reward_helper.h"
#include "proto/shared.sproto.h"
#include "state/heroes/fight_power.h"

namespace features::events {

// Call it before a request, and its result after the answer: that shows by how much the fight power has grown.
inline engine::Callback<> PowerFromNow() {
  using state::FightPowerHelper;
  return engine::Unowned([before = FightPowerHelper::CalculateTotalFightPower()] {
    ViewFightPower::ShowBelow(before, FightPowerHelper::CalculateTotalFightPower());
  });
}

inline void ReportGems(const ViewRewardHelper::Rewards& rewards, std::string_view reason) {
  double gems = 0;
  for (const auto& reward : rewards)
    if (reward->id == data::ERId::ITEM_CRYSTAL) gems += double(reward->count);
  if (gems != 0) app::AnalyticsMgr::Reward(gems, reason);
}

}  // namespace features::events
