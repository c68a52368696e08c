/*
 * Fetches events by type and keeps the latest of each, guided by a dirty flag for each type.
 * Reload gathers the dirty types and GetActivities requests them together. A good answer goes
 * through Update, which stores the events and works out anew whether a reward waits; a failure
 * marks the types dirty again, so the next Reload retries them.
 */
#include "state/quests/activity_info.h"

#include <algorithm>

#include "net/game_client.h"
#include "proto/quests.sproto.h"
#include "state/each.h"

namespace state {

void ActivityInfo::Reload(engine::Callback<> completeCb) {
  std::vector<std::int64_t> types;
  for (int type = 1; type <= TYPE_NUM; ++type) {
    if (GetIsDirtyByType(type)) types.push_back(type);
  }
  // With nothing to fetch, the callback runs before Reload returns.
  if (types.empty())
    completeCb();
  else
    GetActivities(std::move(types), {}, {}, std::move(completeCb));
}

void ActivityInfo::GetActivities(std::vector<std::int64_t> types, engine::Callback<> successCb,
                                 engine::Callback<> failedCb, engine::Callback<> cb) {
  // Cleared before sending, so that a type marked dirty while the request is under way stays dirty
  // after the answer.
  for (std::int64_t type : types) SetDirtyByType(type, false);
  // Captures copies, because the answer arrives after the parameters are gone.
  auto failed = [=, this] {
    for (std::int64_t type : types) SetDirtyByType(type, true);
    failedCb();
    cb();
  };
  auto answered = [=, this](const wire::GetActivities::response& response) {
    if (response.HasError()) return failed();
    Update(response.list);
    successCb();
    cb();
  };
  net::GameClient::Instance().Send<wire::GetActivities>({.type = types}, {this, answered}, {this, failed});
}

void ActivityInfo::Update(const proto::Records<wire::ActivityInfo>& activities) {
  Each("events", activities, [&](const std::shared_ptr<wire::ActivityInfo>& activity) {
    SetActivityInfoByType(CheckRange("event type", activity->type, 1, TYPE_NUM), activity);
  });
  // Looks at all types, since those absent from this answer may still hold a reward.
  hasRewardSynServer = CheckHasReward();
}

bool ActivityInfo::CheckHasReward() const {
  return std::ranges::any_of(mTypes, [](const Type& type) { return CheckHasRewardInActivityInfo(type.latest.get()); });
}

bool ActivityInfo::CheckHasRewardInActivityInfo(const wire::ActivityInfo* activity) {
  return activity && std::ranges::any_of(activity->list, [&](const std::shared_ptr<wire::Activity>& entry) {
           // An entry counts when it is unclaimed and either marked completed or reached by the
           // event's data: a condition of 5 is met by data of 7.
           return !entry->isReceived && (entry->isCompleted || entry->conditionData <= activity->data);
         });
}

}  // namespace state
