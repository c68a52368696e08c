#include "tests/survey/mixes.h"

#include "data/tables/Heroes.h"
#include "data/tables/MapLevel.h"
#include "tests/battle/survey/army_choice.h"
#include "tests/battle/survey/lineups.h"
#include "tests/survey/aims.h"

namespace battle {
namespace {

constexpr int Groups = 5;
constexpr EArmyType Armies[] = {EArmyType::Melee, EArmyType::Rider, EArmyType::Ranged};
using Mix = std::array<int, 3>;  // how many of the groups each army has

std::vector<Mix> AllMixes() {
  std::vector<Mix> all;
  for (int infantry = 0; infantry <= Groups; ++infantry)
    for (int riders = 0; infantry + riders <= Groups; ++riders)
      all.push_back({infantry, riders, Groups - infantry - riders});
  return all;
}

// Heroes for the mix. Those who come first are placed first, so their order is left to chance, too.
std::vector<int> TeamOf(const Mix& mix, int seed) {
  core::LCG random(seed);
  std::vector<int> team;
  for (size_t army = 0; army < mix.size(); ++army)
    for (const int hero : PickHeroes(mix[army], Armies[army], random))
      team.insert(team.begin() + random.Range(0, int(team.size()) + 1), hero);
  return team;
}

std::vector<int> LevelsBehindChapterTwo() {
  std::vector<int> levels = LevelsWithEnemies();
  std::erase_if(levels, [](int level) {
    return level <= data::ERId::LEVEL_215 || data::MapLevelCsvData::LevelType(level) != "Story";
  });
  return levels;
}

using Rates = std::map<Mix, Tally>;

const auto& BestOf(const Rates& rates) {
  return *std::ranges::max_element(rates, {}, [](const auto& entry) { return entry.second.Percent(); });
}

// How many fights are won with three groups or more of an army. There are equally many such mixes for each.
int WinsWithMany(const Rates& rates, EArmyType army) {
  const auto index = std::ranges::find(Armies, army) - Armies;
  int won = 0;
  for (const auto& [mix, tally] : rates) won += mix[size_t(index)] > Groups / 2 ? tally.won : 0;
  return won;
}

EArmyType MostHelpful(const Rates& rates) {
  return std::ranges::max(Armies, {}, [&](EArmyType army) { return WinsWithMany(rates, army); });
}

// Whether another army wins clearly more on a level than the one that its rules help.
bool Misleads(int level, const Rates& rates) {
  constexpr int Clearly = 4;  // of the 18 fights with many groups of an army
  if (!HasRules(level)) return false;
  const auto beatsLeader = [&](EArmyType army) { return BattleHelper::IsPerferredArmyType(army, LeadingArmy(level)); };
  const EArmyType helped = *std::ranges::find_if(Armies, beatsLeader);
  return WinsWithMany(rates, MostHelpful(rates)) >= WinsWithMany(rates, helped) + Clearly;
}

// Each mix fights several times on each level. A player who sees which army leads the enemies brings the mix that wins
// most often against such enemies.
int CheckChoice(const std::vector<int>& levels) {
  constexpr int FightsOfMix = 3;
  std::vector<Trial> trials;
  for (const int level : levels)
    for (size_t i = 0; i < FightsOfMix * AllMixes().size(); ++i) {
      const Mix mix = AllMixes()[i % AllMixes().size()];
      const int seed = 1 + int(trials.size());
      trials.push_back(
          {.level = level, .seed = seed, .heroes = TeamOf(mix, seed), .isAutomatic = true, .replays = false});
    }
  const std::span<const Summary> battles = FightInWorkers(trials);
  Rates everywhere;
  std::map<EArmyType, Rates> byLeader;
  std::map<int, Rates> byLevel;
  for (size_t i = 0; i < trials.size(); ++i) {
    const Mix mix = AllMixes()[i % AllMixes().size()];
    everywhere[mix].Add(battles[i]);
    byLeader[LeadingArmy(trials[i].level)][mix].Add(battles[i]);
    byLevel[trials[i].level][mix].Add(battles[i]);
  }

  int wonByChoice = 0;
  std::map<EArmyType, int> helped;  // levels on which the army helps most
  for (const auto& [leader, rates] : byLeader) {
    wonByChoice += BestOf(rates).second.won;
    helped[MostHelpful(rates)] += int(BestOf(rates).second.seconds.size());
  }
  const int count = FightsOfMix * int(levels.size()), chosen = 100 * wonByChoice / count;
  const auto& [mix, tally] = BestOf(everywhere);
  const auto share = [&](EArmyType army) { return 100 * helped[army] / count; };
  std::vector<int> misleading;
  for (const auto& [level, rates] : byLevel)
    if (Misleads(level, rates)) misleading.push_back(level);
  using enum EArmyType;
  return Aim(tally.Percent() <= 75 && chosen >= tally.Percent() + 15,
             "One mix for all levels wins {} % at best ({} infantry, {} riders, {} shooters), the right one for each "
             "{} %",
             tally.Percent(), mix[0], mix[1], mix[2], chosen) +
         Aim(std::ranges::min(Armies | std::views::transform(share)) >= 20,
             "Infantry helps most on {} % of the levels, riders on {} %, shooters on {} %", share(Melee), share(Rider),
             share(Ranged)) +
         Aim(50 * misleading.size() <= levels.size(),
             "On {} of {} levels another army wins clearly more than the one that the rules help: {}",
             misleading.size(), levels.size(), fmt::join(misleading, ", "));
}

// Nobody wins the whole story with five heroes whom he never changes.
int CheckFixedTeams(const std::vector<int>& levels) {
  using namespace data::ERId;
  const std::vector<int> teams[] = {{HERO_GRIZZLY, HERO_LUKE, HERO_SERPENT, HERO_ANGELA, HERO_ULEULE},
                                    {HERO_BAREN, HERO_THEO, HERO_ULEULE, HERO_NICK, HERO_HEART},
                                    {HERO_KAREN, HERO_VADIDA, HERO_VALKYRIE, HERO_GRIZZLY, HERO_DEEYA},
                                    {HERO_BAREN, HERO_LUKE, HERO_NICK, HERO_KAREN, HERO_VALKYRIE},
                                    {HERO_DRAGON, HERO_EMPEROR, HERO_IRRIDA, HERO_KARGATH, HERO_VALKYRIE},
                                    {HERO_WUYING, HERO_CASHMO, HERO_GRIZZLY, HERO_BAREN, HERO_LUKE}};
  std::vector<Trial> trials;
  constexpr int SeedsOfLevel = 4;
  for (const std::vector<int>& team : teams)
    for (const int level : levels)
      for (int seed = 1; seed <= SeedsOfLevel; ++seed)
        trials.push_back({.level = level, .seed = seed, .heroes = team, .isAutomatic = true, .replays = false});
  const std::span<const Summary> battles = FightInWorkers(trials);
  int missed = 0;
  for (size_t team = 0; team < std::size(teams); ++team) {
    const auto own = battles.subspan(team * levels.size() * SeedsOfLevel, levels.size() * SeedsOfLevel);
    const auto percent = 100 * std::ranges::count_if(own, &Summary::Won) / std::ssize(own);
    const auto names = teams[team] | std::views::transform([](int hero) { return data::HeroesCsvData::Name(hero); });
    missed += Aim(percent <= 75, "{} win {} % of their fights on all levels", fmt::join(names, ", "), percent);
  }
  return missed;
}

struct Pairing {
  Mix one, other;
  int percent = 0;  // of the bouts that the first one wins
};

// Lets the mixes of each pairing meet in the Ring. Both fight from either end of the field, because only the player's
// side is placed with care.
std::vector<Pairing> FightInRing(std::vector<Pairing> pairings, int bouts, int firstSeed) {
  constexpr int Levels[] = {313, 1012, 1401};  // early, in the middle and late in the game
  std::vector<Trial> trials;
  for (const Pairing& pairing : pairings)
    for (int bout = 0; bout < bouts; ++bout) {
      const int seed = firstSeed + int(trials.size());
      const bool isTurned = bout % 2 == 1;
      trials.push_back({.level = Levels[bout / 2 % std::ssize(Levels)],
                        .seed = seed,
                        .heroes = TeamOf(isTurned ? pairing.other : pairing.one, seed),
                        .isAutomatic = true,
                        .enemyHeroes = TeamOf(isTurned ? pairing.one : pairing.other, -seed),
                        .isInRing = true,
                        .replays = false});
    }
  const std::span<const Summary> battles = FightInWorkers(trials);
  std::vector<int> won(pairings.size());
  for (size_t i = 0; i < trials.size(); ++i) won[i / size_t(bouts)] += battles[i].Won() == (i % 2 == 0);
  for (size_t i = 0; i < pairings.size(); ++i) pairings[i].percent = 100 * won[i] / bouts;
  return pairings;
}

// Each mix has another that beats it. Some bouts find the four that do best against it, and more tell who of them
// does.
int CheckRing() {
  constexpr int Candidates = 4;
  std::vector<Pairing> pairings, hardest;
  for (const Mix& one : AllMixes())
    for (const Mix& other : AllMixes())
      if (other != one) pairings.push_back({one, other});
  pairings = FightInRing(std::move(pairings), 6, 1);
  const long others = std::ssize(AllMixes()) - 1;
  for (auto first = pairings.begin(); first != pairings.end(); first += others) {
    std::ranges::stable_sort(first, first + others, {}, &Pairing::percent);
    hardest.insert(hardest.end(), first, first + Candidates);
  }

  hardest = FightInRing(std::move(hardest), 120, 100'000);
  std::map<Mix, Pairing> nemeses;
  for (const Pairing& pairing : hardest) {
    Pairing& known = nemeses.try_emplace(pairing.one, pairing).first->second;
    if (pairing.percent < known.percent) known = pairing;
  }
  const Pairing strongest = std::ranges::max(nemeses | std::views::values, {}, &Pairing::percent);
  return Aim(strongest.percent <= 45, "In the Ring another mix beats each: the strongest, {}, wins {} % against {}",
             fmt::join(strongest.one, "-"), strongest.percent, fmt::join(strongest.other, "-"));
}

}  // namespace

int CheckMixes() {
  const std::vector<int> levels = LevelsBehindChapterTwo();
  return CheckChoice(levels) + CheckFixedTeams(levels) + CheckRing();
}

}  // namespace battle
