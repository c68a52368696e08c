// `./check battles`: fights and replays every map that has enemies with three seeds, then the golden battles and a
// thousand battles in one process, then measures the balance. `survey --balance` does only the last, other options a
// part of it, and `survey --tune` prints generators/balance/tuned.csv.
#include <malloc.h>

#include "data/csv_manager.h"
#include "data/tables/Localization.h"
#include "state/game_data.h"
#include "tests/survey/advice.h"
#include "tests/survey/balance.h"
#include "tests/survey/bosses.h"
#include "tests/survey/might.h"
#include "tests/survey/workers.h"

namespace battle {
namespace {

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

// Earlier battles must not change the last battle of a thousand, and must leave no memory behind.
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
  constexpr size_t Jitter = 256;  // bytes by which the allocator rounds; one block lost in each battle makes 30 kB
  return !same + (afterAll > afterTen + Jitter);
}

int Survey() {
  const Trial last = {.level = 201};
  const std::uint64_t freshHash = FightInWorkers({last})[0].lastHash;

  std::vector<Trial> trials;
  for (const int level : LevelsWithEnemies())
    for (const int seed : {1, 2, 3}) trials.push_back({level, seed});
  const auto failed = std::ranges::count(FightInWorkers(trials), false, &Summary::passed);
  fmt::print("{} battles fought and replayed, {} failed\n", trials.size(), failed);
  return failed + CheckGoldenBattles() + CheckThousandBattles(last, freshHash) + CheckBalance() > 0;
}

}  // namespace
}  // namespace battle

int main(int count, char** arguments) {
  data::LocalizationCsvData::Deserialize("LocalizationBin/Localization_EN");  // the local server writes letters
  data::CsvManager::Init();
  state::GameData::Init();  // reads which enemies a level shows
  if (count == 1) return battle::Survey();
  if (std::string_view(arguments[1]) == "--tune") {
    std::set<int> chapters;
    for (int i = 2; i < count; ++i) chapters.insert(std::atoi(arguments[i]));
    return battle::PrintTunedStrengths(chapters);
  }
  constexpr std::pair<std::string_view, int (*)()> Checks[] = {
      {"--balance", battle::CheckBalance}, {"--levels", battle::CheckRecommendedPower},
      {"--beaten", battle::CheckBeaten},   {"--duels", battle::CheckDuels},
      {"--might", battle::CheckMight},     {"--teams", battle::CheckOwnTeams},
      {"--advice", battle::CheckAdvice},   {"--bosses", battle::CheckBosses},
      {"--tower", battle::CheckTower}};
  for (const auto& [name, check] : Checks)
    if (count == 2 && arguments[1] == name) return check() > 0;
  std::fputs("usage: survey [--tune [CHAPTER...]", stderr);
  for (const auto& [name, check] : Checks) fmt::print(stderr, " | {}", name);
  std::fputs("]\n", stderr);
  return 2;
}
