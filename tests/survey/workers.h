// Many trials at once, on all cores.
#pragma once
#include <array>
#include <span>

#include "tests/battle/survey/trial.h"

namespace battle {

// What a worker hands back through shared memory.
struct Summary {
  EBattleOutcome outcome;
  int steps;
  std::uint64_t lastHash;
  std::array<int, 5> heroes;  // 0: none
  bool returned;              // stays false when the worker crashes
  bool passed;

  bool Won() const { return outcome == EBattleOutcome::Won; }
  int Seconds() const { return steps / 25; }
};

TrialResult FightAndReport(const Trial& trial);  // prints its fault
std::span<const Summary> FightInWorkers(const std::vector<Trial>& trials);

// "Days  3" or "Nights  3" of a chapter, or the kind of a level outside the story.
std::string ChapterOf(int level);

}  // namespace battle
