#include "battle/core/critical_table.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace battle {

core::FInt CriticalDamageFactor(std::int32_t rating) {
  // No value lies near the middle of two raw numbers, so the last digits of pow, which differ by device, cannot show.
  static const auto Table = [] {
    std::array<std::int32_t, 7379> table;
    for (std::size_t n = 0; n < table.size(); ++n) {
      double factor = 1.5 + std::pow(n, 1.05) / (n + 300.0);
      table[n] = static_cast<std::int32_t>(std::lround(factor * core::FInt::One));
    }
    return table;
  }();
  return core::FInt::FromRaw(Table[std::clamp<std::int32_t>(rating, 0, Table.size() - 1)]);
}

}  // namespace battle
