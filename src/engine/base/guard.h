// Every callback the engine makes runs inside Guard: an error ends that callback alone. It is logged with its
// place and handed to the listeners of the log, and the frame goes on.
#pragma once
#include <string_view>
#include <utility>

namespace engine {

// Logs the exception that is being handled, as an entry of level Exception. Call it only inside a catch block.
void ReportException(std::string_view place);

// Returns whether `f` came to its end.
template <class F>
bool Guard(std::string_view place, F&& f) {
  try {
    std::forward<F>(f)();
    return true;
  } catch (...) {
    ReportException(place);
    return false;
  }
}

}  // namespace engine
