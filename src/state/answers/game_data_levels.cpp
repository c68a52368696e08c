/*
 * Keeps the player's map levels and answers what they have reached: maps, stars, chests and the
 * newest level. Answers to a battle, a rush, a bought level or an opened chest change them,
 * together with rewards, quests and energy. The enemy table is separate game data, read from a
 * resource by InitLevelEnemy. Since UpdateLevel replaces the stored object of a level, code that
 * applies an answer should look the level up again after calling it.
 */
#include <algorithm>

#include "core/json.h"
#include "core/save_store.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "data/tables/MapLevelChest.h"
#include "data/tables/Tutorial.h"
#include "engine/base/resources.h"
#include "proto/player.sproto.h"
#include "state/data_helper.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/lineup.h"
#include "state/levels/level_data.h"
#include "state/screen_port.h"
#include "state/shops/shop_data.h"

namespace state {

using data::MapLevelCsvData;

namespace {

// Elite levels have their story number plus this offset.
constexpr int FirstElite = 10000;

std::vector<EnemyData> EnemiesOf(const core::JSONObject& groups) {
  std::vector<EnemyData> enemies;
  for (const core::JSONObject& group : groups.list) {
    enemies.push_back({.IsLeader = group["leader"].b,
                       .Id = group["hero"].i(),
                       .Level = group["level"].i(),
                       .Star = group["star"].i(),
                       .Break = group["break"].i(),
                       .Character = group["character"].i(),
                       .Tower = group["tower"].i(),
                       .Count = group["count"].i()});
  }
  return enemies;
}

// A story level's first victory is remembered, so that the map opens at what it has unlocked.
void RaiseStars(LevelData& level, int stars) {
  // Stars don't fall: a replay with 2 stars leaves a level with 3 as it is, and a defeat with 0
  // changes nothing.
  if (level.Star >= stars) return;
  // Has to be tested before the new stars are stored, because 0 is what marks a first victory.
  if (level.Star == 0 && level.LevelType() == LevelData::EType::Story) {
    core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).SetInt("LevelFirstPassed", level.Id);
    core::VellSave::Save(core::VellSave::GAME_SAVE);
  }
  level.Star = stars;
}

void ShowTravelShop(const std::shared_ptr<wire::Shop>& shop) {
  // Without a shop in the answer, neither the shop data nor the flag changes.
  if (!shop) return;
  GameData::ShopData.UpdateShop(shop);
  GameData::ShopData.HasShowTravelShopFromBattle = true;
}

}  // namespace

void GameData::InitLevelEnemy() {
  constexpr std::string_view Overview = "Map/battle_map_overview";
  // If the resource is missing, the table stays empty, which makes the next GameData::Init try
  // again.
  mLevelEnemies.clear();
  auto text = engine::Resources::Text(Overview);
  if (!text) return engine::Log::Error("Missing: {}", Overview);
  for (const core::JSONObject& level : core::JSONObject::Parse(*text).list) {
    mLevelEnemies.insert_or_assign(level["map_id"].i(),
                                   LevelEnemyData{EnemiesOf(level["enemy"]), level["fight_power"].i()});
  }
}

const std::vector<EnemyData>* GameData::LevelEnemy(int levelId) {
  auto level = mLevelEnemies.find(levelId);
  // Points into the table and stays valid until InitLevelEnemy clears it; null means that the
  // level isn't listed.
  return level == mLevelEnemies.end() ? nullptr : &level->second.enemies;
}

void GameData::UpdateLevel(const wire::Level& level) {
  // The result is unused: the lookup is a check, since GetAllMapStarNum later needs a table row
  // for each stored level.
  MapLevelCsvData::At(level.id);
  mLevels.insert_or_assign(
      level.id, std::make_shared<LevelData>(LevelData{int(level.id), int(level.str), int(level.ent), int(level.buy)}));
}

std::shared_ptr<LevelData> GameData::Level(int id) {
  auto level = mLevels.find(id);
  return level == mLevels.end() ? nullptr : level->second;
}

bool GameData::IsPassLevel(int id) {
  auto level = Level(id);
  return level && level->Star > 0;
}

int GameData::GetMapId(int levelId) {
  // The hundreds tell the map: level 305 lies on map 3, and elite level 10305 first becomes 305,
  // so it lies on map 3 too.
  return (MapLevelCsvData::EliteLevel(levelId) ? levelId - FirstElite : levelId) / 100;
}

int GameData::GetReachedMapId(bool elite) {
  // A player without levels is on map 1, and the result doesn't go beyond MAX_CHAPTER.
  int reached = 1;
  for (const auto& [id, level] : mLevels) {
    if (MapLevelCsvData::EliteLevel(id) == elite) reached = std::max(reached, GetMapId(id));
  }
  return std::min(reached, MAX_CHAPTER);
}

int GameData::GetMaxMapId() { return GetReachedMapId(false); }
// The elite maps can't run ahead of the story: with elite levels on map 5 but the story at map 4,
// the result is 4.
int GameData::GetMaxEliteMapId() { return std::min(GetReachedMapId(true), GetMaxMapId()); }

std::shared_ptr<LevelData> GameData::GetNewestLevel(bool elite) {
  return GetNewestLevel(elite, elite ? GetMaxEliteMapId() : GetMaxMapId());
}

std::shared_ptr<LevelData> GameData::GetNewestLevel(bool elite, int mapId) {
  std::shared_ptr<LevelData> newest;
  for (const auto& [id, level] : mLevels) {
    // The newest level is the one with the highest id on that map. Without a match the result is
    // null.
    if (GetMapId(id) == mapId && (id >= FirstElite) == elite && (!newest || id > newest->Id)) newest = level;
  }
  return newest;
}

int GameData::GetCurrentLevel() {
  // Stays 0 when the player has no story level yet.
  int current = 0;
  for (const auto& [id, level] : mLevels) {
    if (id < FirstElite) current = std::max(current, id);
  }
  return current;
}

core::OrderedMap<int, int> GameData::GetAllMapStarNum(bool isElite) {
  core::OrderedMap<int, int> stars;
  for (const auto& [id, level] : mLevels) {
    const data::MapLevelRecord& row = MapLevelCsvData::At(id);
    // Levels that aren't significant battles give no stars. A map whose counted levels are all
    // unbeaten appears with 0, and one without counted levels doesn't appear.
    if (row.IsSignificantBattle && row.EliteLevel == isElite) stars[GetMapId(id)] += level->Star;
  }
  return stars;
}

core::OrderedMap<int, int> GameData::GetMapLevelTreasureIDs(int chapter, bool isElite) {
  core::OrderedMap<int, int> chests;
  for (const auto& [id, row] : data::MapLevelChestCsvData::Data) {
    // Numbers the chests from 1 in table order: the first match is stored under 1, the second
    // under 2.
    if (row.Map == chapter && row.IsElite == isElite) chests[static_cast<int>(chests.size()) + 1] = id;
  }
  return chests;
}

bool GameData::isLevelMapTreasureReceived(int treasureID) {
  return std::ranges::count(mRecordInfo->rewardedMapChests, treasureID) > 0;
}

std::vector<int> GameData::GetItemDropFrom(int itemId) { return DataHelper::FindDropItemLevels(itemId); }

void GameData::Update(const wire::LevelStartBattle::response& res) { Player.UpdateEnergy(res); }

void GameData::Update(const wire::LevelEndBattle::response& res, const wire::LevelEndBattle::request& req) {
  Player.UpdateLevel(res);
  if (auto level = Level(req.levelId)) TakeIfSent(level->Entry, res.levelEntry);
  UpdateAddRewards(res.rewards);
  IfPresent("new levels", res.newLevel, UpdateLevel);
  UpdateQuestsMainFirst(res);
  UpdateFoughtHeroes(res.heroes);
  // After the last tutorial of a chain, it is noted as shown and a next one in the answer isn't
  // read. In other cases the answer names the next, or the current one stays.
  if (req.tutorial != 0 && data::TutorialCsvData::NextTutorial(req.tutorial) == 0)  // the last of its chain
    mRecordInfo->showedTutorial.Set().push_back(req.tutorial);
  else if (res.nextTutorialId.Has())
    mRecordInfo->tutorial = res.nextTutorialId;
  mRecordInfo->homeDialog = res.returnHomeDialog;
  ShowTravelShop(res.showedShop);
  SetFightHeroes(OnlyAmong(GetHeroes(), ReadLineup(req.fightHeroes)));  // the server forgets lent heroes, too
  // Looked up again because the new level above may have replaced the object under this id; stars
  // set on the old one would be lost.
  if (auto level = Level(req.levelId)) RaiseStars(*level, req.star);
}

// The balances hold what the rewards say of gold and valour.
void GameData::Update(const wire::RushLevel::response& res, int levelId) {
  Player.UpdateLevel(res);
  Player.Gold = res.goldBalance;
  Player.BattleSoul = res.battleSoulBalance;
  if (auto level = Level(levelId)) TakeIfSent(level->Entry, res.levelEntry);
  // Takes just the items of each run.
  for (const auto& run : res.rewards) UpdateAddItems(run->items);
  UpdateRemoveItems(res.consumeItems);
  UpdateQuestsMainFirst(res);
  ShowTravelShop(res.showedShop);
}

void GameData::Update(const wire::BuyEliteLevel::response& res) {
  UpdateRemoveItems(res.consumeItems);
  IfPresent("levels", res.updatedLevel, UpdateLevel);
}

void GameData::Update(const wire::ReceiveMapChest::response& res, int treasureID) {
  // A chest is noted once even if the answer is applied twice, though its rewards are added each
  // time.
  if (!isLevelMapTreasureReceived(treasureID)) mRecordInfo->rewardedMapChests.Set().push_back(treasureID);
  for (const auto& reward : res.rewards) {
    if (reward->id == data::ERId::ITEM_CRYSTAL) Ports::analytics->Reward(reward->count, "Reward_ChapterStarTreasure");
  }
  UpdateAddRewards(res.rewards);
}

}  // namespace state
