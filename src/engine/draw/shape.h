// A convex shape that is cut along lines: how fills, clips and slices keep any geometry exact.
#pragma once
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

uint32_t Pack(const Colour& colour);

}  // namespace engine
