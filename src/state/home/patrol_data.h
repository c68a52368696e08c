#pragma once
#include <cstdint>
#include <vector>

#include "core/time_clock.h"

namespace state {

// Which players' heroes walk about at home. Remembered on the device from one start to the next.
class PatrolHeroSaveData {
 public:
  // A day ago when they are not known.
  core::DateTime GetDataFromServerTime = Yesterday();  // when the list of players was fetched
  core::DateTime RefreshHeroDataTimes = Yesterday();   // when the walkers were chosen
  std::vector<std::int64_t> PatrolingPlayerId;         // they walk now
  std::vector<std::int64_t> PatroledPlayerId;          // they have walked before

  static PatrolHeroSaveData Load();
  void Save() const;

 private:
  static core::DateTime Yesterday() { return core::TimeClock::Now() - std::chrono::days(1); }
};

}  // namespace state
