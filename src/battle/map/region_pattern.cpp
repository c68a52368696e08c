#include "battle/map/region_pattern.h"

#include <algorithm>

namespace battle {
namespace {

// A pattern's centre is the corner that the cells (0, 0) and (1, 1) share.
bool IsInPattern(int pattern, CellCoord offset) {
  int a = std::max(offset.X - 1, -offset.X), b = std::max(offset.Y - 1, -offset.Y);
  if (a < b) std::swap(a, b);
  // Cells near the diagonal that these discs lack, as distances of their near corner from the centre.
  struct Gap {
    int pattern, a, b;
  };
  constexpr Gap Gaps[] = {{6, 4, 4}, {6, 5, 3}, {9, 6, 6}, {9, 7, 5}, {9, 8, 4}, {10, 7, 7}, {13, 9, 9}, {13, 10, 8}};
  return a * a + b * b < pattern * pattern &&
         std::none_of(
             std::begin(Gaps), std::end(Gaps),
             [&](const Gap& gap) { return gap.pattern == pattern && gap.a == a && gap.b == b; });
}

// From the third pattern on, each one starts with all cells of the one before. The new ones follow ring by ring,
// clockwise from the bottom left.
std::vector<CellCoord> Enlarged(std::vector<CellCoord> offsets, int pattern) {
  auto add = [&](CellCoord offset) {
    if (IsInPattern(pattern, offset) && std::ranges::find(offsets, offset) == offsets.end()) offsets.push_back(offset);
  };
  for (int ring = 1; ring <= pattern; ++ring) {
    int low = 1 - ring;
    for (int y = low; y < ring; ++y) add({low, y});
    for (int x = low; x < ring; ++x) add({x, ring});
    for (int y = ring; y > low; --y) add({ring, y});
    for (int x = ring; x > low; --x) add({x, low});
  }
  return offsets;
}

std::array<std::vector<CellCoord>, RegionPattern::Count> MakePatterns() {
  std::array<std::vector<CellCoord>, RegionPattern::Count> patterns;
  patterns[0] = {{0, 0}};
  patterns[1] = {{1, 1}, {0, 1}, {0, 0}, {1, 0}};
  patterns[2] = {{-1, 0}, {-1, 1}, {0, 1},  {0, 0}, {0, -1}, {-1, -1}, {1, -1}, {1, 0},
                 {1, 1},  {0, 2},  {-1, 2}, {1, 2}, {2, 2},  {2, 1},   {2, 0},  {2, -1}};
  for (int i = 3; i < RegionPattern::Count; ++i) patterns[i] = Enlarged(patterns[i - 1], i);
  return patterns;
}

}  // namespace

std::span<const CellCoord> RegionPattern::Offsets(int pattern) {
  static const auto Patterns = MakePatterns();
  if (pattern < 0 || pattern >= Count) return {};
  return Patterns[pattern];
}

std::vector<CellCoord> RegionPattern::FindAllCoord(CellCoord center, int pattern) {
  std::vector<CellCoord> cells;
  for (CellCoord offset : Offsets(pattern)) cells.push_back(center + offset);
  return cells;
}

}  // namespace battle
