#include "battle/state_walk.h"

#include <fmt/format.h>

namespace battle {

void StateWalk::WriteBegin(std::string_view kind, int id) {
  *mDump += fmt::format("{}{} {}:", mDump->empty() ? "" : "\n", kind, id);
}

// Fixed-point numbers are written raw: two states that differ in the last bit must not look alike.
void StateWalk::Write(std::string_view name, std::int64_t value) { *mDump += fmt::format(" {}={}", name, value); }

void StateWalk::Write(std::string_view name, core::FVector2 value) {
  *mDump += fmt::format(" {}=({}, {})", name, value.X.RawValue, value.Y.RawValue);
}

}  // namespace battle
