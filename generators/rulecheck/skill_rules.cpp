// What a skill needs of its settings is written once, in its class, which reads them all when it is made.
#include <nlohmann/json.hpp>

#include "battle/core/battle_object_manager.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_init_data.h"
#include "battle/skills/skill_factory.h"
#include "battle/units/hero.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Skill.h"
#include "engine/base/resources.h"
#include "rules.h"
#include "sheets.h"

namespace {

using namespace battle;
using nlohmann::json;

// Makes the skill as a cast does. Returns why that fails, or an empty text.
std::string FaultOf(int skill, Unit& caster) {
  try {
    SkillTable::AllSkills().CreateInstance(skill, caster);
    return "";
  } catch (const std::exception& error) {
    return error.what();
  }
}

// The keys that the skill never reads: it refuses a text where it wants a number.
std::set<std::string> UnreadKeys(int skill, Unit& caster, const json& settings) {
  std::set<std::string> unread;
  for (const auto& [key, value] : settings.items()) {
    json spoilt = settings;
    spoilt[key] = "no number";
    SkillConfig::Replace(skill, spoilt.dump());
    if (FaultOf(skill, caster).empty()) unread.insert(key);
  }
  return unread;
}

}  // namespace

void CheckSkills(Report& report) {
  const std::string map = data::MapLevelCsvData::MapFileName(data::ERId::LEVEL_101);
  BattleRun::Init({.BattleMapFile = BattleFile::Load("Map/BattleMap/" + map),
                   .PlayerDataFile = BattleFile::Load("Map/PlayerData/tutorialPlayerData")});
  BattlePreparation::LoadBattleWaveTroops();
  Unit& caster = *BattleObjectManager::FindHero(Side::Player).front();

  std::map<std::string, std::set<std::string>> unreadKeys;  // by file; several skills may share one
  for (const auto& [skill, row] : data::SkillCsvData::Data) {
    if (!SkillTable::AllSkills().Contains(skill)) {
      report.Error(CellOf("Skill", skill, "_ID").place, "this skill has no class in src/battle/hero_skills");
      continue;
    }
    if (const std::string fault = FaultOf(skill, caster); !fault.empty()) {
      report.Error(CellOf("Skill", skill, "ConfigFile").place, fault);
      continue;
    }
    if (row.ConfigFile.empty()) continue;
    const std::string file = "SkillConfigFiles/" + row.ConfigFile;
    const std::set<std::string> unread = UnreadKeys(skill, caster, json::parse(engine::Resources::Text(file).value()));
    const auto [known, isFirst] = unreadKeys.try_emplace(file, unread);
    if (!isFirst) std::erase_if(known->second, [&](const std::string& key) { return !unread.contains(key); });
  }
  for (const auto& [file, keys] : unreadKeys)
    for (const std::string& key : keys) report.Error(fmt::format("{}: no skill reads the key {}", file, key));
  SkillConfig::ReadAllConfig();  // the spoilt settings go
  BattleRun::Deinit();
}
