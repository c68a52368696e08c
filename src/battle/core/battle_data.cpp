/*
 * Keeps the clock of a battle, lets skill points grow with it, and works out the factors that
 * scale damage. All of this is static state, so values stay until another call replaces them. Init
 * comes first, since it sets the flags that the damage factors read; InitStartBattle then equips
 * the teams and begins the countdown. In each step Update moves the counters, while GameUpdate
 * adds skill points only in state Battle. The factor functions change nothing and return
 * multipliers.
 */
#include "battle/core/battle_data.h"

#include <algorithm>
#include <array>

#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/core/critical_table.h"
#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_terms.h"
#include "battle/setup/start_by_home_data.h"
#include "battle/state_walk.h"
#include "core/time_clock.h"
#include "data/tables/TeamTournamen.h"
#include "engine/base/log.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"

namespace battle {
namespace {

// Per cent of the damage that is lost, by the number of levels that the defender is ahead.
using LevelLosses = std::array<int, 10>;
constexpr LevelLosses OrdinaryLosses = {0, 0, 8, 26, 36, 48, 60, 72, 72, 72};
// Losses begin at a lead of three levels here, and at two in the ordinary table. A defender six
// levels ahead takes away 16 per cent here and 60 there.
constexpr LevelLosses ArenaLosses = {0, 0, 0, 4, 8, 12, 16, 20, 25, 30};

// Without this check the choices between two teams below would treat every other value as Team2.
void RequireTeam(ETeamSide side) {
  if (side != ETeamSide::Team1 && side != ETeamSide::Team2)
    throw std::runtime_error(fmt::format("unknow side {}", NameOf(side)));
}

}  // namespace

void BattleData::Init() {
  Reset();
  PrepareTickCount = 0;
  PreBattleFrameCount = 0;
  const ELevelType levelType = startByHomeData.LevelType();
  IsArenaBattle = levelType == ELevelType::Arena;
  // The order of the conditions matters: the guild data is read only for a guild tower and only
  // once game data is loaded. In other battles the level factor stays on.
  DisableLevelDamageFactor =
      levelType == ELevelType::GuildTower && state::GameData::IsLoaded() &&
      !data::TeamTournamenCsvData::LevelDebuff(state::GameData::GetGuildCurrentTeamData().Battle.TourId);
  engine::Log::Debug("DisableLevelDamageFactor: {}", DisableLevelDamageFactor ? "True" : "False");
}

void BattleData::Deinit() {
  Reset();
  PreBattleFrameCount = 0;
  Team1SkillPointAddRate = 0;
  Team2SkillPointAddRate = 0;
}

void BattleData::Reset() {
  TotalFrameCount = 0;
  BattleFrameCount = 0;
  BattleState = EBattleState::None;
  Team1Data.Init();
  Team2Data.Init();
}

void BattleData::InitStartBattle(const BattleTerms& terms) {
  BattleFrameCount = 0;
  // Update only counts this down. The change to Battle comes from StartBattle.
  PreBattleFrameCount = 2 * core::TimeClock::Framerate;
  BattleState = EBattleState::PreBattle;
  for (const ETeamSide side : BothTeams) {
    const BattleTerms::Team& start = side == Side::Ai ? terms.Ai : terms.Player;
    TeamData& team = GetTeamData(side);
    team.StartManaPoint = start.StartManaPoint;
    team.StartManaPointPercentage = start.StartManaPointPercentage;
    const auto* bonus = JammingRuleManager::Find<BattleBeginManaCountJammingRule>(side);
    // The bonus goes into SkillPoint alone: a start of 5 with a bonus of 3 opens with 8, and
    // StartManaPoint stays 5.
    team.SkillPoint = team.StartManaPoint + (bonus ? bonus->ManaCountAtBeginBattle : 0);

    // A reference to the team's stored rate, which must be final before SkillPointPeriod reads it
    // below. The rate is in seconds per point, so a rule of 150 per cent turns 2 into 3 and slows
    // the team down.
    FInt& rate = SkillPointAddRate(side);
    rate = start.SkillPointAddRate;
    if (const auto* rule = JammingRuleManager::Find<BattleManaRecoverSpeedJammingRule>(side))
      rate *= FInt(rule->FactorPercentage) / 100;
    // Gives the team a part of its first period in advance. With a period of 40 steps and 50 per
    // cent the count starts at 20, and the first point comes after 20 steps.
    team.SkillTimeFrameCount = (FInt(team.StartManaPointPercentage) / 100 * SkillPointPeriod(side)).ToInt();

    team.TotalBattleObjectHP = 0;
    for (const BattleObject* object : BattleObjectManager::Find(side)) team.AddToTotalHitPoints(*object);
  }
}

void BattleData::Update() {
  ++TotalFrameCount;
  if (BattleState == EBattleState::Battle) ++BattleFrameCount;
  if (BattleState == EBattleState::Preparation) ++PrepareTickCount;
  if (BattleState == EBattleState::PreBattle) --PreBattleFrameCount;
}

void BattleData::GameUpdate() {
  if (BattleState != EBattleState::Battle) return;
  for (const ETeamSide side : BothTeams) {
    TeamData& team = GetTeamData(side);
    // A full team's count stands still, so it keeps the part of the period it had reached and goes
    // on from there once points are spent.
    if (team.IsAtMaxSkillPoint()) continue;
    ++team.SkillTimeFrameCount;
    const int period = SkillPointPeriod(side);
    // The count is never set back; each multiple of the period gives a point. A period of 0 means
    // no gain and must be ruled out before the division.
    if (period > 0 && team.SkillTimeFrameCount % period == 0) team.AddSkillPoint(1);
  }
}

void BattleData::Walk(StateWalk& walk) {
  walk.Begin("battle", BattleFrameCount);
  walk("state", BattleState);
  walk("countdown", PreBattleFrameCount);
  for (const ETeamSide side : BothTeams) {
    walk.Begin("team", static_cast<int>(side));
    walk("rate", SkillPointAddRate(side));
    GetTeamData(side).Walk(walk);
  }
}

TeamData& BattleData::GetTeamData(ETeamSide side) {
  RequireTeam(side);
  return side == ETeamSide::Team1 ? Team1Data : Team2Data;
}

FInt& BattleData::SkillPointAddRate(ETeamSide side) {
  RequireTeam(side);
  return side == ETeamSide::Team1 ? Team1SkillPointAddRate : Team2SkillPointAddRate;
}

int BattleData::SkillPointPeriod(ETeamSide side) {
  const FInt rate = SkillPointAddRate(side);
  // At 20 steps a second, a rate of 1.5 gives 30 steps. The lower limit of 1 keeps a tiny positive
  // rate from becoming 0, which would mean no gain.
  return rate > 0 ? std::max((rate * core::TimeClock::Framerate).ToInt(), 1) : 0;
}

FInt BattleData::GetPhysicalReducePercentage(int armor) {
  // A negative rating counts as 0, so it can't raise the damage or bring the divisor below 1600.
  // As an FInt it keeps the fraction in the division: a rating of 800 takes away 800 / 2400, a
  // third.
  const FInt rating = std::clamp(armor, 0, 4800);
  return 1 - rating / (rating + 1600);
}

FInt BattleData::GetLevelDifferentialPercentage(int attackerLevel, ETeamSide attackSide, int defenderLevel) {
  if (DisableLevelDamageFactor || (!IsArenaBattle && attackSide != ETeamSide::Team1)) return 1;
  const LevelLosses& losses = IsArenaBattle ? ArenaLosses : OrdinaryLosses;
  // The subtraction is done in 64 bits because the difference of two ints can overflow. An
  // attacker of higher level lands on index 0 and gains nothing. Level 10 against 14 keeps 0.64 of
  // its damage, or 0.92 in the arena.
  return 1 - FInt(losses[std::clamp<std::int64_t>(std::int64_t{defenderLevel} - attackerLevel, 0, 9)]) / 100;
}

FInt BattleData::GetLevelDifferentialPercentage(const BattleObject& attacker, const BattleObject& defender) {
  return GetLevelDifferentialPercentage(attacker.DifferentLevel, attacker.Side, defender.DifferentLevel);
}

FInt BattleData::GetTroopRestrictionFactor(ETeamSide side, EArmyType attacker, EArmyType target) {
  if (side != ETeamSide::Team1 && side != ETeamSide::Team2) throw std::runtime_error("Can not handle");
  if (attacker > EArmyType::Rider || target > EArmyType::Rider) return 0;  // sets of types, such as All, fight nobody
  // The reverse pairing is not punished, and the rules below have no effect without an advantage.
  if (!BattleHelper::IsPerferredArmyType(attacker, target)) return 1;
  FInt bonus = IsArenaBattle ? 0.05_fi : 0.15_fi;
  // Rules scale the bonus and not the whole factor, and several multiply: 200 per cent turns 0.15
  // into 0.3, so the result is 1.3, and a further rule of 50 per cent brings it back to 1.15.
  for (const auto* rule : JammingRuleManager::FindAll<TroopRestrictionJammingRule>(side))
    if (SharesBit(rule->ApplyArmyType, attacker)) bonus = bonus * (FInt(rule->FactorPercentage) / 100);
  return 1 + bonus;
}

FInt BattleData::GetCriticalDamageFactor(int criticalDamage) { return CriticalDamageFactor(criticalDamage); }

}  // namespace battle
