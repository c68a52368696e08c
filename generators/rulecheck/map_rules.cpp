// What a map must keep to is written once, in the battle's own reader and set-up, which also guard the map editor.
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/files/map_file.h"
#include "battle/setup/map_data.h"
#include "data/tables/Characters.h"
#include "data/tables/MapLevel.h"
#include "data/tables/TeamBuff.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/land/land.h"
#include "rules.h"
#include "sheets.h"
#include "state/levels/jamming_rule.h"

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
    for (const auto& cell : BattleRun::Data().battlePrepareGrid.Cells)
      if (!cell.disabled && enemy.Slot.StartPosition.X >= cell.range.BottomLeft.GetPosition().X)
        throw std::runtime_error(
            fmt::format("troop {} doesn't stand in front of cell {}, which is the player's", enemy.Id, cell.id));
    const auto troop = std::ranges::find(map.EnemyTroopsData, enemy.Id, &BattleMapJsonTroopData::Id);
    CheckTroop(*troop);
    enemies.insert({troop->HeroType, troop->CharacterType});
  }
  return enemies;
}

// Each line of the sheet may become a rule of a battle in the guild's tower.
void CheckTeamBuffs(Report& report) {
  for (const auto& [id, name] : data::TeamBuffCsvData::RecordIdValue) {
    const std::vector<Item> lines = ItemsOf("TeamBuff", name, "Rule");
    for (int line = 0; line < std::ssize(lines); ++line) {
      core::JSONObject rules(core::JSONObject::Type::Array);
      rules.Add(state::JammingRules::ToJsonObject(data::TeamBuffCsvData::At(id), line));
      try {
        BattleRules::Read({std::move(rules), "as a rule of a battle"});
      } catch (const std::exception& error) {
        report.Error(lines[line].place, error.what());
      }
    }
  }
}

}  // namespace

EnemiesOfLevels CheckMaps(Report& report) {
  CheckTeamBuffs(report);
  TryFiles("Map/JammingRule", report, JammingRuleManager::Read);
  JammingRuleManager::Clear();
  TryFiles("Map/PlayerData", report, [](const BattleFile& file) { BattleMapPlayerJsonData::Read(file); });
  TryFiles("Lands", report,
           [](const BattleFile& file) { engine::Land::Load(std::filesystem::path(file.Name).stem().string()); });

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
