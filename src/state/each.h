#pragma once
#include <exception>
#include <string_view>
#include <type_traits>

#include "engine/base/log.h"

namespace state {

// Applies every record of a list that the server sent. One that makes no sense (an id that no table has, a place that
// does not exist) is logged and skipped; the others are applied. `apply` takes the record, or its shared pointer to
// keep it.
template <class List, class F>
void Each(std::string_view kind, const List& list, F&& apply) {
  for (const auto& record : list) {
    if (!record) continue;
    try {
      if constexpr (std::is_invocable_v<F, decltype(record)>)
        apply(record);
      else
        apply(*record);
    } catch (const std::exception& error) {
      engine::Log::Warning("Skipped one of the {}: {}", kind, error.what());
    }
  }
}

}  // namespace state
