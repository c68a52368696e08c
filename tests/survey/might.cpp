/*
 * Fights the same levels with the same seeds once for each way of raising heroes, and compares how
 * often the ways win. All trials go to the workers as one flat list, whose results are cut into
 * equal runs again, one for each way. The aim is met while the best and the worst way lie no more
 * than 20 points apart.
 */
#include "tests/survey/might.h"

#include <ranges>

#include "data/tables/MapLevel.h"
#include "tests/survey/aims.h"

namespace battle {
namespace {

constexpr std::pair<Raised, const char*> Ways[] = {
    {Raised::AsPlayer, "raised as usual"},       {Raised::WithoutPromotions, "without promotions"},
    {Raised::WithoutGear, "without gear"},       {Raised::WithFewerStars, "with a star fewer"},
    {Raised::WithMoreStars, "with a star more"}, {Raised::WithFineries, "with finer glass, crests and lessons"}};

// The levels of the story by day whose might heroes can have without promotions or gear, too.
std::vector<int> Levels() {
  // Last itself is left out: 1199 would still count, 1200 not.
  constexpr int First = 201, Last = 1200;
  std::vector<int> levels;
  for (const int level : LevelsWithEnemies())
    if (level >= First && level < Last) levels.push_back(level);
  return levels;
}

}  // namespace

int CheckMight() {
  constexpr int SeedsOfLevel = 2, WidestSpread = 20;  // the latter in points
  std::vector<Trial> trials;
  // The way must stay the outermost loop: the fights of way 2 then fill the places from 2 * fights
  // up to 3 * fights, where the subspan below looks for them.
  for (const auto& [raised, name] : Ways)
    for (const int level : Levels())
      for (int seed = 1; seed <= SeedsOfLevel; ++seed)
        trials.push_back({.level = level, .seed = seed, .raised = raised, .replays = false});
  const std::span<const Summary> battles = FightInWorkers(trials);
  const size_t fights = trials.size() / std::size(Ways);
  std::vector<int> wins;
  std::vector<std::string> told;
  for (size_t way = 0; way < std::size(Ways); ++way) {
    const auto won = std::ranges::count_if(battles.subspan(way * fights, fights), &Summary::Won);
    // Whole percent, rounded down: 45 wins in 70 fights give 64.
    wins.push_back(int(100 * size_t(won) / fights));
    told.push_back(fmt::format("{} % {}", wins.back(), Ways[way].second));
  }
  const auto [least, most] = std::ranges::minmax(wins);
  return Aim(most - least <= WidestSpread, "At the recommended might, heroes win {}", fmt::join(told, ", "));
}

}  // namespace battle
