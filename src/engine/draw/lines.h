// Lines for developers, seen through everything for a while.
#pragma once
#include <span>

#include "engine/base/maths.h"

namespace engine {

struct SceneView;

struct Lines {
  // `seconds` of real time; 0: one frame.
  static void Add(Vec3 from, Vec3 to, Colour colour = {}, float seconds = 0);
  static void AddLoop(std::span<const Vec3> points, Colour colour = {}, float seconds = 0);
  static void Clear();

  static void Draw(SceneView& view);  // for the renderer
};

}  // namespace engine
