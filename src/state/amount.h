#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

#include "proto/record.h"

namespace state {

// How much the player holds of something: gold, an item, experience. It stops at the largest and smallest int instead
// of wrapping around, and an answer that doesn't name it leaves it as it is.
class Amount {
 public:
  constexpr Amount() = default;
  constexpr explicit Amount(std::int64_t value)
      : mValue(static_cast<int>(std::clamp<std::int64_t>(value, Limits::min(), Limits::max()))) {}
  constexpr operator int() const { return mValue; }

  constexpr Amount& operator=(std::int64_t value) { return *this = Amount(value); }
  constexpr Amount& operator=(const proto::Integer& sent) { return sent.Has() ? *this = Amount(sent) : *this; }
  constexpr Amount& operator+=(std::int64_t by) { return *this = std::int64_t{mValue} + Amount(by); }
  constexpr Amount& operator-=(std::int64_t by) { return *this = std::int64_t{mValue} - Amount(by); }

 private:
  using Limits = std::numeric_limits<int>;
  int mValue = 0;
};

}  // namespace state

template <>
struct fmt::formatter<state::Amount> : fmt::formatter<int> {};
