/*
 * Reads the field and the setup data into plain values. OfField() sums up both sides; for each
 * troop of the setup it looks for the matching group and notes the losses of the living members.
 * The sources are global and belong to the present battle, so the call must come before they
 * change, while the result can outlive them.
 */
#include "battlefield/results/battle_summary.h"

#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"
#include "battle/run/battle_outcome.h"
#include "battle/setup/map_data.h"
#include "core/time_clock.h"

namespace battlefield {

using battle::BattleData;
using battle::ETeamSide;
using battle::operator""_fi;

namespace {

// Both ids must match, and the first such group is taken; null means that the troop has none on
// the field.
const battle::BattleGroup* GroupOfTroop(const battle::BattleTroopParam& troop, ETeamSide side) {
  for (const battle::BattleGroup* group : battle::BattleGroupManager::Find(side))
    if (group->Data().DId == troop.DId && group->Data().HeroType == troop.HeroType) return group;
  return nullptr;
}

TroopSummary SummaryOfTroop(const battle::BattleTroopData& troop, ETeamSide side) {
  using Kind = TroopSummary::Kind;
  const battle::BattleTroopParam& param = troop.Param;
  // The hero parameter decides first, so a troop that also has a tower parameter is still a Hero.
  TroopSummary summary{.kind = param.HeroParam ? Kind::Hero : (param.TowerParam ? Kind::Tower : Kind::Characters),
                       .id = troop.Id,
                       .dId = param.DId,
                       .heroType = param.HeroType,
                       .slot = battle::BattleRun::Data().GetBattleSlotId(troop.Id, side),
                       .characterNum = param.CharacterNum};
  const battle::BattleGroup* const group = GroupOfTroop(param, side);
  // Such a troop keeps its ids and strength, but does not stand and has no losses.
  if (!group) return summary;
  for (const battle::BattleObject* member : group->MemberList()) {
    if (member->IsDead()) continue;
    summary.stands = true;
    // An unhurt member gives 0, which is noted too: memberLosses has one entry for each living
    // member besides the hero.
    const int loss = member->MaxHitPoint - member->CurHitPoint;
    if (member->IsHero())
      summary.heroLoss = loss;
    else
      summary.memberLosses.push_back(loss);
  }
  return summary;
}

int ManaCooldownOf(ETeamSide side) {
  const battle::TeamData& team = BattleData::GetTeamData(side);
  const int period = BattleData::SkillPointPeriod(side);
  // A period of 0 must not reach the remainder below, and full skill points leave no next one to
  // wait for.
  if (period == 0 || team.SkillPoint >= battle::BattleConfig::MaxSkillPointCount) return 0;
  const float steps = BattleData::SkillPointAddRate(side).ToFloat() * core::TimeClock::Framerate;
  // A frame count of 150 with a period of 60 leaves 30; with 60 steps that is 50 per cent.
  return std::clamp(static_cast<int>(static_cast<float>(team.SkillTimeFrameCount % period) / steps * 100), 0, 100);
}

TeamSummary SummaryOfTeam(ETeamSide side) {
  const battle::TeamData& team = BattleData::GetTeamData(side);
  TeamSummary summary{.dead = team.KillInfoList, .skillPoints = team.SkillPoint, .manaCooldown = ManaCooldownOf(side)};
  for (const battle::BattleTroopData& troop : battle::BattleRun::Data().GetTroopDataOnSlot(side))
    summary.troops.push_back(SummaryOfTroop(troop, side));
  return summary;
}

}  // namespace

int StarsOf(battle::FInt hitPointRatio) {
  // The ratio is a quotient, which rounds down: exactly 60 per cent lie just below the limit, exactly 40 on theirs.
  if (hitPointRatio >= 0.6_fi) return 3;
  return hitPointRatio >= 0.4_fi ? 2 : 1;
}

BattleSummary BattleSummary::OfField(bool win, bool isQuit) {
  return {.start = battle::startByHomeData,
          .win = win,
          .isQuit = isQuit,
          .stars = win ? StarsOf(battle::PlayerHitPointRatio()) : 0,
          .player = SummaryOfTeam(battle::Side::Player),
          .enemy = SummaryOfTeam(battle::Side::Ai)};
}

}  // namespace battlefield
