#include "tests/survey/bosses.h"

#include "data/tables/Boss.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "tests/battle/survey/lineups.h"
#include "tests/survey/aims.h"

namespace battle {
namespace {

bool HasBoss(int level) {
  const std::vector<BattleMapJsonTroopData> enemies = BattleMapJsonData::Read(MapFileOf(level)).EnemyTroopsData;
  return std::ranges::any_of(enemies,
                             [](const auto& enemy) { return data::BossCsvData::Data.contains(enemy.CharacterType); });
}

// Whoever can be recruited, alone, and every two of those who heal or protect their own.
std::vector<std::vector<int>> SmallTeams() {
  std::vector<std::vector<int>> teams;
  std::vector<int> helpers;
  for (const auto& [id, hero] : data::HeroesCsvData::Data) {
    if (!hero.IsForPlayer) continue;
    teams.push_back({id});
    const data::SkillRecord& skill = data::SkillCsvData::At(hero.Skill);
    if (skill.TargetTeam == "Friendly" && skill.BaseDamage.front() > 0) helpers.push_back(id);
  }
  for (const int first : helpers)
    for (const int second : helpers)
      if (first < second) teams.push_back({first, second});
  return teams;
}

}  // namespace

// One who heals his troop may hold out for ever against a boss who heals himself. That depends on how strong he is.
int CheckBosses() {
  constexpr int LongestFight = 360;  // seconds
  std::vector<Trial> trials;
  for (const int level : LevelsWithEnemies()) {
    if (!HasBoss(level)) continue;
    for (const std::vector<int>& team : SmallTeams())
      for (const int heroLevel : {40, 50, 60, 70, 85, 100})
        for (const int seed : {1, 2})
          trials.push_back({.level = level,
                            .seed = seed,
                            .heroes = team,
                            .isAutomatic = true,
                            .heroLevel = heroLevel,
                            .replays = false});
  }
  const std::span<const Summary> battles = FightInWorkers(trials);
  const auto isDecided = [](const Summary& battle) { return battle.passed && battle.Seconds() <= LongestFight; };
  const auto longest = std::ranges::max_element(battles, {}, &Summary::steps);
  const Trial& slowest = trials[size_t(longest - battles.begin())];
  const auto dragging = std::ranges::count(battles, false, isDecided);
  return Aim(dragging == 0,
             "{} of {} fights of one or two heroes with a boss take over {} s; the longest {} s, on level {} with {}",
             dragging, trials.size(), LongestFight, longest->Seconds(), slowest.level,
             data::HeroesCsvData::Name(slowest.heroes.front()));
}

}  // namespace battle
