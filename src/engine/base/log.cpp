/*
 * Sends messages to standard error and to the listeners of Log::written; ReportException turns a
 * caught exception into such a message. LogCapture is a listener that gathers entries and silences
 * printing through the shared threshold, so nested captures must end in reverse order.
 */
#include "engine/base/log.h"

#include <cstdio>
#include <exception>

#include "engine/base/guard.h"

namespace engine {

void Log::Write(LogLevel level, std::string text, std::string stack) {
  static constexpr const char* names[] = {"debug", "info", "warning", "error", "exception"};
  if (level >= printedFrom)
    // Unlike fmt::print this throws nothing when nobody reads, or when the disk is full.
    std::fputs(fmt::format("{}: {}{}{}\n", names[int(level)], text, stack.empty() ? "" : " | ", stack).c_str(), stderr);
  static bool inside = false;  // a listener that logs does not hear itself
  if (inside) return;
  inside = true;
  written.Raise(LogEntry{level, std::move(text), std::move(stack)});
  inside = false;
}

void ReportException(std::string_view place) {
  std::string text = "unknown error";
  try {
    // Throws the exception being handled once more, since only a catch clause can tell its type.
    throw;
  } catch (const std::exception& error) {
    text = error.what();
  } catch (...) {
  }
  Log::Write(LogLevel::Exception, std::move(text), std::string(place));
}

// 99 lies above each declared level, so Write() prints none of them.
LogCapture::LogCapture(LogLevel from) : mFrom(from), mPrintedBefore(std::exchange(Log::printedFrom, LogLevel(99))) {
  ++sLiving;
  Log::written.Add(this, [this](const LogEntry& entry) {
    if (entry.level >= mFrom) entries.push_back(entry);
  });
}

LogCapture::~LogCapture() {
  --sLiving;
  Log::printedFrom = mPrintedBefore;
}

bool LogCapture::Contains(std::string_view text) const {
  return std::ranges::any_of(entries, [&](const LogEntry& e) { return e.text.find(text) != std::string::npos; });
}

}  // namespace engine
