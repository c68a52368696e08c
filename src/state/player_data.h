#pragma once
#include <cstdint>
#include <string>

#include "core/time_clock.h"
#include "state/amount.h"
#include "state/wire.h"

namespace state {

// The player himself: names, levels and balances. A copy taken before a response shows what the response changed.
class PlayerData {
 public:
  static constexpr int SecondsPerEnergy = 360;

  std::int64_t Id = 0;
  std::string AccountId;
  std::string Password;  // only for logging in again; never shown, logged or stored
  std::string Name;
  int Level = 0;  // from 1; it has a row in the table Exp
  Amount Exp;     // within the level
  int VIP = 0;    // it has a row in the table VIP
  Amount Gold, Gem, BattleSoul;
  Amount ArenaTotalPoint;

  void SetAccount(std::string accountId, std::string password);
  PlayerData Copy() const;  // without id and password
  void Update(const wire::Player& player);
  void UpdateName(std::string name);

  std::int64_t Energy() const;
  std::int64_t FullEnergy() const { return std::int64_t{Level} + 60; }
  std::int64_t GetSecondsForEnergyFull() const { return (FullEnergy() - Energy()) * SecondsPerEnergy; }
  int FullExp() const;  // that fills the level
  int GetMaxHeroLevel() const;

  // Take over levels from an answer. One that is missing, or has no row in its table, leaves the player as he was.
  void UpdateLevel(const proto::Integer& level, const proto::Integer& exp);
  void UpdateVIP(const proto::Integer& level);

  // For responses that carry these fields. Rations grow from `energyRegenFrom` on.
  template <class Response>
  void UpdateEnergy(const Response& response) {
    mEnergy = response.energy;
    if (response.HasEnergyRegenFrom())
      mEnergyRegenFrom = core::TimeUtility::ClampToClientTime(response.energyRegenFrom);
  }
  template <class Response>
  void UpdateLevel(const Response& response) {
    UpdateLevel(response.playerLevel, response.playerExp);
    UpdateEnergy(response);
  }

 private:
  Amount mEnergy;  // at mEnergyRegenFrom
  core::DateTime mEnergyRegenFrom{};
};

}  // namespace state
