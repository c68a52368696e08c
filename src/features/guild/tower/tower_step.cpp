#include "features/guild/tower/tower_step.h"

#include "proto/guild_team.sproto.h"
#include "state/guild/guild_team_data.h"

namespace features {

TowerStep NextStep(const state::wire::GuildBattleInfo& tour) {
  if (tour.point != 0) return TowerStep::Fight;
  if (tour.rewardBox == BoxWaits) return TowerStep::Box;
  if (tour.tour >= state::GuildTeamData::MaxTour()) return TowerStep::Top;
  return tour.rewardBox == 0 ? TowerStep::Climb : TowerStep::Retry;
}

}  // namespace features
