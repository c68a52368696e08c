/*
 * Delays the skill points that the player's side earns from souls: each soul is a countdown that
 * pays one point when it runs out, while a cue with the same duration shows its flight.
 */
#include "battle/core/hero_soul.h"

#include <vector>

#include "battle/core/battle_data.h"
#include "battle/presentation.h"
#include "battle/rules/battle_config.h"
#include "battle/state_walk.h"
#include "core/time_clock.h"

namespace battle {

static std::vector<FInt> soulsInFlight;  // the seconds that each has left

void HeroSoulManager::Clear() { soulsInFlight.clear(); }

void HeroSoulManager::Create(FVector2 startPosition) {
  // At the maximum the soul is neither shown nor timed.
  if (BattleData::GetTeamData(Side::Player).IsAtMaxSkillPoint()) return;
  soulsInFlight.push_back(BattleConfig::SkillPointCollectionTime);
  Show(cue::HeroSoul{startPosition, BattleConfig::SkillPointCollectionTime.ToFloat()});
}

void HeroSoulManager::GameUpdate() {
  for (FInt& secondsLeft : soulsInFlight) {
    secondsLeft -= core::TimeClock::DeltaTime;
    if (secondsLeft <= 0) BattleData::GetTeamData(Side::Player).AddSkillPoint(1);
  }
  // Uses the same test as the payment above, so a soul that has paid is gone before the next step.
  std::erase_if(soulsInFlight, [](FInt secondsLeft) { return secondsLeft <= 0; });
}

void HeroSoulManager::Walk(StateWalk& walk) {
  walk.Begin("souls", static_cast<int>(soulsInFlight.size()));
  for (const FInt secondsLeft : soulsInFlight) walk("secondsLeft", secondsLeft);
}

}  // namespace battle
