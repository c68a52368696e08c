// Chance for everything that is only seen or heard. Battles draw from core/random.h, never from here.
#pragma once
#include <cstdint>

#include "engine/base/maths.h"

namespace engine {

struct Random {
  static void Seed(uint64_t seed);                     // tests and screenshots repeat with a fixed seed
  static int Int(int from, int below);                 // excludes `below`; `from` when the range is empty
  static int IntBetween(int from, int upTo);           // includes both ends
  static float Float(float from = 0, float upTo = 1);  // includes both ends
  static float Share();                                // [0, 1)
  static Vec2 InCircle();                              // radius 1
  static Vec3 InSphere();                              // radius 1
};

}  // namespace engine
