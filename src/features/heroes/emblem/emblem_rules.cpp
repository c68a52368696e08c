/*
 * Derives prices, odds and verdicts for emblem levels from the tables and the player's items, and
 * changes neither. Step::From() turns a level into costs and risks, which the other methods of
 * Step hold against the stock. Texts are returned as ids.
 */
#include "features/heroes/emblem/emblem_rules.h"

#include <algorithm>
#include <cmath>

#include "data/tables/BadgeUpgrade.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "state/game_data.h"

namespace features::emblem {

using data::BadgeUpgradeCsvData;
using state::GameData;
using namespace data::ERId;

RefiningResult ResultOf(int oldLevel, int newLevel) {
  if (newLevel == oldLevel) return RefiningResult::KEEP;
  return newLevel > oldLevel ? RefiningResult::SUCCESS : RefiningResult::FAILED;
}

int MaxLevel() { return data::HeroBadgeCsvData::At(1).BadgeLevel.back(); }

std::array<int, 3> Milestones() {
  std::array<int, 3> levels;
  levels.fill(MaxLevel());
  size_t found = 0;
  // A row prices the step up from its own index, hence the + 1: high stones in rows 2, 5 and 7
  // give levels 3, 6 and 8.
  for (int row = 0; row < std::ssize(BadgeUpgradeCsvData::Data) && found < levels.size(); ++row)
    if (BadgeUpgradeCsvData::HighStoneNum(row) != 0) levels[found++] = row + 1;
  return levels;
}

// Rounding down keeps a near certainty below 100: 0.995 gives 99, so the panel still shows what a
// failure does.
int Percent(float chance) { return chance > 1 ? 100 : int(std::floor(chance * 100)); }

Step Step::From(int level) {
  // An empty step lacks no stones and offers no protection, so callers have to test for the top
  // level themselves.
  if (level >= MaxLevel() || level >= std::ssize(BadgeUpgradeCsvData::Data)) return {};
  const data::BadgeUpgradeRecord& row = BadgeUpgradeCsvData::At(level);
  return {.normalStones = row.NormalStoneNum,
          .highStones = row.HighStoneNum,
          .protectItem = row.ProtectItem,
          .protectCount = row.ProtectItemNum,
          .percent = Percent(row.UpgradeProb.ToFloat()),
          .levelsLost = row.ReduceNum};
}

// Without the first test, a level that offers no protection would pass, since any stock covers a
// price of 0.
bool Step::CanProtect() const { return protectCount > 0 && GameData::ItemCount(protectItem) >= protectCount; }

int Step::Lack() const {
  // High stones come first: a player short of both kinds is told about these.
  if (GameData::ItemCount(ITEM_HIGH_REFINED_STONE) < highStones) return LOC_USE_HIGH_REFINED_STONE;
  return GameData::ItemCount(ITEM_NORMAL_REFINED_STONE) < normalStones ? LOC_USE_NORMAL_REFINED_STONE : 0;
}

int FailureTip(int level, bool isProtected) {
  const bool stays = isProtected || (level != 0 && Step::From(level).levelsLost == 0);
  return stays ? LOC_EMBLEMS_UPGRADE_FAIL_STILL : LOC_EMBLEMS_UPGRADE_FAIL_DOWN;
}

std::vector<std::shared_ptr<state::HeroData>> Heirs(const state::HeroData& source) {
  auto heroes = GameData::GetHeroes();
  // The source drops out too, as its level equals its own. Only this local list is thinned.
  std::erase_if(heroes, [&](const auto& hero) { return hero->BadgeLevel >= source.BadgeLevel; });
  std::ranges::sort(heroes, {}, &state::HeroData::Id);
  return heroes;
}

int TransferFault(const state::HeroData& source, const state::HeroData* target, int gems) {
  // The null test has to precede the comparison, which reads the target. Equal levels are refused
  // as well.
  if (!target) return LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_CHOOSE_TARGET;
  if (source.BadgeLevel <= target->BadgeLevel) return LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_ONLY_HIGH_TO_LOW;
  return gems < GemsOfCrestTransfer ? LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_NO_ENOUGH_CRYSTAL : 0;
}

}  // namespace features::emblem
