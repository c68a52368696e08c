/*
 * Applies guild answers to the player's state: membership, sign-in rewards, team battles and the
 * guild arena. What a battle changes in its mode goes to mGuildTeam or mGuildArena, while rewards
 * and costs pass through the item functions. A change of membership outside login should go
 * through UpdateGuildId, which keeps the guild chat in step with the id.
 */
#include "data/tables/Item.h"
#include "data/tables/TeamTournamenParam.h"
#include "net/chat_manager.h"
#include "proto/guild.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "proto/quests.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "state/screen_port.h"

namespace state {

// An id of 0 means that the player is in no guild.
bool GameData::HasGuild() { return GuildData.Id != 0; }

void GameData::UpdateGuildId(std::int64_t guildId) {
  // The id must be set first: HasGuild below reads it, and so does the player port when asked for
  // the guild. Without a chat manager nothing else happens.
  GuildData.Id = guildId;
  if (!net::ChatManager::IsExist()) return;
  if (HasGuild())
    net::ChatManager::Instance().JoinGuildChat();
  else
    net::ChatManager::Instance().LeaveGuildChat();
}

// Every day between two times of the server's local clock, in whole minutes.
bool GameData::IsUnlawTimeGuildTeam() {
  core::DateTime now = core::TimeClock::LocalNow();
  // Cuts the time of day down to whole minutes, so both ends of the closed time count fully. With
  // limits of 79200 and 82800 seconds, 22:00:00 to 23:00:59 is closed and 23:01:00 is open again.
  // The first limit must not be the later one, or no time matches.
  auto minutes = std::chrono::floor<std::chrono::minutes>(now - std::chrono::floor<std::chrono::days>(now));
  const auto& closed = data::TeamTournamenParamCsvData::At(data::ERId::TEAM_TOURNAMEN_PARAM_CLOSE_TIME);
  return std::chrono::seconds(closed.ConditionParam1.at(0)) <= minutes &&
         minutes <= std::chrono::seconds(closed.ConditionParam2.at(0));
}

// One more than the refreshes counted so far, which makes it the number of the next one: after 2
// refreshes it returns 3.
int GameData::GetGuildRefreshBuffTime() { return static_cast<int>(mDailyInfo->refreshBuff) + 1; }

void GameData::Update(const wire::GuildCreate::response& res) {
  // Without an id in the answer, the membership and the chat stay as they are.
  if (res.guildId.Has()) UpdateGuildId(res.guildId);
  UpdateRemoveItems(res.consumeItems);
}

void GameData::Update(const wire::GuildSign::response& res) { UpdateAddRewards(res.reward); }
void GameData::Update(const wire::GuildSignReward::response& res) { UpdateAddRewards(res.reward); }

std::vector<BattleLossTroopData>& GameData::GetGuildTowerBattlePlayerHeroes() { return mGuildTeam.PlayerTroopData; }

std::vector<BattleLossGuildEnemyData>& GameData::GetGuildTowerBattleEnemyHeroes() {
  return mGuildTeam.Battle.EnemyTroopData;
}

void GameData::Update(const wire::GetGuildTeamRobot::response& res) {
  if (res.robots.Has()) mGuildTeam.UpdateRobotsByTutorialData(res.robots);
}

void GameData::Update(const wire::GetGuildTeamsInfo::response& res) { mGuildTeam.Update(res); }
void GameData::Update(const wire::LeaveGuildTeam::response&) { mGuildTeam.LeaveGuildTeam(); }

void GameData::Update(const wire::GuildTeamBattleCleanOut::response& res) {
  // The rewards come grouped by tour, one list inside another.
  for (const auto& tour : res.rewards) UpdateAddRewards(tour->rewards);
}

void GameData::Update(const wire::GuildTeamBattleRefreshBuff::response& res, int tour) {
  UpdateRemoveItems(res.consumeItems);
  for (const auto& item : res.consumeItems) {
    // Gems alone are reported as the price; other consumed items are removed above without a
    // report.
    if (item->id != data::ERId::ITEM_CRYSTAL) continue;
    Ports::analytics->ItemPurchase("Consume_GuildCrusade_ResetLucky", 1, item->count);
  }
  // The server's count replaces the stored one, and GetGuildRefreshBuffTime builds on it.
  TakeIfSent(mDailyInfo->refreshBuff, res.buyCount);
  mGuildTeam.Battle.UpdateBuffs(tour, res.buff, res.debuff);
}

void GameData::Update(const wire::GuildTeamEndBattle::response& res, const wire::GuildTeamEndBattle::request& req) {
  GuildTeamData::SaveBattleCurretnRecord();
  mGuildTeam.UpdateAfterBattle(req);
  UpdateAddRewards(res.rewards);
}

void GameData::Update(const wire::GuildTeamOpenRewardBox::response& res) { UpdateAddRewards(res.rewards); }

const std::vector<std::shared_ptr<HeroData>>& GameData::GetGuildArenaOpponentHeroesData() {
  return mGuildArena.BattleOpponentData.Heroes;
}

void GameData::Update(const wire::GuildArenaEndBattle::response& res, const wire::GuildArenaEndBattle::request&) {
  // Coins and points are in no bag: the same answer tells their totals.
  Each("rewards", res.rewards, [](const wire::Reward& reward) {
    using namespace data::ERId;
    // These three are kept out of the bag but not out of the list stored below.
    const bool isStanding = reward.id == ITEM_CLUB_ARENA_COIN || reward.id == ITEM_CLUB_ARENA_POINT ||
                            reward.id == ITEM_CLUB_PERSONAL_ARENA_POINT;
    if (!isStanding) UpdateAddReward(reward);
  });
  // Keeps the full list of this battle, replacing that of the one before.
  mGuildArena.LastBattleRewards = res.rewards;
}

void GameData::Update(const wire::GuildArenaStartBattle::response& res) { mGuildArena.Update(res); }

}  // namespace state
