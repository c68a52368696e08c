// What the survey's checks share: counts of battles, and the lines of the report.
#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "tests/survey/workers.h"

namespace battle {

struct Tally {
  int won = 0;
  std::vector<int> seconds;

  void Add(const Summary& battle) {
    won += battle.Won();
    seconds.push_back(battle.Seconds());
  }
  int Percent() const { return 100 * won / int(seconds.size()); }
  int MedianSeconds() {
    std::ranges::sort(seconds);
    return seconds[seconds.size() / 2];
  }
};

// Prints a line of the report. Returns 1 if its aim is missed, else 0.
template <class... Values>
int Aim(bool holds, fmt::format_string<Values...> line, Values&&... values) {
  fmt::print("{}{}\n", fmt::format(line, std::forward<Values>(values)...), holds ? "" : "   <- out of line");
  return !holds;
}

}  // namespace battle
