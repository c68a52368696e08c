#pragma once

#include <span>
#include <vector>

#include "battle/map/cells.h"

namespace battle {

// Disc-shaped patterns of cells: pattern k, from 0 to 14, has a radius of k cells.
struct RegionPattern {
  static constexpr int Count = 15;

  // Empty for a `pattern` that does not exist.
  static std::span<const CellCoord> Offsets(int pattern);
  static std::vector<CellCoord> FindAllCoord(CellCoord center, int pattern);
};

}  // namespace battle
