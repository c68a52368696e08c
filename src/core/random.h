#pragma once

#include <array>
#include <cstdint>

#include "core/fint.h"

namespace core {

// Knuth's subtractive generator over 55 numbers. Every draw is the same on every device.
class SubtractiveRandom {
 public:
  explicit SubtractiveRandom(std::int32_t seed);
  double NextSample();  // 0 up to, not including, 1
  // `max` is not included. A range of one number gives it without a draw. std::out_of_range when max < min.
  std::int32_t NextInRange(std::int32_t min, std::int32_t max);

 private:
  std::array<std::int32_t, 56> mTable{};  // entry 0 is not used
  int mFirst = 0;
  int mSecond = 31;
};

// The random source of battles. Each draw moves it on, so a replay repeats a battle only if it draws the same values
// in the same order: one draw per statement, and none for what is only seen or heard.
class LCG {
 public:
  explicit LCG(std::int32_t seed) : mRandom(seed) {}
  void Reset(std::int32_t seed) { mRandom = SubtractiveRandom(seed); }

  FInt Range(FInt min, FInt max);  // both ends included; always draws
  // `max` is not included. A range of one number gives it without a draw. std::out_of_range when max < min.
  std::int32_t Range(std::int32_t min, std::int32_t max) { return mRandom.NextInRange(min, max); }
  float Range(float min, float max);
  double RandReal() { return mRandom.NextSample(); }
  int GetCallNumber() const { return 0; }  // draws are not counted

 private:
  SubtractiveRandom mRandom;
};

struct SyncRandom {
  static inline LCG Sync{180};
};

}  // namespace core
