#pragma once
#include "battle/core/kinds.h"

namespace battle {

// Lengths are map units.
struct MapSettings {
  static constexpr FInt Gravity = 10;         // on bodies that are thrown
  static constexpr FInt IntenseGravity = 48;  // on projectiles
  static constexpr int BroadWidth = 14;       // the border that drawn paths keep clear of, half of it on either side

  // The preparation grid, in the middle of the map.
  static constexpr int PrepareGridLen = 16;
  static constexpr int PrepareGridNumX = 7;
  static constexpr int PrepareGridNumY = 5;
  static constexpr int PrepareGridCells = PrepareGridNumX * PrepareGridNumY;

  // Width and height are multiples of the unit lookup's coarsest cell. The limit bounds that lookup's memory.
  static constexpr int SizeStep = 8;
  static constexpr int MaxSize = 512;
};

}  // namespace battle
