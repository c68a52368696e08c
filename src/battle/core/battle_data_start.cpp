// What the two teams open a battle with.
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/rules/battle_config.h"
#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_param.h"
#include "battle/setup/start_by_home_data.h"
#include "battle/units/hero.h"
#include "core/time_clock.h"
#include "data/tables/MapLevel.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/crusade.h"

namespace battle {
namespace {

// In battles that carry no points over, both teams get this on top of their heroes' mana. The
// crusade adds it for neither.
constexpr int BaseStartMana = 2;

// Needs the side's heroes to be on the field already. The sum is converted once at the end, so
// fractions of a point add up across heroes: 1.5 and 1.5 give 3.
int ManaOfHeroes(ETeamSide side) {
  FInt sum;
  for (const Hero* hero : BattleObjectManager::FindHero(side)) sum += hero->HeroParam().InitMana;
  return sum.ToInt();
}

FInt OpeningRate(ETeamSide side) {
  using data::MapLevelCsvData;
  const bool isAi = side == Side::Ai;
  FInt rate = isAi ? BattleConfig::AiSkillPointAddRate : BattleConfig::PlayerSkillPointAddRate;
  // A level found in the table replaces the configured rate, even with a 0, which stops the gain
  // over time. The check comes first because the level may have no entry.
  if (const int level = startByHomeData.LevelId; MapLevelCsvData::Data.contains(level))
    rate = FInt(isAi ? MapLevelCsvData::AiSkillPointAddRate(level) : MapLevelCsvData::PlayerSkillPointAddRate(level));
  // Applied last, so that it scales the rate from either source. A smaller rate is faster: 50 per
  // cent turns 4 seconds per point into 2.
  if (const auto* rule = JammingRuleManager::Find<BattleManaRecoverSpeedJammingRule>(side))
    rate *= FInt(rule->FactorPercentage) / 100;
  return rate;
}

// In the crusade and the guild tower, skill points are carried from one battle to the next.
void TakeCrusadeMana(TeamData& player, TeamData& ai) {
  auto& crusade = state::GameData::CursadeChallengeData;
  // A stored 0 is a real value, and the player then opens with nothing. Only a negative number
  // falls back to the heroes' mana.
  player.StartManaPoint = crusade.StartManaPoint >= 0 ? crusade.StartManaPoint : ManaOfHeroes(Side::Player);
  player.StartManaPointPercentage = crusade.OneManaPointPercentage;
  const auto* enemy =
      crusade.FindBattleData(startByHomeData.CrusadeChallengeId, startByHomeData.CrusadeChallengeSelected);
  // Here 0 falls back as well, and so does an enemy without a record, who also starts with no part
  // of a period.
  ai.StartManaPoint = enemy && enemy->StartManaPoint >= 1 ? enemy->StartManaPoint : ManaOfHeroes(Side::Ai);
  ai.StartManaPointPercentage = enemy ? enemy->OneManaPointPercentage : 0;
}

void TakeGuildTowerMana(TeamData& player, TeamData& ai) {
  const state::GuildTeamBattleData& tower = state::GameData::GetGuildCurrentTeamData().Battle;
  // A stored 4 is taken as it is. With a negative number, heroes who bring 3 give the player 3 + 2
  // = 5.
  player.StartManaPoint = tower.PlayerMana >= 0 ? tower.PlayerMana : ManaOfHeroes(Side::Player) + BaseStartMana;
  player.StartManaPointPercentage = tower.PlayerManaCooldown;
  ai.StartManaPoint = tower.EnemyMana >= 0 ? tower.EnemyMana + BaseStartMana : ManaOfHeroes(Side::Ai);
  ai.StartManaPointPercentage = tower.EnemyManaCooldown;
}

// Sets only what the kind of battle provides. Without loaded game data the crusade and the guild
// tower leave both teams as they are, and the default case doesn't touch the percentages.
void TakeStartMana(TeamData& player, TeamData& ai) {
  switch (startByHomeData.LevelType()) {
    case ELevelType::Crusade:
      if (state::GameData::IsLoaded()) TakeCrusadeMana(player, ai);
      break;
    case ELevelType::GuildTower:
      if (state::GameData::IsLoaded()) TakeGuildTowerMana(player, ai);
      break;
    default:
      player.StartManaPoint = ManaOfHeroes(Side::Player) + BaseStartMana;
      ai.StartManaPoint = ManaOfHeroes(Side::Ai) + BaseStartMana;
  }
}

}  // namespace

void BattleData::InitStartBattle() {
  BattleFrameCount = 0;
  PreBattleFrameCount = 2 * core::TimeClock::Framerate;
  BattleState = EBattleState::PreBattle;
  // Must run before the loop, which builds SkillPoint and the head start from these values.
  TakeStartMana(GetTeamData(Side::Player), GetTeamData(Side::Ai));
  for (const ETeamSide side : BothTeams) {
    TeamData& team = GetTeamData(side);
    // Stored before SkillPointPeriod is called below, which would otherwise work with the previous
    // rate.
    SkillPointAddRate(side) = OpeningRate(side);
    const auto* bonus = JammingRuleManager::Find<BattleBeginManaCountJammingRule>(side);
    team.SkillPoint = team.StartManaPoint + (bonus ? bonus->ManaCountAtBeginBattle : 0);
    // A period of 60 steps and 25 per cent start the count at 15, so 45 steps remain to the first
    // point. A team without gain has a period of 0 and starts at 0.
    team.SkillTimeFrameCount = (FInt(team.StartManaPointPercentage) / 100 * SkillPointPeriod(side)).ToInt();
    team.TotalBattleObjectHP = 0;
    for (const BattleObject* object : BattleObjectManager::Find(side)) team.AddToTotalHitPoints(*object);
  }
}

}  // namespace battle
