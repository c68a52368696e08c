#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "state/wire.h"

namespace state {

// The server's events, one of each type from 1 to 5. Fetched when a screen wants them, if something has changed.
class ActivityInfo : public engine::Referable {
 public:
  static constexpr int TYPE_NUM = 5;

  std::vector<std::string> PlayerLoginPictureInfo;  // names of the pictures to show after the login
  bool hasRewardSynServer = false;                  // the server says that a reward waits

  void Init(engine::Callback<> completeCb) { Reload(std::move(completeCb)); }
  // Fetches what is dirty; `completeCb` runs in any case.
  void Reload(engine::Callback<> completeCb);
  // Fetches the events of these types, then runs `successCb` or `failedCb`, then `cb`.
  void GetActivities(std::vector<std::int64_t> types, engine::Callback<> successCb, engine::Callback<> failedCb,
                     engine::Callback<> cb);
  void Update(const proto::Records<wire::ActivityInfo>& activities);

  bool CheckHasReward() const;
  static bool CheckHasRewardInActivityInfo(const wire::ActivityInfo* activity);
  bool CheckHasRewardInActivityInfo(int type) const {
    return CheckHasRewardInActivityInfo(GetActivityInfoByType(type).get());
  }

  // Each throws std::out_of_range for a type that does not exist.
  std::shared_ptr<wire::ActivityInfo> GetActivityInfoByType(int type) const { return mTypes.at(type - 1).latest; }
  void SetActivityInfoByType(int type, std::shared_ptr<wire::ActivityInfo> activity) {
    mTypes.at(type - 1).latest = std::move(activity);
  }
  bool GetIsDirtyByType(int type) const { return mTypes.at(type - 1).isDirty; }  // must be fetched
  void SetDirtyByType(int type, bool isDirty) { mTypes.at(type - 1).isDirty = isDirty; }

 private:
  struct Type {
    std::shared_ptr<wire::ActivityInfo> latest;  // null: none yet
    bool isDirty = true;
  };
  std::array<Type, TYPE_NUM> mTypes;
};

}  // namespace state
