// The log of the whole program: one line a message, to standard error and to listeners (crash reports, the
// developer console, tests).
#pragma once
#include <fmt/format.h>

#include <string>
#include <string_view>

#include "engine/base/event.h"

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, Exception };

struct LogEntry {
  LogLevel level;
  std::string text;
  std::string stack;  // of exceptions: where they were caught
};

struct Log {
  static inline Event<const LogEntry&> written;
  static inline LogLevel printedFrom = LogLevel::Info;  // what standard error shows; listeners get everything

  static void Write(LogLevel level, std::string text, std::string stack = {});

  template <class... A>
  static void Debug(fmt::format_string<A...> text, A&&... a) {
    Write(LogLevel::Debug, fmt::format(text, std::forward<A>(a)...));
  }
  template <class... A>
  static void Info(fmt::format_string<A...> text, A&&... a) {
    Write(LogLevel::Info, fmt::format(text, std::forward<A>(a)...));
  }
  template <class... A>
  static void Warning(fmt::format_string<A...> text, A&&... a) {
    Write(LogLevel::Warning, fmt::format(text, std::forward<A>(a)...));
  }
  template <class... A>
  static void Error(fmt::format_string<A...> text, A&&... a) {
    Write(LogLevel::Error, fmt::format(text, std::forward<A>(a)...));
  }
};

// Collects what is logged while it lives, and keeps it from standard error. For tests that examine the log themselves.
class LogCapture : public Referable {
 public:
  explicit LogCapture(LogLevel from = LogLevel::Warning);
  ~LogCapture() override;
  bool Contains(std::string_view text) const;
  std::vector<LogEntry> entries;

  static bool Active() { return sLiving > 0; }

 private:
  static inline int sLiving = 0;
  LogLevel mFrom;
  LogLevel mPrintedBefore;
};

}  // namespace engine
