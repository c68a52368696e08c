#pragma once
#include <cstdint>
#include <string>

#include "core/time_clock.h"
#include "proto/player.sproto.h"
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
  int Level = 0;
  int Exp = 0;  // within the level
  int VIP = 0;
  int Gold = 0;
  int Gem = 0;
  int BattleSoul = 0;
  int ArenaTotalPoint = 0;

  void SetAccount(std::string accountId, std::string password);
  PlayerData Copy() const;  // without id and password
  void Update(const wire::Player& player);
  void UpdateName(std::string name);

  std::int64_t Energy() const;
  std::int64_t FullEnergy() const { return std::int64_t{Level} + 60; }
  std::int64_t GetSecondsForEnergyFull() const { return (FullEnergy() - Energy()) * SecondsPerEnergy; }
  int FullExp() const;  // that fills the level
  int GetMaxHeroLevel() const;

  // For responses that carry these fields. Energy grows from `energyRegenFrom` on.
  template <class Response>
  void UpdateEnergy(const Response& response) {
    mEnergy = response.energy;
    if (response.HasEnergyRegenFrom())
      mEnergyRegenFrom = core::TimeUtility::ClampToClientTime(response.energyRegenFrom);
  }
  template <class Response>
  void UpdateLevel(const Response& response) {
    Level = response.playerLevel;
    Exp = response.playerExp;
    UpdateEnergy(response);
  }

 private:
  int mEnergy = 0;  // at mEnergyRegenFrom
  core::DateTime mEnergyRegenFrom{};
};

}  // namespace state
