#pragma once
#include <cstdint>
#include <exception>
#include <stdexcept>
#include <string_view>
#include <type_traits>

#include "engine/base/log.h"

namespace state {

// Runs one step of applying what the server sent. If the step throws because a value makes no sense (an id that no
// table has, a place that does not exist), that is logged and the caller goes on.
template <class F>
void SkipIfInvalid(std::string_view kind, F&& step) {
  try {
    step();
  } catch (const std::exception& error) {
    engine::Log::Warning("Skipped one of the {}: {}", kind, error.what());
  }
}

// Applies every record of a list that the server sent, and skips those that make no sense. `apply` takes the record, or
// its shared pointer to keep it.
template <class List, class F>
void Each(std::string_view kind, const List& list, F&& apply) {
  for (const auto& record : list) {
    if (!record) continue;
    SkipIfInvalid(kind, [&] {
      if constexpr (std::is_invocable_v<F, decltype(record)>)
        apply(record);
      else
        apply(*record);
    });
  }
}

// Applies one record that an answer may lack.
template <class Pointer, class F>
void IfPresent(std::string_view kind, const Pointer& record, F&& apply) {
  if (record) SkipIfInvalid(kind, [&] { apply(*record); });
}

// Takes over a value or a list that an answer may lack; without it the old one stays.
template <class Held, class Sent>
void TakeIfSent(Held& held, const Sent& sent) {
  if (sent.Has()) held = sent;
}

// The value, as what the state keeps. Throws std::out_of_range, naming `what`, unless it lies from `first` to `last`,
// which must fit an int.
inline int CheckRange(std::string_view what, std::int64_t value, std::int64_t first, std::int64_t last) {
  if (value < first || value > last) throw std::out_of_range(fmt::format("There is no {} {}", what, value));
  return static_cast<int>(value);
}

// The index of the place that the server, which counts from 1, calls `number`. Throws as CheckRange() does.
inline int PlaceFromOne(std::string_view what, std::int64_t number, std::int64_t places) {
  return CheckRange(what, number, 1, places) - 1;
}

}  // namespace state
