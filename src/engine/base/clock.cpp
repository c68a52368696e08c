#include "engine/base/clock.h"

#include <chrono>
#include <ctime>

namespace engine {

int64_t Time::DeviceTicks() {
  if (deviceTicks) return deviceTicks();
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, TicksPerSecond>>;
  return UnixEpochTicks +
         std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
}

int Time::DeviceZone(int64_t utcTicks) {
  if (deviceZone) return deviceZone(utcTicks);
  const std::time_t seconds = (utcTicks - UnixEpochTicks) / TicksPerSecond;
  std::tm local{};
  localtime_r(&seconds, &local);
  return int(local.tm_gmtoff);
}

}  // namespace engine
