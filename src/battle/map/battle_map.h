#pragma once
#include <vector>

#include "battle/map/cells.h"

namespace battle {

class MapData;
struct BattleMapSlot;
struct BattleTroopData;

// The rectangle on which a battle is fought, from (0, 0) to (Width, Height). Whoever runs the battle owns it, and asks
// it only between Init() and Deinit().
class BattleMap {
 public:
  void Init(const MapData& data);  // takes the size now; `data` must outlive Deinit()
  void Deinit() { *this = {}; }

  int Width() const { return mWidth; }
  int Height() const { return mHeight; }
  // The border lines are on the map; the cells beyond them are not.
  bool IsOutOfRange(FVector2 pos) const { return pos.X < 0 || pos.X > mWidth || pos.Y < 0 || pos.Y > mHeight; }
  bool IsOutOfRange(CellCoord coord) const { return IsOutOfRange(coord.X, coord.Y); }
  bool IsOutOfRange(int x, int y) const { return x < 0 || y < 0 || x >= mWidth || y >= mHeight; }
  FVector2 ClampInMap(FVector2 pos) const;  // moves a point that lies outside to one unit inside the border

  // The player's troops: those on slots, and all of them.
  std::vector<BattleTroopData> GetFightingHeroes() const;
  std::vector<BattleTroopData> GetPlayerHeroes() const;
  const BattleMapSlot& GetSlot(int id) const;

 private:
  const MapData* mData = nullptr;
  int mWidth = 0;
  int mHeight = 0;
};

}  // namespace battle
