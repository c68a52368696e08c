// What a map must keep to is written once, in the battle's own reader and set-up, which also guard the map editor.
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/files/map_file.h"
#include "battle/setup/map_data.h"
#include "data/tables/Characters.h"
#include "data/tables/MapLevel.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "rules.h"
#include "sheets.h"

namespace {

using namespace battle;
using engine::Resources;

// Gives each file below the folder to `use`, and reports what that throws or logs.
void TryFiles(std::string_view folder, Report& report, const std::function<void(const BattleFile&)>& use) {
  for (const std::string& path : Resources::List(folder, Resources::Kind::Text)) {
    const std::string file = Resources::Find(path, Resources::Kind::Text).value();
    const engine::LogCapture log(engine::LogLevel::Error);
    const auto complain = [&](const std::string& fault) {
      report.Error(fault.starts_with(file) ? fault : fmt::format("{}: {}", file, fault));
    };
    try {
      use({file, Resources::Text(path).value()});
    } catch (const std::exception& error) {
      complain(error.what());
    }
    for (const auto& entry : log.entries) complain(entry.text);
  }
}

// The reader lets these pass, as the map editor may try them out. A level of the game must not have them.
void CheckTroop(const BattleMapJsonTroopData& troop) {
  const auto refuse = [&](std::string_view fault) {
    throw std::runtime_error(fmt::format("troop {} {}", troop.Id, fault));
  };
  const auto checkFactors = [&](int type, int life, int blows) {
    if (type > 0 && (life <= 0 || blows < 0)) refuse("has no life, or blows that heal");
  };
  checkFactors(troop.HeroType, troop.HeroHpFactor, troop.HeroDamageFactor);
  checkFactors(troop.CharacterType, troop.CharacterHpFactor, troop.CharacterDamageFactor);
  checkFactors(troop.TowerType, troop.TowerHpFactor, troop.TowerDamageFactor);
  if (troop.CharacterType == data::ERId::CHARA_GHOST_RIDER) refuse("is of a kind that vanishes after some seconds");
}

// The heroes and troops of the first wave, which is the only one that is ever placed.
std::set<int> SetUp(const BattleFile& file) {
  const BattleMapJsonData map = BattleMapJsonData::Read(file);
  BattleRun::Deinit();
  BattleRun::Init({.BattleMapFile = file, .PlayerDataFile = BattleFile::Load("Map/PlayerData/tutorialPlayerData")});
  std::set<int> enemies;
  if (map.WavesData.empty()) return enemies;
  if (map.WavesData.size() > 1) throw std::runtime_error("waves: only the first would ever come");
  for (const BattleMapJsonEnemyData& enemy : map.WavesData[0].Enemies) {
    const auto* cell = BattleRun::Data().battlePrepareGrid.GetGridCell(enemy.Slot.StartPosition);
    if (cell && !cell->disabled)
      throw std::runtime_error(fmt::format("troop {} stands on cell {}, which is the player's", enemy.Id, cell->id));
    const auto troop = std::ranges::find(map.EnemyTroopsData, enemy.Id, &BattleMapJsonTroopData::Id);
    CheckTroop(*troop);
    enemies.insert({troop->HeroType, troop->CharacterType});
  }
  return enemies;
}

}  // namespace

EnemiesOfLevels CheckMaps(Report& report) {
  TryFiles("Map/JammingRule", report, JammingRuleManager::Read);
  JammingRuleManager::Clear();
  TryFiles("Map/PlayerData", report, [](const BattleFile& file) { BattleMapPlayerJsonData::Read(file); });

  std::map<std::string, std::set<int>> byMap;
  TryFiles("Map/BattleMap", report,
           [&](const BattleFile& file) { byMap[std::filesystem::path(file.Name).stem()] = SetUp(file); });
  BattleRun::Deinit();

  EnemiesOfLevels byLevel;
  for (const auto& [id, level] : data::MapLevelCsvData::Data) {
    const auto map = byMap.find(level.MapFileName);
    if (map == byMap.end()) continue;
    byLevel[id] = map->second;
    // In all other kinds of battle the server names the enemy.
    if (map->second.empty() && IsAmong(level.LevelType, "Story Troops Corps"))
      report.Error(CellOf("MapLevel", id, "MapFileName").place, "nobody stands on this map: it would be won at once");
  }
  return byLevel;
}
