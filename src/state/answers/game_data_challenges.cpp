/*
 * Brings the player's state up to date after arena, troops, corps and crusade battles. Each Update
 * overload takes one server answer and, where the fighting heroes or the level must be known, the
 * request that led to it. Progress goes to the data object of the mode, while items, rewards,
 * levels and quests go through functions that all modes share. The state is static, so a getter
 * that returns a reference hands out the live object, and one that returns a vector by value hands
 * out a copy.
 */
#include "data/tables/Item.h"
#include "proto/arena.sproto.h"
#include "proto/battles.sproto.h"
#include "state/arena/arena_data.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/lineup.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/troops_challenge.h"
#include "state/screen_port.h"

namespace state {

using namespace data::ERId;

int GameData::GetArenaTicketCount() { return ItemCount(ITEM_ARENA_TICKET); }

void GameData::SetArneaDefendHeroes(const proto::Records<wire::FightHero>& heroes) {
  mArena.DefenderHeroes = ReadLineup(heroes);
}

void GameData::SetArenaFightHeroes(std::vector<FightHeroData> heroes) { mArena.FightHeroes = std::move(heroes); }

void GameData::Update(const wire::ArenaBuyTicket::response& res) {
  // Both fields are new totals, not differences. UpdateItem overwrites what is held, leaves it
  // alone when the field is absent, and marks gem activities as changed when the gem balance
  // falls.
  UpdateItem(ITEM_ARENA_TICKET, res.arenaTicket);
  UpdateItem(ITEM_CRYSTAL, res.gemBalance);
  TakeIfSent(mArena.DailyBuyTicket, res.arenaBuy);
}

void GameData::Update(const wire::ArenaCheckedNewWeekRank::response& res) {
  TakeIfSent(mArena.CheckNewWeekTime, res.checkNewWeekTime);
}

void GameData::Update(const wire::ArenaEndBattle::response& res, const wire::ArenaEndBattle::request& req) {
  mArena.Update(res);
  // The lineup comes from the request and is kept whether the battle was won or lost.
  SetArenaFightHeroes(ReadLineup(req.fightHeroes));
  UpdateQuestsMainFirst(res);
  UpdateAddItems(res.newHighRankRewards);
  // Adds by id and count instead of through UpdateAddReward, so a hero or spars inside such a
  // reward would not be added here.
  Each("arena rewards", res.rewards, [](const wire::Reward& reward) { UpdateAddItem(reward.id, reward.count); });
}

void GameData::Update(const wire::ArenaRefreshOpponents::response& res) { TakeIfSent(mArena.Point, res.arenaPoint); }

void GameData::Update(const wire::ArenaStartBattle::response& res) {
  UpdateRemoveItems(res.consumeItems);
  mArena.Update(res);
}

void GameData::UpdateTroopsChallenge(const wire::TroopsChallenge& challenge) { mTroopsAttacks.Update(challenge); }
TroopsLevelData& GameData::GetTroopsAttack(int id) { return mTroopsAttacks.LevelsData[id]; }
std::vector<FightHeroData>& GameData::GetTroopsChallengeFightingHeroes() { return mTroopsAttacks.FightHeroes; }

void GameData::SetTroopsChallengeFightingHeroes(std::vector<FightHeroData> heroes) {
  mTroopsAttacks.FightHeroes = std::move(heroes);
}

void GameData::Update(const wire::TroopsChallengeEndBattle::response& res,
                      const wire::TroopsChallengeEndBattle::request& req) {
  // Remembered after a defeat too; of all that follows, SetWin alone depends on victory.
  SetTroopsChallengeFightingHeroes(ReadLineup(req.fightHeroes));
  Player.UpdateLevel(res);
  UpdateAddRewards(res.rewards);
  UpdateFoughtHeroes(res.heroes);
  // This must stay a reference: the count and the win below are written through it into the stored
  // state.
  TroopsLevelData& mode = GetTroopsAttack(req.id);
  TakeIfSent(mode.CurrentChallengeCount, res.entry);
  if (req.win) mode.SetWin(req.level);
  UpdateQuestsMainFirst(res);
}

void GameData::Update(const wire::TroopsChallengeStartBattle::response& res) { Player.UpdateEnergy(res); }

void GameData::UpdateCorpsChallenge(const wire::CorpsChallenge& challenge) { mCorpsBattle.Update(challenge); }
std::vector<FightHeroData>& GameData::GetCorpsBattleFightingHeroes() { return mCorpsBattle.FightHeroes; }

void GameData::Update(const wire::CorpsChallengeClaimDailyBonus::response& res) {
  UpdateAddRewards(res.rewards);
  mCorpsBattle.CanReceiveMedal = res.dailyBonusAvailable;
}

void GameData::Update(const wire::CorpsChallengeEndBattle::response& res,
                      const wire::CorpsChallengeEndBattle::request& req) {
  // Uses find, so a level that the data doesn't hold is passed over while the lineup, rewards and
  // counts below are still booked. A won level is also marked as unlocked.
  if (const auto level = mCorpsBattle.LevelsData.find(req.level); req.win && level != mCorpsBattle.LevelsData.end())
    level->second->IsWin = level->second->Unlocked = true;
  mCorpsBattle.FightHeroes = ReadLineup(req.fightHeroes);
  Player.UpdateLevel(res);
  UpdateAddRewards(res.rewards);
  TakeIfSent(mCorpsBattle.ChallengeCount, res.entry);
  TakeIfSent(mCorpsBattle.CanReceiveMedal, res.dailyBonusAvailable);
  // Runs after the win flags, the count and the medal flag have been set, so that it sees the
  // values of this battle.
  mCorpsBattle.UpdateState();
  UpdateQuestsMainFirst(res);
}

void GameData::Update(const wire::CorpsChallengeOpenTreasure::response& res, int currentLevel, bool isBig) {
  UpdateAddRewards(res.rewards);
  // Unlike the lookup after a battle, at() requires that the level is in the data. The condition
  // below picks which of its two flags is set.
  CorpsBattleData::Level& level = *mCorpsBattle.LevelsData.at(currentLevel);
  (isBig ? level.BigTreasuresOpened : level.SmallTreasuresOpened) = true;
  // Gems from a small treasure are added like the others but not reported to analytics.
  if (!isBig) return;
  for (const auto& reward : res.rewards) {
    if (reward->id == ITEM_CRYSTAL) Ports::analytics->Reward(reward->count, "Reward_CorpsBigTreasure");
  }
}

void GameData::Update(const wire::CorpsChallengeStartBattle::response& res) { Player.UpdateEnergy(res); }

void GameData::UpdateCrusadeChallenge(const wire::CrusadeChallenge& challenge) {
  CursadeChallengeData.Update(challenge);
}

// Pairs every hero the player owns with the losses recorded under the same id. A hero without a
// record gets default loss data, so the result has one entry per hero, in the order of mHeroes.
std::vector<BattleLossTroopData> GameData::GetCursadeChallengePlayerHeroes() {
  std::vector<BattleLossTroopData> troops;
  const auto& losses = CursadeChallengeData.PlayerGroupStateData;
  for (const auto& [id, hero] : mHeroes) {
    auto lost = losses.find(id);
    troops.push_back(
        {.Id = id, .Troop = hero, .LossData = lost == losses.end() ? BattleLossTroopDataExtra() : lost->second});
  }
  return troops;
}

std::vector<BattleLossTroopData> GameData::GetCursadeChallengeEnemyHeroes() {
  // There may be no selected battle, and then the result is an empty list. The lineup getter below
  // follows the same rule.
  auto* battle = CursadeChallengeData.SelectedBattle();
  return battle ? battle->GroupData : std::vector<BattleLossTroopData>();
}

std::vector<FightHeroData> GameData::GetCursadeChallengeEnemyFightingHeroes() {
  auto* battle = CursadeChallengeData.SelectedBattle();
  return battle ? battle->FightintHeroes : std::vector<FightHeroData>();
}

void GameData::Update(const wire::CrusadeChallengeEndBattle::response& res,
                      const wire::CrusadeChallengeEndBattle::request& req) {
  // A refused battle is shown to the player and changes nothing here: neither progress nor rewards
  // nor quests are touched.
  if (res.HasError()) return Ports::screen->ShowServerError(*res.error);
  CursadeChallengeData.Update(req, res);
  UpdateAddRewards(res.rewards);
  UpdateQuests(res);
}

void GameData::Update(const wire::CrusadeChallengeReset::response& res) {
  // An answer without a new challenge leaves the current one in place.
  if (res.crusadeChallenge) UpdateCrusadeChallenge(*res.crusadeChallenge);
}

void GameData::Update(const wire::CrusadeChallengeReward::response& res) { UpdateAddRewards(res.rewards); }

}  // namespace state
