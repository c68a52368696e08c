/*
 * Draws all values from one shared generator, seeded by the system until Seed() sets it.
 */
#include "engine/base/random.h"

#include <random>

namespace engine {

static std::mt19937_64& Source() {
  static std::mt19937_64 source{std::random_device{}()};
  return source;
}

void Random::Seed(uint64_t seed) { Source().seed(seed); }
int Random::Int(int from, int below) { return below <= from ? from : IntBetween(from, below - 1); }
int Random::IntBetween(int from, int upTo) {
  return upTo <= from ? from : std::uniform_int_distribution<int>(from, upTo)(Source());
}
float Random::Float(float from, float upTo) {
  // 24 bits fit a float exactly. Dividing by 2^24 - 1 makes `upTo` reachable, while Share()
  // divides by 2^24 and stays below 1.
  return from + (upTo - from) * (float(Source()() >> 40) / float((1 << 24) - 1));
}
float Random::Share() { return float(Source()() >> 40) / float(1 << 24); }

Vec2 Random::InCircle() {
  Vec2 p;
  // Points in the corners of the square are drawn again, which keeps the spread even.
  do p = {Float(-1, 1), Float(-1, 1)};
  while (glm::dot(p, p) > 1);
  return p;
}

Vec3 Random::InSphere() {
  Vec3 p;
  do p = {Float(-1, 1), Float(-1, 1), Float(-1, 1)};
  while (glm::dot(p, p) > 1);
  return p;
}

}  // namespace engine
