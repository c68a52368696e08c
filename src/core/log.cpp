#include "core/log.h"

#include "core/time_clock.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace core {

std::string Log::TimeStamp() {
  const std::int64_t utc = engine::Time::DeviceTicks();
  const std::int64_t seconds = (utc - engine::Time::UnixEpochTicks) / engine::Time::TicksPerSecond;
  const std::chrono::sys_seconds local{std::chrono::seconds(seconds + engine::Time::DeviceZone(utc))};
  return fmt::format("[{}]", TimeUtility::Format(local, "%Y-%m-%d %H:%M:%S"));
}

void Log::Output(Level level, std::string_view text) {
  if (level < filterLevel) return;
  std::string message = TimeStamp().append(text);
  if (historyMessages.size() >= maxHistoryMessages) historyMessages.pop_front();
  historyMessages.push_back(message);
  if (level != Level::Debug) engine::Log::Write(static_cast<engine::LogLevel>(level), std::move(message));
}

}  // namespace core
