/*
 * Keeps the map's size and a pointer to its data. Troops and slots are read through that pointer,
 * so Init() has to come first.
 */
#include "battle/map/battle_map.h"

#include "battle/setup/map_data.h"

namespace battle {

void BattleMap::Init(const MapData& data) {
  mData = &data;
  mWidth = data.Width;
  mHeight = data.Height;
}

FVector2 BattleMap::ClampInMap(FVector2 pos) const {
  // With a size of 100, 100 is kept, 101 becomes 99 and -3 becomes 1.
  const auto clamp = [](FInt value, int size) -> FInt {
    if (value < 0) return 1;
    return value > size ? size - 1 : value;
  };
  return {clamp(pos.X, mWidth), clamp(pos.Y, mHeight)};
}

std::vector<BattleTroopData> BattleMap::GetFightingHeroes() const { return mData->GetTroopDataOnSlot(Side::Player); }

std::vector<BattleTroopData> BattleMap::GetPlayerHeroes() const { return mData->GetTroopData(Side::Player); }

const BattleMapSlot& BattleMap::GetSlot(int id) const { return mData->GetSlot(id, Side::Player); }

}  // namespace battle
