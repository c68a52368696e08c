// A convex shape that is cut along lines: how fills, clips and slices keep any geometry exact.
#pragma once
#include <bit>

#include "engine/draw/atlas_store.h"
#include "engine/draw/drawing.h"

namespace engine {

struct Shape {
  std::array<Corner, 16> corners;
  int count = 0;

  // Keeps the side where at.x * nx + at.y * ny <= limit.
  void Cut(float nx, float ny, float limit);
  // As lists of four corners.
  void AppendTo(std::vector<Corner>& list) const;
};

// Four corners that show a picture of the atlas, white and upright in `at`.
void SetCorners(std::span<Corner> corners, const AtlasPlace& picture, Rect at);

// Four bytes, red in the lowest. It is inline because landscapes pack some hundred thousand at once.
inline uint32_t Pack(const Colour& colour) {
  using Floats = float __attribute__((vector_size(16)));
  using Ints = int __attribute__((vector_size(16)));
  using Bytes = uint8_t __attribute__((vector_size(4)));
  Floats parts = std::bit_cast<Floats>(colour);
  parts = parts > 0 ? parts : 0;
  parts = parts < 1 ? parts : 1;
  return std::bit_cast<uint32_t>(__builtin_convertvector(__builtin_convertvector(parts * 255 + 0.5f, Ints), Bytes));
}

}  // namespace engine
