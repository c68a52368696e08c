#include "core/log.h"

#include <fmt/chrono.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace core {

void Log::Output(Level level, std::string_view text) {
  if (level < filterLevel) return;
  std::int64_t utc = engine::Time::DeviceTicks();
  std::int64_t seconds = (utc - engine::Time::UnixEpochTicks) / engine::Time::TicksPerSecond;
  std::chrono::sys_seconds local{std::chrono::seconds(seconds + engine::Time::DeviceZone(utc))};
  std::string message = fmt::format("[{:%Y-%m-%d %H:%M:%S}]{}", local, text);
  if (historyMessages.size() >= maxHistoryMessages) historyMessages.pop_front();
  historyMessages.push_back(message);
  if (level != Level::Debug) engine::Log::Write(static_cast<engine::LogLevel>(level), std::move(message));
}

}  // namespace core
