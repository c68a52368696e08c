/*
 * Converts map positions, cells and angles into scene coordinates, sprite numbers and screen
 * angles, and finds where a march along X ends. Only the last needs the current map.
 */
#include "battle/map/map_helper.h"

#include <cmath>

namespace battle {
namespace {

constexpr float DegreesPerRadian = 57.29578f;

}  // namespace

FVector2 MapHelper::GetMapBoundaryPositionByXAxisDirection(FVector2 start, FVector2 direction) {
  constexpr int Margin = 5;
  // On a map 100 wide, a march to the right from 40 ends at 95, and one from 97 stays there
  // instead of turning back.
  if (direction.X > 0 && start.X < MapWidth() - Margin) return {MapWidth() - Margin, start.Y};
  if (direction.X < 0 && start.X > Margin) return {Margin, start.Y};
  return start;
}

engine::Vec3 MapHelper::MapToWorld(FVector2 mapPos, FInt height) {
  return {mapPos.X.ToFloat(), height.ToFloat(), mapPos.Y.ToFloat()};
}

engine::Vec3 MapHelper::CoordToWorldPosition(CellCoord coord, Pivot pivot) {
  return MapToWorld(CoordToMapPosition(coord, pivot));
}

int MapHelper::GetDirection8(float radian) {
  // Where each sector ends, from the one that looks along -X round to the same.
  constexpr float Edges[] = {-2.748f, -1.9634f, -1.178f, -0.3926f, 0.3926f, 1.178f, 1.9634f, 2.748f};
  // Sprite 4 stands at both ends because the angle wraps round at -X.
  constexpr int Sectors[] = {4, 3, 2, 1, 0, 7, 6, 5, 4};
  // Counts the edges up to the angle: 1.57 passes six of them and gives sprite 6.
  return Sectors[std::ranges::upper_bound(Edges, radian) - Edges];
}

engine::Vec3 MapHelper::MapDirectionToWorldEulerAngle(FVector2 direction) {
  return {0, std::atan2(direction.Y.ToFloat(), direction.X.ToFloat()) * -DegreesPerRadian, 0};
}

engine::Vec3 MapHelper::MapAngleToWorldEulerAngle(float radian) { return {0, radian * DegreesPerRadian, 0}; }

float MapHelper::MapRadiaToWorldEulerAngle(FInt radian) {
  constexpr float HalfCellWidth = 0.70710677f;
  constexpr float HalfCellHeight = 0.35355338f;
  const float x = std::cos(radian.ToFloat());
  const float y = std::sin(radian.ToFloat());
  const float onScreen = std::atan2((y - x) * HalfCellHeight, (x + y) * HalfCellWidth);
  // A full turn is added to make the result positive: for a `radian` of 0, atan2 gives -0.46,
  // which becomes 5.82.
  return onScreen > 0 ? onScreen : onScreen + 6.2831855f;
}

}  // namespace battle
