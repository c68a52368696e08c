// The map of the current battle, for code that has no reference to it, and the conversions between its coordinates. The
// simulation uses map positions and cells. World positions are the scene's: x is the map's X, z its Y, y the height.
#pragma once
#include "battle/map/battle_map.h"
#include "battle/map/map_settings.h"

namespace battle {

struct MapHelper {
  static void Init(const BattleMap& map) { mMap = &map; }
  static void Deinit() { mMap = nullptr; }
  static bool IsInit() { return mMap != nullptr; }

  // Only between Init() and Deinit().
  static int MapWidth() { return mMap->Width(); }
  static int MapHeight() { return mMap->Height(); }
  static int MapBroadWidth() { return MapWidth() - MapSettings::BroadWidth; }
  static int MapBroadHeight() { return MapHeight() - MapSettings::BroadWidth; }
  static bool IsOutOfMapRange(FVector2 position) { return mMap->IsOutOfRange(position); }
  static bool IsOutOfMapRange(CellCoord coord) { return mMap->IsOutOfRange(coord); }
  static bool IsOutOfMapRange(int x, int y) { return mMap->IsOutOfRange(x, y); }
  static FVector2 ClampInMap(FVector2 position) { return mMap->ClampInMap(position); }
  // Returns where a march along X ends: 5 units short of the edge ahead, or at `start` if that is nearer to it.
  static FVector2 GetMapBoundaryPositionByXAxisDirection(FVector2 start, FVector2 direction);

  static constexpr FVector2 TeamMoveDirection(ETeamSide side) { return {side == Side::Up ? 1 : -1, 0}; }

  // Rounds down. For the way back see CoordToMapPosition().
  static constexpr CellCoord MapToCellCoord(FVector2 mapPos) {
    static_assert(CellSettings::LogicalCellSize == 1);
    return {mapPos.X.ToInt(), mapPos.Y.ToInt()};
  }

  static engine::Vec3 MapToWorld(FVector2 mapPos, FInt height = 0);
  static FVector2 WorldToMap(engine::Vec3 worldPos) { return {FInt(worldPos.x), FInt(worldPos.z)}; }
  static engine::Vec3 CoordToWorldPosition(CellCoord coord, Pivot pivot);

  // Returns which of eight sprites, 0 to 7, looks this way: sprite k is centred on -k times 45 degrees.
  static int GetDirection8(float radian);
  // Both give degrees about the x, y and z axes.
  static engine::Vec3 MapDirectionToWorldEulerAngle(FVector2 direction);
  static engine::Vec3 MapAngleToWorldEulerAngle(float radian);
  // Both give radians: about the vertical axis, and on the screen of a 2:1 isometric view (0 to 2 pi).
  static float MapRadiaToWorldEulerAngle3d(float radian) { return 0.7853979f - radian; }
  static float MapRadiaToWorldEulerAngle(FInt radian);

 private:
  static inline const BattleMap* mMap = nullptr;
};

}  // namespace battle
