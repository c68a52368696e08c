// For tests that compare what the client holds with what a new login brings.
#pragma once
#include <fmt/ranges.h>

#include <set>

#include "data/tables/Item.h"
#include "state/arena/arena_data.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/heroes/fight_power.h"
#include "state/levels/corps_battle.h"
#include "state/levels/level_data.h"
#include "state/quests/quest_data.h"
#include "state/shops/explore_treasure.h"

namespace state {

// The client's state, a line a thing. Left out are energy, which grows by itself, the line-up of the trials, which no
// login brings, and what only screens keep up: shops' shelves.
inline std::set<std::string> ClientState() {
  std::set<std::string> lines;
  const auto add = [&](const char* what, auto... numbers) {
    lines.insert(fmt::format("{} {}", what, fmt::join(std::vector<int64_t>{int64_t(numbers)...}, " ")));
  };
  const PlayerData& player = GameData::Player;
  add("player", player.Level, player.Exp, player.VIP, player.Gold, player.Gem, player.BattleSoul);
  for (const auto& [id, row] : data::ItemCsvData::Data)
    if (const int count = GameData::ItemCount(id); count != 0 && id != data::ERId::ITEM_QUEST_TICKET)
      add("item", id, count);
  for (const auto& hero : GameData::GetHeroes())
    add("hero", hero->Id, hero->Level, hero->Exp, hero->Star, hero->Break,
        FightPowerHelper::CalculateHeroFightPower(*hero));
  for (const auto& [id, spar] : GameData::SparDatas()) add("spar", id, spar->ItemId, spar->Level);
  for (const auto& quest : GameData::GetMainQuests()) add("quest", quest->Id, quest->Progress, quest->Accepted);
  for (const auto& quest : GameData::GetDailyQuests()) add("daily", quest->Id, quest->Progress);
  for (const auto& quest : GameData::GetSevenDailyQuests())
    add("target", quest->Id, quest->ProgressCurrent, quest->Accepted);
  add("bought", GameData::GetBuyEnergy(), GameData::GetBuyGold(), GameData::GetBuyGoldCritProb(),
      GameData::GetBuyMeal(), GameData::GetBuyTreasureTicket(), GameData::GetTotalPurchasedGem(),
      GameData::GetQuestTicket());
  add("claims", GameData::IsLoginRewardAvailable(), GameData::IsLoginSevenRewardAvailable(),
      GameData::GetLoveHeroHeart(), GameData::HasLevelupReward(), GameData::HasFirstPurchaseReward(),
      GameData::DailyQuestsCompleteNum());
  add("boxes", GameData::SparDrawCurrentBoxIndex(), GameData::SparDrawVipFreeTime(),
      GameData::ExploreTreasureData.ExpireAt);
  add("battles", GameData::GetCurrentLevel(), GameData::Level(101) ? GameData::Level(101)->Entry : 0,
      GameData::GetArenaData().Point, GameData::GetArenaData().HistoryHighRank,
      GameData::GetCorpsBattleData().ChallengeCount, GameData::GuildData.Id);
  for (const bool elite : {false, true})
    for (const auto& [chapter, stars] : GameData::GetAllMapStarNum(elite)) add("stars", elite, chapter, stars);
  for (const auto& [id, trial] : GameData::GetCorpsBattleData().LevelsData) add("trial", id, trial->IsWin);
  for (const FightHeroData& hero : GameData::FightHeroes) add("fights on the map", hero.Id, hero.Pos);
  for (const FightHeroData& hero : GameData::GetTroopsChallengeFightingHeroes()) add("drills", hero.Id, hero.Pos);
  for (const FightHeroData& hero : GameData::GetArenaData().FightHeroes) add("attacks", hero.Id, hero.Pos);
  return lines;
}

// The lines that only one of the two holds, each marked with which.
inline std::vector<std::string> Differences(const std::set<std::string>& before, const std::set<std::string>& after) {
  std::vector<std::string> lines;
  for (const std::string& line : before)
    if (!after.contains(line)) lines.push_back("before: " + line);
  for (const std::string& line : after)
    if (!before.contains(line)) lines.push_back("after: " + line);
  return lines;
}

}  // namespace state
