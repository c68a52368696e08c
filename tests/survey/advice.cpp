#include "tests/survey/advice.h"

#include <fstream>
#include <sstream>

#include "data/tables/Heroes.h"
#include "tests/survey/aims.h"

namespace battle {
namespace {

using namespace data::ERId;
// Whom everybody has first: two lead infantry, one riders and two shooters.
const std::vector<int> Heroes = {HERO_BAREN, HERO_LUKE, HERO_THEO, HERO_ULEULE, HERO_NICK};

// A row of advice.csv: where a level's hint places them.
struct Advice {
  int level;
  std::vector<int> cells;
  float enemyShare = 1;         // of their strength that the enemies have
  std::array<int, 2> won = {};  // by those who stand there, and by those whom "Auto" places
};

std::vector<Advice> ReadAdvice() {
  std::ifstream table("generators/balance/advice.csv");
  std::vector<Advice> rows;
  std::string line;
  for (std::getline(table, line); std::getline(table, line);) {
    std::istringstream cells(line.substr(line.find(',') + 1));
    rows.push_back({std::stoi(line), {std::istream_iterator<int>(cells), {}}});
  }
  return rows;
}

}  // namespace

// Only even fights show what helps. So the enemies grow or shrink after each round, by less and less, until half of the
// fights are won; the first rounds don't count.
int CheckAdvice() {
  constexpr int Trying = 4, Rounds = 8, Fights = 40;
  constexpr int LeastHelp = 20;  // per cent more of the fights won
  std::vector<Advice> rows = ReadAdvice();
  for (int round = 0; round < Rounds; ++round) {
    std::vector<Trial> trials;
    for (const Advice& advice : rows)
      for (const bool follows : {true, false})
        for (int seed = round * Fights + 1; seed <= (round + 1) * Fights; ++seed)
          trials.push_back({.level = advice.level,
                            .seed = seed,
                            .heroes = Heroes,
                            .isAutomatic = true,
                            .cells = follows ? advice.cells : std::vector<int>(),
                            .enemyShare = advice.enemyShare,
                            .replays = false});
    auto battle = FightInWorkers(trials).begin();
    for (Advice& advice : rows) {
      int wonNow = 0;
      for (int& won : advice.won)
        for (int i = 0; i < Fights; ++i, ++battle) {
          won += battle->Won() && round >= Trying;
          wonNow += battle->Won();
        }
      advice.enemyShare *= std::exp((float(wonNow) / float(2 * Fights) - 0.5f) / float(round + 1));
    }
  }
  int missed = 0;
  for (const Advice& advice : rows) {
    const auto percent = [](int won) { return 100 * won / ((Rounds - Trying) * Fights); };
    const int follower = percent(advice.won[0]), other = percent(advice.won[1]);
    missed += Aim(follower >= other + LeastHelp, "Level {:>4}: who follows the hint wins {:>3} %, \"Auto\" {:>3} %",
                  advice.level, follower, other);
  }
  return missed;
}

}  // namespace battle
