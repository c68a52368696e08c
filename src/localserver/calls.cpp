#include "localserver/calls.h"

namespace localserver {

const std::unordered_map<std::int64_t, Handler>& Handlers() {
  static const auto table = [] {
    std::unordered_map<std::int64_t, Handler> handlers;
    for (const auto& calls : {ArenaCalls(), ExploreCalls(), HeroCalls(), LevelCalls(), MailCalls(), PeopleCalls(),
                              QuestCalls(), RewardCalls(), ShopCalls(), TutorialCalls()})
      handlers.insert(calls.begin(), calls.end());
    return handlers;
  }();
  return table;
}

}  // namespace localserver
