// What the state asks of the rooms above. Those install themselves here when the program starts; until then nothing is
// shown, reported or remembered.
#pragma once
#include <functional>
#include <memory>
#include <string_view>

#include "state/wire.h"

namespace state {

class PlayerData;

class ScreenPort {
 public:
  virtual ~ScreenPort() = default;
  virtual void ShowServerError(const wire::Error&, std::function<void()> /*closed*/ = {}) {}
  // The reward sequence; it counts up from `before`, the player as he was. `ended` runs at its end.
  virtual void ShowRewards(const PlayerData& /*before*/, const proto::Records<wire::Reward>&,
                           std::function<void()> ended) {
    if (ended) ended();
  }
  virtual void ShowTopRanks() {}                     // shows the best players on the podium, if there is one
  virtual void ShowExploreHint(bool /*visible*/) {}  // shows or hides the red dot of the dig; not during a tutorial
  // Closes the guild team's tower and lobby, and tells the player that the teams have a break.
  virtual void CloseGuildTeam() {}
  virtual void DeleteMail(int64_t /*id*/) {}
};

// Reports go by the names that the service knows: "Reward_DailySignIn", "Consume_BuyGold", "DailyQuest".
class AnalyticsPort {
 public:
  virtual ~AnalyticsPort() = default;
  virtual void SetAccountName(std::string_view /*account*/, std::string_view /*name*/) {}
  virtual void SetAccountLevel(std::string_view /*account*/, int /*level*/) {}
  virtual void Reward(double /*gems*/, std::string_view /*reason*/) {}
  virtual void ItemPurchase(std::string_view /*item*/, int /*count*/, double /*gems*/) {}
  virtual void ItemUse(std::string_view /*item*/, int /*count*/) {}
  virtual void MissionDone(std::string_view /*mission*/) {}  // begun and completed at once
};

struct Ports {
  static inline std::unique_ptr<ScreenPort> screen = std::make_unique<ScreenPort>();
  static inline std::unique_ptr<AnalyticsPort> analytics = std::make_unique<AnalyticsPort>();
};

}  // namespace state
