#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <iterator>
#include <string>

#include "battle/core/kinds.h"

namespace core {
class JSONObject;
}

// The battle map is a grid of square cells. Cell (x, y) covers the map from (x, y) to (x + 1, y + 1), in units of
// LogicalCellSize; x grows to the right, y upward.
namespace battle {

struct CellSettings {
  static constexpr float Sqrt2 = 1.4142135f;
  static constexpr float Size = 1;
  static constexpr float HalfSize = 0.5f;
  static constexpr FInt LogicalCellSize = 1;
  static constexpr FInt HalfLogicalCellSize = LogicalCellSize / 2;
};

// The corner by which a range of cells is placed.
enum class CellCorner : std::int32_t { TopLeft, TopRight, BottomLeft, BottomRight };

// The point of a cell that a map position refers to.
enum class Pivot : std::int32_t { None, TopLeft, BottomRight, BottomLeft, Center, TopRight };

struct CellCoord {
  static const CellCoord Zero;

  std::int32_t X = 0;
  std::int32_t Y = 0;

  FVector2 GetPosition() const { return {X * CellSettings::LogicalCellSize, Y * CellSettings::LogicalCellSize}; }
  std::string ToString() const { return fmt::format("[CellCoord X={}, Y={}]", X, Y); }
  core::JSONObject ToJsonObject() const;  // {"x":…,"y":…}
  static CellCoord FromJsonObject(const core::JSONObject& json);
  constexpr std::int32_t GetHashCode() const { return X ^ Y; }

  friend constexpr bool operator==(CellCoord, CellCoord) = default;
  friend constexpr CellCoord operator+(CellCoord a, CellCoord b) {  // wraps around
    return {static_cast<std::int32_t>(std::int64_t{a.X} + b.X), static_cast<std::int32_t>(std::int64_t{a.Y} + b.Y)};
  }
};
inline constexpr CellCoord CellCoord::Zero = {};

// Zero for Pivot::None.
FVector2 CoordToMapPosition(CellCoord coord, Pivot pivot);

// A rectangle of whole cells; none when its width or height is 0 or less. A loop over it goes column by column, each
// from the bottom up.
struct CellRange {
  class Iterator;

  CellCoord BottomLeft;
  std::int32_t Width = 0;
  std::int32_t Height = 0;

  CellRange() = default;
  CellRange(CellCoord bottomLeft, std::int32_t width, std::int32_t height)
      : BottomLeft(bottomLeft), Width(width), Height(height) {}
  // A `corner` that is none of the four puts the range at (0, 0).
  CellRange(CellCoord cell, CellCorner corner, std::int32_t width, std::int32_t height);

  CellCoord TopLeft() const { return BottomLeft + CellCoord{0, Height - 1}; }
  CellCoord BottomRight() const { return BottomLeft + CellCoord{Width - 1, 0}; }
  CellCoord TopRight() const { return BottomLeft + CellCoord{Width - 1, Height - 1}; }
  FVector2 CenterPosition() const;
  bool IsInRange(CellCoord coord) const;

  // Cells are numbered row by row from the bottom left. Throws std::out_of_range when the range has no cells.
  CellCoord GetCell(std::int32_t index) const;
  // Returns a random cell, drawn from SyncRandom::Sync, but never the last one unless it is the only one.
  CellCoord GetRandomCell() const;

  Iterator begin() const;
  std::default_sentinel_t end() const { return {}; }
  std::string ToString() const;
};

class CellRange::Iterator {
 public:
  using difference_type = std::ptrdiff_t;
  using value_type = CellCoord;

  explicit Iterator(const CellRange& range) : mRange(range), mCell(range.BottomLeft) {}
  CellCoord operator*() const { return mCell; }
  Iterator& operator++() {
    if (++mCell.Y >= mRange.BottomLeft.Y + mRange.Height) mCell = {mCell.X + 1, mRange.BottomLeft.Y};
    return *this;
  }
  void operator++(int) { ++*this; }
  friend bool operator==(const Iterator& i, std::default_sentinel_t) { return !i.mRange.IsInRange(i.mCell); }

 private:
  CellRange mRange;
  CellCoord mCell;
};

inline CellRange::Iterator CellRange::begin() const { return Iterator(*this); }

}  // namespace battle

template <>
struct std::hash<battle::CellCoord> {
  std::size_t operator()(battle::CellCoord cell) const {
    return std::size_t{static_cast<std::uint32_t>(cell.X)} << 32 | static_cast<std::uint32_t>(cell.Y);
  }
};
