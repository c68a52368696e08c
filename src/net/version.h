#pragma once
#include <chrono>

namespace net {

struct Version {
  static constexpr const char* Number = "0.9.10";  // servers decide by it whom they let in
  // A device that shows an earlier date is wrong. It lies some months before the release: with less than 30 days
  // between them, a newcomer whose date is set right after his first visit would lose the presents of his first week.
  static constexpr std::chrono::sys_seconds EarliestDate = std::chrono::sys_days(std::chrono::July / 1 / 2026);
};

}  // namespace net
