#include "tests/survey/advice.h"

#include <fstream>
#include <sstream>

#include "data/csv/csv_reader.h"
#include "tests/battle/survey/lineups.h"
#include "tests/survey/aims.h"

namespace battle {
namespace {

constexpr std::pair<std::string_view, EArmyType> Armies[] = {
    {"infantry", EArmyType::Melee}, {"riders", EArmyType::Rider}, {"shooters", EArmyType::Ranged}};

// A row of advice.csv: what a level's hint recommends.
struct Advice {
  int level;
  std::string army;                 // of which to bring more
  std::vector<int> stand, instead;  // cells of two infantry, one group of riders and two of shooters
};

std::vector<Advice> ReadAdvice() {
  std::ifstream file("generators/balance/advice.csv");
  data::CsvReader table;
  table.ReadFromString(std::string(std::istreambuf_iterator<char>(file), {}));
  const auto cells = [](const std::string& field) {
    std::istringstream numbers(field);
    return std::vector<int>(std::istream_iterator<int>(numbers), {});
  };
  std::vector<Advice> rows;
  for (int i = 1; i < table.Height(); ++i) {
    const std::vector<std::string>& row = table.ReadLine(i);
    rows.push_back({std::stoi(row.at(0)), row.at(1), cells(row.at(2)), cells(row.at(3))});
  }
  return rows;
}

// Five groups of heroes by chance. Who follows the advice brings three of the army and one of each other; who doesn't
// brings none of it. Where it is about places, both bring the same.
std::vector<int> TeamFor(const Advice& advice, bool follows, int seed) {
  core::LCG random(seed);
  std::vector<int> team;
  for (int others = 2 + seed % 2; const auto& [name, army] : Armies) {
    int count = army == EArmyType::Rider ? 1 : 2;
    if (advice.army == name) count = follows ? 3 : 0;
    if (!advice.army.empty() && advice.army != name) count = follows ? 1 : std::exchange(others, 5 - others);
    for (const int hero : PickHeroes(count, army, random)) team.push_back(hero);
  }
  return team;
}

struct Comparison {
  Advice advice;
  float enemyShare = 1;         // of their strength that the enemies have
  std::array<int, 2> won = {};  // by those who follow the advice, and by the others
};

// Only even fights show what helps. So the enemies grow or shrink after each round, by less and less, until half of the
// fights are won; the first rounds don't count.
void Compare(std::vector<Comparison>& comparisons, int rounds, int fights) {
  constexpr int Trying = 4;
  for (int round = 0; round < Trying + rounds; ++round) {
    std::vector<Trial> trials;
    for (const auto& [advice, enemyShare, won] : comparisons)
      for (const bool follows : {true, false})
        for (int seed = round * fights + 1; seed <= (round + 1) * fights; ++seed)
          trials.push_back({.level = advice.level,
                            .seed = seed,
                            .heroes = TeamFor(advice, follows, seed),
                            .isAutomatic = true,
                            .cells = follows ? advice.stand : advice.instead,
                            .enemyShare = enemyShare,
                            .replays = false});
    auto battle = FightInWorkers(trials).begin();
    for (Comparison& comparison : comparisons) {
      int wonNow = 0;
      for (int& won : comparison.won)
        for (int i = 0; i < fights; ++i, ++battle) {
          won += battle->Won() && round >= Trying;
          wonNow += battle->Won();
        }
      comparison.enemyShare *= std::exp((float(wonNow) / float(2 * fights) - 0.5f) / float(round + 1));
    }
  }
}

}  // namespace

int CheckAdvice() {
  constexpr int Rounds = 4, Fights = 15;
  constexpr int LeastHelp = 20;  // per cent more of the fights won
  std::vector<Comparison> comparisons;
  for (const Advice& advice : ReadAdvice())
    if (!advice.army.empty() || !advice.stand.empty()) comparisons.push_back({advice});
  Compare(comparisons, Rounds, Fights);
  int missed = 0;
  for (const auto& [advice, enemyShare, won] : comparisons) {
    const int follower = 100 * won[0] / (Rounds * Fights), other = 100 * won[1] / (Rounds * Fights);
    missed += Aim(follower >= other + LeastHelp, "Level {:>4}: who follows the hint wins {:>3} %, others {:>3} %",
                  advice.level, follower, other);
  }
  return missed;
}

}  // namespace battle
