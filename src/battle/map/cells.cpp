/*
 * Turns cells into map points and lays out rectangles of cells. Whichever corner places a range,
 * its bottom left cell is stored, and the other methods work from that and the size.
 */
#include "battle/map/cells.h"

#include <stdexcept>

#include "core/json.h"
#include "core/random.h"

namespace battle {

core::JSONObject CellCoord::ToJsonObject() const {
  core::JSONObject json;
  json.Add("x", X);
  json.Add("y", Y);
  return json;
}

CellCoord CellCoord::FromJsonObject(const core::JSONObject& json) { return {json["x"].i(), json["y"].i()}; }

FVector2 CoordToMapPosition(CellCoord coord, Pivot pivot) {
  constexpr FInt Size = CellSettings::LogicalCellSize, Half = CellSettings::HalfLogicalCellSize;
  FVector2 bottomLeft = coord.GetPosition();
  switch (pivot) {
    case Pivot::None:
      break;
    case Pivot::TopLeft:
      return bottomLeft + FVector2{0, Size};
    case Pivot::BottomRight:
      return bottomLeft + FVector2{Size, 0};
    case Pivot::BottomLeft:
      return bottomLeft;
    case Pivot::Center:
      return bottomLeft + FVector2{Half, Half};
    case Pivot::TopRight:
      return bottomLeft + FVector2{Size, Size};
  }
  return FVector2::Zero;
}

CellRange::CellRange(CellCoord cell, CellCorner corner, std::int32_t width, std::int32_t height)
    : BottomLeft(cell), Width(width), Height(height) {
  // The given cell is part of the range, hence the - 1: a 3 by 2 range whose top right cell is (5,
  // 5) starts at (3, 4).
  if (corner == CellCorner::TopLeft || corner == CellCorner::TopRight) BottomLeft.Y -= height - 1;
  if (corner == CellCorner::TopRight || corner == CellCorner::BottomRight) BottomLeft.X -= width - 1;
  if (corner < CellCorner::TopLeft || corner > CellCorner::BottomRight) BottomLeft = CellCoord::Zero;
}

// Averages two opposite outer corners, so even sizes work too: 2 by 2 cells at (0, 0) give (1, 1).
FVector2 CellRange::CenterPosition() const {
  return (CoordToMapPosition(TopLeft(), Pivot::TopLeft) + CoordToMapPosition(BottomRight(), Pivot::BottomRight)) / 2;
}

// The far sides are exclusive, so an empty range holds nothing and a loop over it ends at once.
bool CellRange::IsInRange(CellCoord coord) const {
  return coord.X >= BottomLeft.X && coord.X < BottomLeft.X + Width && coord.Y >= BottomLeft.Y &&
         coord.Y < BottomLeft.Y + Height;
}

CellCoord CellRange::GetCell(std::int32_t index) const {
  // Also keeps a width of 0 from reaching the division below.
  if (Width <= 0 || Height <= 0) throw std::out_of_range("CellRange has no cells: " + ToString());
  // With a width of 3, index 7 is column 1 of row 2.
  return BottomLeft + CellCoord{index % Width, index / Width};
}

CellCoord CellRange::GetRandomCell() const { return GetCell(core::SyncRandom::Sync.Range(0, Width * Height - 1)); }

std::string CellRange::ToString() const {
  return fmt::format("[CellRange X={}, Y={}], W={}, H={}", BottomLeft.X, BottomLeft.Y, Width, Height);
}

}  // namespace battle
