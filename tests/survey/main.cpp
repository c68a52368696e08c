// `./check battles`: fights every map that has enemies with three seeds, on all cores, and prints a line for each
// chapter. Then the golden battles, and a thousand battles in one process.
#include <malloc.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "data/csv_manager.h"
#include "data/tables/MapLevel.h"
#include "tests/battle/survey/trial.h"

namespace battle {
namespace {

// What a worker hands back through shared memory.
struct Summary {
  EBattleOutcome outcome;
  int steps;
  std::uint64_t lastHash;
  bool returned;  // stays false when the worker crashes
  bool passed;
};

void Report(const Trial& trial, std::string_view fault) {
  fmt::print("level {}, seed {}: {}\n", trial.level, trial.seed, fault);
  std::fflush(stdout);  // or a later crash would take the line with it
}

TrialResult FightAndReport(const Trial& trial) {
  TrialResult result = Fight(trial);
  if (!result.fault.empty()) Report(trial, result.fault);
  return result;
}

template <class T>
T* Shared(size_t count) {
  return static_cast<T*>(mmap(nullptr, sizeof(T) * count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
}

// A battle's state is static, so battles run side by side in processes, not in threads.
std::span<const Summary> FightInWorkers(const std::vector<Trial>& trials) {
  Summary* const summaries = Shared<Summary>(trials.size());
  std::atomic<size_t>& next = *new (Shared<std::atomic<size_t>>(1)) std::atomic<size_t>(0);
  std::fflush(stdout);
  for (unsigned worker = 0; worker < std::thread::hardware_concurrency(); ++worker) {
    if (fork() != 0) continue;
    for (size_t i = next++; i < trials.size(); i = next++) {
      const TrialResult result = FightAndReport(trials[i]);
      summaries[i] = {result.outcome, result.steps, result.lastHash, true, result.fault.empty()};
    }
    _exit(0);
  }
  while (wait(nullptr) > 0) {
  }
  for (size_t i = 0; i < std::min(next.load(), trials.size()); ++i)
    if (!summaries[i].returned) Report(trials[i], "it crashes");
  return {summaries, trials.size()};
}

struct Tally {
  int won = 0, failed = 0;
  std::vector<int> seconds;

  void Add(const Summary& battle) {
    won += battle.outcome == EBattleOutcome::Won;
    failed += !battle.passed;
    seconds.push_back(battle.steps / 25);
  }
  void Print(std::string_view name) {
    std::ranges::sort(seconds);
    fmt::print("{:<18}{:>5} battles, {:>3} % won, {:>3} to {:>3} s, median {:>3} s, {} failed\n", name, seconds.size(),
               100 * won / seconds.size(), seconds.front(), seconds.back(), seconds[seconds.size() / 2], failed);
  }
};

std::string ChapterOf(int level) {
  const data::MapLevelRecord& row = data::MapLevelCsvData::At(level);
  if (row.LevelType != "Story") return row.LevelType;
  return fmt::format("Chapter {:>2}{}", level % 10000 / 100, row.EliteLevel ? ", elite" : "");
}

int CheckGoldenBattles() {
  int failed = 0;
  for (const auto& [trial, hash] : GoldenBattles()) {
    const TrialResult result = FightAndReport(trial);
    const std::uint64_t got = result.lastHash;
    if (got != hash) fmt::print("golden level {} ends with {:#018x} instead of {:#018x}\n", trial.level, got, hash);
    failed += got != hash || !result.fault.empty();
  }
  return failed;
}

// The last battle of a thousand must not notice the others, and they must leave no memory behind.
int CheckThousandBattles(const Trial& last, std::uint64_t hashInFreshProcess) {
  const auto bytesInUse = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
  size_t afterTen = 0;
  for (int i = 1; i < 1000; ++i) {
    // A battle that breaks off early leaves nothing behind, and so would prove nothing.
    if (!FightAndReport({.level = 101 + i % 10, .seed = i % 10}).fault.empty()) return 1;
    if (i == 10) afterTen = bytesInUse();
  }
  const size_t afterAll = bytesInUse();
  const TrialResult result = FightAndReport(last);
  const bool same = result.fault.empty() && result.lastHash == hashInFreshProcess;
  fmt::print(
      "A thousand battles: {} kB in use after ten, {} kB after all; the last has {} hash as in a fresh process\n",
      afterTen / 1000, afterAll / 1000, same ? "the same" : "NOT the same");
  return !same + (afterAll > afterTen);
}

int Survey() {
  data::CsvManager::Init();
  const Trial last = {.level = 201};
  const std::uint64_t freshHash = FightInWorkers({last})[0].lastHash;

  std::vector<Trial> trials;
  for (const int level : LevelsWithEnemies())
    for (const int seed : {1, 2, 3}) trials.push_back({level, seed});
  const std::span<const Summary> summaries = FightInWorkers(trials);
  std::map<std::string, Tally> chapters;
  Tally all;
  for (size_t i = 0; i < trials.size(); ++i) {
    chapters[ChapterOf(trials[i].level)].Add(summaries[i]);
    all.Add(summaries[i]);
  }
  for (auto& [name, tally] : chapters) tally.Print(name);
  const int otherFaults = CheckGoldenBattles() + CheckThousandBattles(last, freshHash);
  all.Print("All");
  return all.failed + otherFaults > 0;
}

}  // namespace
}  // namespace battle

int main() { return battle::Survey(); }
