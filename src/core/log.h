#pragma once

#include <deque>
#include <string>
#include <string_view>

namespace core {

// The history that the developer console lists. Everything else goes to engine::Log.
struct Log {
  enum class Level { Debug, Info, Warn, Error };

  static inline Level filterLevel = Level::Info;  // what is below is dropped
  static inline std::deque<std::string> historyMessages;
  static constexpr std::size_t maxHistoryMessages = 100;

  // Keeps "[yyyy-MM-dd HH:mm:ss]text", in the device's time. What is more than Debug goes to engine::Log as well.
  static void Output(Level level, std::string_view text);
};

}  // namespace core
