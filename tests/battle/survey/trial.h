// One whole battle on one of the game's maps, automatic on both sides, watched for whatever can go wrong. The tests
// fight a sample of these, `./check battles` fights all.
#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "battle/run/battle_run.h"

namespace battle {

struct Trial {
  int level = 0;  // row of MapLevel
  int seed = 1;
  // Empty: the seed picks from the roster as many heroes of the recommended level as make up the recommended power.
  // Those named here cast as soon as they can, each once, before the computer takes over.
  std::vector<int> heroes;
};

struct TrialResult {
  EBattleOutcome outcome = EBattleOutcome::None;
  int steps = 0;
  std::uint64_t lastHash = 0;
  std::set<int> skills, units;  // rows of all that were cast, and of all who fought
  // Empty when it ended, logged no error, had no idler and replayed from its JSON form with the same hashes.
  std::string fault;
};

TrialResult Fight(const Trial& trial);

// The rows of MapLevel whose map has enemies of its own.
std::vector<int> LevelsWithEnemies();

// Battles that must end with this very hash, in every build and on every machine.
struct GoldenBattle {
  Trial trial;
  std::uint64_t lastHash;
};
const std::vector<GoldenBattle>& GoldenBattles();

}  // namespace battle
