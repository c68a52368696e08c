#pragma once

#include <span>
#include <vector>

#include "battle/map/cells.h"

namespace battle {

// Disc-shaped patterns of cells: pattern k, from 0 to 14, has a radius of k cells.
struct RegionPattern {
  static constexpr int Count = 15;

  // Nothing when `pattern` is none of the patterns.
  static std::span<const CellCoord> Offsets(int pattern);
  static std::vector<CellCoord> FindAllCoord(CellCoord center, int pattern);
};

}  // namespace battle
