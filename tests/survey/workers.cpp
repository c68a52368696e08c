/*
 * Spreads trials over forked processes, one for each hardware thread, and gathers their summaries
 * in shared memory. The workers draw the next trial from a common counter, so a slow battle holds
 * up only its own worker. The parent waits for all of them, then reports the trials that were
 * begun but left no summary.
 */
#include "tests/survey/workers.h"

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "data/tables/MapLevel.h"

namespace battle {

static void Report(const Trial& trial, std::string_view fault) {
  fmt::print(stderr, "level {}, seed {}: {}\n", trial.level, trial.seed, fault);
}

TrialResult FightAndReport(const Trial& trial) {
  TrialResult result = Fight(trial);
  if (!result.fault.empty()) Report(trial, result.fault);
  return result;
}

template <class T>
static T* Shared(size_t count) {
  // Anonymous pages start as zeros, so returned is false until a worker writes its summary.
  // Nothing unmaps them, so the span handed out stays valid.
  return static_cast<T*>(mmap(nullptr, sizeof(T) * count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
}

// A battle's state is static, so battles run side by side in processes, not in threads.
std::span<const Summary> FightInWorkers(const std::vector<Trial>& trials) {
  Summary* const summaries = Shared<Summary>(trials.size());
  std::atomic<size_t>& next = *new (Shared<std::atomic<size_t>>(1)) std::atomic<size_t>(0);
  // Text still in the buffer would be copied into each child and could be printed again from
  // there.
  std::fflush(stdout);
  for (unsigned worker = 0; worker < std::thread::hardware_concurrency(); ++worker) {
    if (fork() != 0) continue;
    // The counter is atomic across the processes, so no trial is drawn twice.
    for (size_t i = next++; i < trials.size(); i = next++) {
      const TrialResult result = FightAndReport(trials[i]);
      summaries[i] = {result.outcome, result.steps, result.lastHash, {}, true, result.fault.empty()};
      std::ranges::copy(result.heroes, summaries[i].heroes.begin());
    }
    // Leaves without the exit handlers and static destructors that the child has inherited from
    // its parent.
    _exit(0);
  }
  while (wait(nullptr) > 0) {
  }
  // Each worker that finishes has drawn one number past the end, hence the min. Trials that nobody
  // drew are not called crashes.
  for (size_t i = 0; i < std::min(next.load(), trials.size()); ++i)
    if (!summaries[i].returned) Report(trials[i], "it crashes");
  return {summaries, trials.size()};
}

std::string ChapterOf(int level) {
  const data::MapLevelRecord& row = data::MapLevelCsvData::At(level);
  if (row.LevelType != "Story") return row.LevelType;
  // 1203 and 11203 both give chapter 12, and 1401 gives 13 instead of 14.
  const int chapter = std::min(level % 10000 / 100, 13);  // the last battle stands alone behind it
  return fmt::format("{} {:>2}", row.EliteLevel ? "Nights" : "Days", chapter);
}

}  // namespace battle
