#include "core/random.h"

#include <cmath>
#include <stdexcept>

namespace core {
namespace {

constexpr std::int32_t Modulus = INT32_MAX;

// a - b, wrapped into 0 to Modulus.
std::int32_t Subtract(std::int32_t a, std::int32_t b) {
  auto difference = static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
  return difference < 0 ? difference + Modulus : difference;
}

}  // namespace

SubtractiveRandom::SubtractiveRandom(std::int32_t seed) {
  std::uint32_t size = seed < 0 ? 0 - static_cast<std::uint32_t>(seed) : static_cast<std::uint32_t>(seed);
  auto previous = static_cast<std::int32_t>(161803398 - size);
  mTable[55] = previous;
  std::int32_t next = 1;
  for (int i = 1; i < 55; ++i) {
    int place = 21 * i % 55;
    mTable[place] = next;
    next = Subtract(previous, next);
    previous = mTable[place];
  }
  for (int pass = 0; pass < 4; ++pass) {
    for (int i = 1; i < 56; ++i) mTable[i] = Subtract(mTable[i], mTable[1 + (i + 30) % 55]);
  }
}

double SubtractiveRandom::NextSample() {
  if (++mFirst == 56) mFirst = 1;
  if (++mSecond == 56) mSecond = 1;
  return (mTable[mFirst] = Subtract(mTable[mFirst], mTable[mSecond])) * (1.0 / Modulus);
}

std::int32_t SubtractiveRandom::NextInRange(std::int32_t min, std::int32_t max) {
  if (max < min) throw std::out_of_range("Min value is greater than max value.");
  std::uint32_t width = static_cast<std::uint32_t>(max) - static_cast<std::uint32_t>(min);
  if (width <= 1) return min;
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(width * NextSample()) + static_cast<std::uint32_t>(min));
}

FInt LCG::Range(FInt min, FInt max) {
  FInt share = FInt::FromRaw(static_cast<std::int64_t>(std::nearbyint(mRandom.NextSample() * FInt::One)));
  return min + share * (max - min);
}

float LCG::Range(float min, float max) { return static_cast<float>((max - min) * mRandom.NextSample()) + min; }

}  // namespace core
