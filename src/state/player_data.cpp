#include "state/player_data.h"

#include "data/tables/Exp.h"
#include "state/screen_port.h"

namespace state {

void PlayerData::SetAccount(std::string accountId, std::string password) {
  AccountId = std::move(accountId);
  Password = std::move(password);
}

PlayerData PlayerData::Copy() const {
  PlayerData copy = *this;
  copy.Id = 0;
  copy.Password.clear();
  return copy;
}

void PlayerData::Update(const wire::Player& player) {
  Id = player.id;
  Name = player.name;
  Level = player.level;
  Exp = player.exp;
  VIP = player.vip;
  Gold = player.gold;
  Gem = player.gem;
  BattleSoul = player.battleSoul;
  ArenaTotalPoint = player.arenaTotalPoint;
  UpdateEnergy(player);
  Ports::analytics->SetAccountName(AccountId, Name);
  Ports::analytics->SetAccountLevel(AccountId, Level);
}

void PlayerData::UpdateName(std::string name) {
  Name = std::move(name);
  Ports::analytics->SetAccountName(AccountId, Name);
}

std::int64_t PlayerData::Energy() const {
  auto waited = std::chrono::duration_cast<std::chrono::seconds>(core::TimeClock::Now() - mEnergyRegenFrom).count();
  if (mEnergy >= FullEnergy() || waited < SecondsPerEnergy) return mEnergy;
  return std::min(FullEnergy(), mEnergy + waited / SecondsPerEnergy);
}

int PlayerData::FullExp() const { return data::ExpCsvData::TeamEXP(Level - 1); }
int PlayerData::GetMaxHeroLevel() const { return data::ExpCsvData::MaxHeroLv(Level - 1); }

}  // namespace state
