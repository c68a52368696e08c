/*
 * Answers from the MapLevel table what a level costs and allows; only the right to rush also
 * depends on the player's stars.
 */
#include "state/levels/level_data.h"

#include "core/utils.h"
#include "data/tables/MapLevel.h"

namespace state {

using data::MapLevelCsvData;

int LevelData::EnergyCost() const { return MapLevelCsvData::EliteLevel(Id) ? 12 : 6; }
int LevelData::MaxEntry() const { return MapLevelCsvData::NumOfTime(Id); }
LevelData::EType LevelData::LevelType() const {
  return core::Utils::ParseEnum(MapLevelCsvData::LevelType(Id), EType::None);
}
// A significant battle needs all three stars, while any win will do for the others.
bool LevelData::CanRush() const { return MapLevelCsvData::IsSignificantBattle(Id) ? Star == 3 : Star > 0; }

}  // namespace state
