/*
 * Combines the server's record of the drills with the limits that the table PlayModeAttackOn sets
 * for the weekday. Update replaces the whole state: it determines the day once, builds a
 * TroopsLevelData for each attack in the answer, and reads the lineup of the last battle.
 */
#include "state/levels/troops_challenge.h"

#include "core/time_clock.h"
#include "data/tables/PlayModeAttackOn.h"
#include "proto/battles.sproto.h"
#include "state/each.h"
#include "state/heroes/lineup.h"

namespace state {
namespace {

using Row = data::PlayModeAttackOnRecord;
// Indexed by weekday::c_encoding(), which counts from Sunday as 0 to Saturday as 6, so the order
// must stay. On a Wednesday, Days[3] selects the two columns to read from the row.
constexpr struct {
  int Row::* challengeCount;
  int Row::* bonusTimes;
} Days[] = {{&Row::SundayChallengeCount, &Row::SundayBonusTimes},
            {&Row::MondayChallengeCount, &Row::MondayBonusTimes},
            {&Row::TuesdayChallengeCount, &Row::TuesdayBonusTimes},
            {&Row::WednesdayChallengeCount, &Row::WednesdayBonusTimes},
            {&Row::ThursdayChallengeCount, &Row::ThursdayBonusTimes},
            {&Row::FridayChallengeCount, &Row::FridayBonusTimes},
            {&Row::SaturdayChallengeCount, &Row::SaturdayBonusTimes}};

}  // namespace

TroopsLevelData::TroopsLevelData(const wire::TroopsAttack& attack, std::chrono::weekday today) {
  const Row& row = data::PlayModeAttackOnCsvData::At(attack.id);
  const auto& day = Days[today.c_encoding()];
  CurrentChallengeCount = attack.entry;
  MaxChallengeCount = row.*day.challengeCount;
  BonusTimes = row.*day.bonusTimes;
  // SetWin drops repeats, so each difficulty is kept once.
  for (std::int64_t sublevel : attack.conqueredLevels) SetWin(sublevel);
}

void TroopsChallengeData::Update(const wire::TroopsChallenge& challenge) {
  // Drills that the answer no longer lists must disappear.
  LevelsData.clear();
  // Computed once, so that all drills use the same day even if midnight passes meanwhile.
  std::chrono::weekday today{std::chrono::floor<std::chrono::days>(core::TimeClock::Now())};
  Each("troops challenges", challenge.attacks, [&](const wire::TroopsAttack& attack) {
    LevelsData.insert_or_assign(attack.id, TroopsLevelData(attack, today));
  });
  FightHeroes = ReadLineup(challenge.fightHeroes);
}

}  // namespace state
