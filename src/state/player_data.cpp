/*
 * Takes over the player's levels and balances from answers and derives the current energy from
 * them. Update accepts a whole player and moves levels without a table row to the nearest one,
 * whereas UpdateLevel and UpdateVIP reject such levels and keep the old ones. Energy is stored as
 * a balance at a point in time, and what has grown since is added at each reading.
 */
#include "state/player_data.h"

#include "data/tables/Exp.h"
#include "data/tables/VIP.h"
#include "proto/player.sproto.h"
#include "state/each.h"
#include "state/screen_port.h"

namespace state {

namespace {

// Player levels start at 1, so the number of rows is the last level. VIP levels start at 0, so ten
// rows end at VIP 9.
int LastLevel() { return static_cast<int>(data::ExpCsvData::Data.size()); }
int LastVIP() { return static_cast<int>(data::VIPCsvData::Data.size()) - 1; }

// A player has to have some level: in place of one that does not exist he gets the nearest.
int NearestLevel(std::string_view what, std::int64_t level, int first, int last) {
  // Limits the value in 64 bits before narrowing it, so that a huge number cannot wrap into a
  // valid level. Player level 0 becomes 1.
  const auto nearest = static_cast<int>(std::max<std::int64_t>(std::min<std::int64_t>(level, last), first));
  if (nearest != level) engine::Log::Warning("There is no {} {}, so {} counts", what, level, nearest);
  return nearest;
}

}  // namespace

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
  Level = NearestLevel("player level", player.level, 1, LastLevel());
  Exp = player.exp;
  VIP = NearestLevel("VIP level", player.vip, 0, LastVIP());
  Gold = player.gold;
  Gem = player.gem;
  BattleSoul = player.battleSoul;
  ArenaTotalPoint = player.arenaTotalPoint;
  UpdateEnergy(player);
  // Comes after the assignments, because it reports the new name and level.
  Ports::analytics->SetAccountName(AccountId, Name);
  Ports::analytics->SetAccountLevel(AccountId, Level);
}

void PlayerData::UpdateName(std::string name) {
  Name = std::move(name);
  Ports::analytics->SetAccountName(AccountId, Name);
}

void PlayerData::UpdateLevel(const proto::Integer& level, const proto::Integer& exp) {
  SkipIfInvalid("player's levels", [&] {
    // Checked before exp is assigned: a level without a row leaves the old exp in place too.
    if (level.Has()) Level = CheckRange("player level", level, 1, LastLevel());
    Exp = exp;
  });
}

void PlayerData::UpdateVIP(const proto::Integer& level) {
  if (level.Has()) SkipIfInvalid("VIP levels", [&] { VIP = CheckRange("VIP level", level, 0, LastVIP()); });
}

std::int64_t PlayerData::Energy() const {
  auto waited = std::chrono::duration_cast<std::chrono::seconds>(core::TimeClock::Now() - mEnergyRegenFrom).count();
  // A balance at or above the full amount neither grows nor gets cut. Otherwise each full 360
  // seconds add one: at level 10 the full amount is 70, and 50 energy after 800 seconds makes 50 +
  // 800 / 360 = 52.
  if (mEnergy >= FullEnergy() || waited < SecondsPerEnergy) return mEnergy;
  return std::min<std::int64_t>(FullEnergy(), mEnergy + waited / SecondsPerEnergy);
}

// Levels count from 1 and the lookups from 0, so Level must have been set before.
int PlayerData::FullExp() const { return data::ExpCsvData::TeamEXP(Level - 1); }
int PlayerData::GetMaxHeroLevel() const { return data::ExpCsvData::MaxHeroLv(Level - 1); }

}  // namespace state
