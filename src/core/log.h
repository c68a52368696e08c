#pragma once

#include <deque>
#include <string>
#include <string_view>

namespace core {

// The history that the developer console lists. The console itself fills it with what all code writes to engine::Log,
// except Debug lines.
struct Log {
  enum class Level { Debug, Info, Warn, Error };

  static inline Level filterLevel = Level::Info;  // what is below is dropped
  static inline std::deque<std::string> historyMessages;
  static constexpr std::size_t maxHistoryMessages = 100;

  static std::string TimeStamp();  // "[2017-05-06 07:08:09]", in the device's time
  // Adds the text, with a time stamp, to the history. Levels above Debug go to engine::Log as well. The game itself
  // does not call it.
  static void Output(Level level, std::string_view text);
};

}  // namespace core
