/*
 * Computes a boss's fighting values by growing his table row to his level and star, with the speed
 * taken from his boss type.
 */
#include "state/heroes/boss_data.h"

#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "state/heroes/attribute_steps.h"

namespace state {

void BossData::UpdateAttributes() {
  const data::BossRecord& row = data::BossCsvData::At(Id);
  const data::BossTypeRecord& type = data::BossTypeCsvData::At(row.BossType);
  AttributeTotals totals;
  SetGrown(totals, row, Level, Star);
  SetValues(totals, type.Speed, type);
}

}  // namespace state
