/*
 * Works out a boss's fighting values from its table rows, its level and its star.
 */
#include "state/boss_data.h"

#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "state/attribute_steps.h"

namespace state {

void BossData::UpdateAttributes() {
  const data::BossRecord& row = data::BossCsvData::At(Id);
  const data::BossTypeRecord& type = data::BossTypeCsvData::At(row.BossType);
  AttributeTotals totals;
  // Only these four values grow with level and star, and they are rounded down to whole numbers.
  // The speeds and the radius are taken unchanged from the boss's type.
  SetGrown(totals, row, Level, Star);
  HP = totals.Floor(AttributeType::HP);
  Damage = totals.Floor(AttributeType::Damage);
  Armor = totals.Floor(AttributeType::Armor);
  MagicDef = totals.Floor(AttributeType::MagicDef);
  Speed = type.Speed;
  AttackSpeed = type.AttackSpeed;
  AttackRadius = type.AttackRadius;
}

}  // namespace state
