/*
 * Works out what the card of each hero open to players stands on, and sorts the cards. An entry
 * holds either the player's own hero or a count of pennants, while the number needed comes from
 * the evolve table. SortRoster() ranks the entries by whether they can be recruited, by fight
 * power or by share of pennants.
 */
#include "features/heroes/roster/hero_list_data.h"

#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "engine/base/log.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"

namespace features {

using state::FightPowerHelper;
using state::GameData;

// The other constructor reads the id before the pointer is moved away; an owned hero's pennants
// are left at 0.
HeroListData::HeroListData(std::shared_ptr<state::HeroData> data) : HeroListData(data->Id, 0) {
  heroData = std::move(data);
}

HeroListData::HeroListData(int id, int emblems) : id(id), emblemsCount(emblems) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(id);
  // With costs {10, 20, 50} and two stars at first, he needs 30; a hero without an evolve row
  // keeps 0.
  if (row.EvolveId != 0)
    summonEmblemsCount = state::SumOfFirst(data::HeroEvolveCsvData::ItemNum1Array(row.EvolveId), row.DefaultStar);
}

bool HeroListData::CanSummoned() const {
  if (heroData) return false;
  // Without this test a need of 0 would count as met, even with no pennants.
  if (data::HeroesCsvData::EvolveId(id) != 0) return emblemsCount >= summonEmblemsCount;
  engine::Log::Error("Missing hero infomation in HeroEvolve.csv for HeroId: {}", id);
  return false;
}

float HeroListData::SummonEmblemsPercentage() const {
  if (summonEmblemsCount == 0) return emblemsCount > 0 ? 1 : -1;
  return std::clamp(float(emblemsCount) / float(summonEmblemsCount), 0.0f, 1.0f);
}

std::vector<HeroListData> RosterEntries() {
  std::vector<HeroListData> entries;
  for (const auto& [id, row] : data::HeroesCsvData::Data) {
    if (!row.IsForPlayer) continue;
    if (auto hero = GameData::Hero(id))
      entries.emplace_back(std::move(hero));
    else
      entries.emplace_back(id,
                           row.EvolveId ? GameData::ItemCount(data::HeroEvolveCsvData::ItemCost1(row.EvolveId)) : 0);
  }
  return entries;
}

void SortRoster(std::vector<HeroListData>& entries, int topHeroId) {
  using Key = std::tuple<int, double, int>;
  // Smaller keys come first, so power and share are negated: shares of 0.6 and 0.2 become -0.6 and
  // -0.2, and the -1 of a hero who needs no pennants becomes 1, last in his group. Between equal
  // powers the higher id comes first.
  const auto keyOf = [&](const HeroListData& entry) -> Key {
    if (entry.id == topHeroId) return {0, 0, 0};
    if (entry.CanSummoned()) return {1, 0, entry.id};
    if (entry.heroData) return {2, -FightPowerHelper::CalculateHeroFightPower(*entry.heroData), -entry.id};
    return {3, -entry.SummonEmblemsPercentage(), entry.id};
  };
  std::map<int, Key> keys;  // a fight power is too dear to compute for each comparison
  for (const HeroListData& entry : entries) keys[entry.id] = keyOf(entry);
  std::ranges::sort(entries, {}, [&](const HeroListData& entry) { return keys.at(entry.id); });
}

}  // namespace features
