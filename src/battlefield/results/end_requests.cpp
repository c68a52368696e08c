#include "battlefield/results/end_requests.h"

#include <algorithm>

#include "battlefield/flow/battle_manager.h"
#include "proto/arena.sproto.h"
#include "proto/battles.sproto.h"
#include "proto/guild_team.sproto.h"

namespace battlefield {
namespace {

constexpr int FirstHeroType = 100, LastHeroType = 9998;  // bosses too

proto::Records<wire::FightHero> SlotList(const TeamSummary& team, int TroopSummary::* id = &TroopSummary::heroType) {
  proto::Records<wire::FightHero> heroes;
  for (const TroopSummary& troop : team.troops)
    heroes.push_back(proto::Make<wire::FightHero>({.id = troop.*id, .pos = troop.slot}));
  return heroes;
}

// Of a troop that is wiped out, nothing is counted.
int DeadCharactersOf(const TroopSummary& troop) {
  if (!troop.stands || troop.kind == TroopSummary::Kind::Tower) return 0;
  return std::max(0, troop.characterNum - static_cast<int>(troop.memberLosses.size()));
}

std::shared_ptr<wire::CrusadeHero> CrusadeLossOf(const TroopSummary& troop) {
  return proto::Make<wire::CrusadeHero>({.id = troop.heroType,
                                         .hp = troop.heroLoss.value_or(0),
                                         .heroDead = !troop.heroLoss,
                                         .allDead = !troop.stands,
                                         .character = DeadCharactersOf(troop)});
}

std::shared_ptr<wire::GuildBattleTroopLossInfo> OwnTowerLossOf(const TroopSummary& troop) {
  const auto loss = proto::Make<wire::GuildBattleTroopLossInfo>(
      {.id = troop.dId, .allDead = !troop.stands, .heroDead = !troop.heroLoss, .deadNum = DeadCharactersOf(troop)});
  if (troop.heroLoss) loss->hpLost.push_back(*troop.heroLoss);
  return loss;
}

// The list of lost hit points begins with the hero's, also in a troop without one.
std::shared_ptr<wire::GuildBattleTroopLossInfo> EnemyTowerLossOf(const TroopSummary& troop) {
  const bool ofHero = troop.kind == TroopSummary::Kind::Hero;
  const auto loss = proto::Make<wire::GuildBattleTroopLossInfo>({.id = ofHero && troop.stands ? troop.dId : troop.id,
                                                                 .allDead = !troop.stands,
                                                                 .deadNum = DeadCharactersOf(troop)});
  if (ofHero || !troop.stands) loss->heroDead = !troop.heroLoss;
  if (!troop.stands) return loss;
  loss->hpLost.push_back(troop.heroLoss.value_or(0));
  for (const int points : troop.memberLosses) loss->hpLost.push_back(points);
  return loss;
}

}  // namespace

wire::LevelEndBattle::request LevelEndRequest(const BattleSummary& battle, int tutorial) {
  wire::LevelEndBattle::request request{
      .levelId = battle.start.LevelId, .star = battle.stars, .fightHeroes = SlotList(battle.player)};
  if (tutorial > 0) request.tutorial = tutorial;
  for (const auto& [type, count] : battle.enemy.dead) {
    if (type <= 0) continue;
    auto& kills = type >= FirstHeroType && type <= LastHeroType ? request.killedHeroes : request.killedCharacters;
    kills.push_back(proto::Make<wire::KillInfo>({.id = type, .count = count}));
  }
  return request;
}

wire::TroopsChallengeEndBattle::request TroopsEndRequest(const BattleSummary& battle) {
  return {.id = battle.start.AttackOnId,
          .level = battle.start.AttackOnSubLevelId,
          .win = battle.win,
          .fightHeroes = SlotList(battle.player)};
}

wire::CorpsChallengeEndBattle::request CorpsEndRequest(const BattleSummary& battle,
                                                       const std::vector<state::FightHeroData>* keptLineup) {
  wire::CorpsChallengeEndBattle::request request{.level = battle.start.CorpsBattleId, .win = battle.win};
  if (!keptLineup) {
    request.fightHeroes = SlotList(battle.player);
    return request;
  }
  for (const state::FightHeroData& hero : *keptLineup)
    request.fightHeroes.push_back(proto::Make<wire::FightHero>({.id = hero.Id, .pos = hero.Pos}));
  return request;
}

wire::CrusadeChallengeEndBattle::request CrusadeEndRequest(const BattleSummary& battle,
                                                           std::span<const int> opponentHeroes) {
  wire::CrusadeChallengeEndBattle::request request{.level = battle.start.CrusadeChallengeId,
                                                   .selectLevel = battle.start.CrusadeChallengeSelected,
                                                   .win = battle.win,
                                                   .myMana = battle.player.skillPoints,
                                                   .myManaCooldown = battle.player.manaCooldown,
                                                   .opponentMana = battle.enemy.skillPoints,
                                                   .opponentManaCooldown = battle.enemy.manaCooldown,
                                                   .fightHeroes = SlotList(battle.player)};
  for (const TroopSummary& troop : battle.player.troops) request.myHeroes.push_back(CrusadeLossOf(troop));
  const std::vector<TroopSummary>& fought = battle.enemy.troops;
  for (const int hero : opponentHeroes) {
    const auto troop = std::ranges::find(fought, hero, &TroopSummary::heroType);
    request.opponentHeroes.push_back(CrusadeLossOf(troop != fought.end() ? *troop : TroopSummary{.heroType = hero}));
  }
  return request;
}

wire::GuildTeamEndBattle::request GuildTeamEndRequest(const BattleSummary& battle) {
  wire::GuildTeamEndBattle::request request{.isWin = battle.win,
                                            .fightHeroes = SlotList(battle.player, &TroopSummary::id),
                                            .stars = battle.stars,
                                            .myMana = battle.player.skillPoints,
                                            .myManaCooldown = battle.player.manaCooldown,
                                            .enemyMana = battle.enemy.skillPoints,
                                            .enemyManaCooldown = battle.enemy.manaCooldown};
  for (const TroopSummary& troop : battle.player.troops) request.myLost.push_back(OwnTowerLossOf(troop));
  for (const TroopSummary& troop : battle.enemy.troops) request.enemyLost.push_back(EnemyTowerLossOf(troop));
  return request;
}

wire::ArenaEndBattle::request ArenaEndRequest(const BattleSummary& battle) {
  return {.battleToken = battle.start.ArenaBattleToken,
          .battleVersion = BattleManager::Version,
          .randomSeed = 0,
          .win = battle.win,
          .fightHeroes = SlotList(battle.player)};
}

}  // namespace battlefield
