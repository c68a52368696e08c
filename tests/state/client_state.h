// For tests that compare what the client holds with what a new login brings.
#pragma once
#include <fmt/ranges.h>

#include <set>

#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/Tutorial.h"
#include "state/arena/arena_data.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/heroes/fight_power.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/level_data.h"
#include "state/levels/troops_challenge.h"
#include "state/quests/quest_data.h"
#include "state/shops/explore_treasure.h"

namespace state {

// Whatever battles change: levels, line-ups, losses. `add` takes a word and numbers.
inline void AddBattles(const auto& add) {
  add("battles", GameData::GetArenaData().Point, GameData::GetArenaData().HistoryHighRank, GameData::GuildData.Id);
  for (const auto& [id, row] : data::MapLevelCsvData::Data)
    if (const auto level = GameData::Level(id)) add("level", id, level->Star, level->Entry, level->BuyDaily);
  for (const auto& [id, row] : data::PlayModeAttackOnCsvData::Data) {
    const TroopsLevelData& drill = GameData::GetTroopsAttack(id);
    add("drill", id, drill.CurrentChallengeCount, drill.Win.size());
  }
  CorpsBattleData& corps = GameData::GetCorpsBattleData();
  corps.UpdateState();  // as the screen does when it opens: a new player level may have opened a chapter
  add("trials", corps.ChallengeCount, corps.CanReceiveMedal, corps.StarNumber);
  for (const auto& [id, trial] : corps.LevelsData)
    add("trial", id, trial->Unlocked, trial->IsWin, trial->SmallTreasuresOpened, trial->BigTreasuresOpened);
  CursadeChallengeData& crusade = GameData::CursadeChallengeData;
  const auto* stage = crusade.FindLevelData(crusade.CurrentLevel);
  const auto* enemy = stage && !stage->HasWin ? crusade.SelectedBattle() : nullptr;  // the choice ends with a victory
  add("crusade", crusade.CurrentLevel, enemy ? crusade.SelectedIndex : 0, crusade.ResetCount, crusade.StartManaPoint,
      crusade.OneManaPointPercentage);
  const auto addLoss = [&](const char* whose, int hero, const BattleLossTroopDataExtra& loss) {
    add(whose, hero, loss.AllDead, loss.HeroDead, loss.DeadNum, loss.HitPointLose);
  };
  for (const auto& [id, loss] : crusade.PlayerGroupStateData) addLoss("crusade's loss", id, loss);
  if (enemy) {
    add("crusade's enemy", enemy->StartManaPoint, enemy->OneManaPointPercentage);
    for (const BattleLossTroopData& troop : enemy->GroupData) addLoss("enemy's loss", troop.Id, troop.LossData);
  }
  for (int number = 1; const auto& level : crusade.LevelsData)
    add("crusade's level", number++, level.HasWin, level.TreasureOpened, level.History.has_value());
  const auto addLineup = [&](const char* where, const std::vector<FightHeroData>& lineup) {
    for (const FightHeroData& hero : lineup) add(where, hero.Id, hero.Pos);
  };
  addLineup("fights on the map", GameData::FightHeroes);
  addLineup("drills", GameData::GetTroopsChallengeFightingHeroes());
  addLineup("attacks", GameData::GetArenaData().FightHeroes);
  addLineup("defends", GameData::GetArenaData().DefenderHeroes);
  addLineup("marches", crusade.FightHeroes);
}

// The client's state, a line a thing. Left out are rations, which grow by themselves, the line-up of the trials, which
// no login brings, and what only screens keep up: shops' shelves.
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
    add("hero", hero->Id, hero->Level, hero->Exp, hero->Star, hero->Break, hero->BadgeLevel,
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
  for (int level = 1; level <= player.VIP; ++level)
    if (GameData::IsReceiveVIPPackage(level)) add("VIP gift", level);
  add("boxes", GameData::SparDrawCurrentBoxIndex(), GameData::SparDrawVipFreeTime(),
      GameData::ExploreTreasureData.ExpireAt);
  add("story", GameData::GetCurrentTutorial(), GameData::GetHomeDialog());
  for (const auto& [id, row] : data::TutorialCsvData::Data)
    if (GameData::IsTutorialShowed(id)) add("tutorial", id);
  AddBattles(add);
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
