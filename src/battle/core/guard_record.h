// A faulty skill or projectile must not cost the battle its step: the error ends that one alone.
#pragma once
#include <fmt/format.h>

#include <string_view>

#include "engine/base/guard.h"

namespace battle {

// Runs `work` like engine::Guard: an error is logged and makes it return false. The log names the record, such as
// "skill 41". That text is written only for an error: in a battle of archers this runs a hundred times a step.
bool GuardRecord(std::string_view kind, int rid, auto&& work) {
  try {
    work();
    return true;
  } catch (...) {
    engine::ReportException(fmt::format("{} {}", kind, rid));
    return false;
  }
}

}  // namespace battle
