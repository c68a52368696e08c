// The map editor's files: from the field to a map and back.
#include <algorithm>

#include "battle/groups/unit_group.h"
#include "battle/map/map_settings.h"
#include "battle/run/battle_run.h"
#include "battle/setup/map_data.h"
#include "battle/units/hero.h"
#include "core/json.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "tools/map_editor/ai_test_map_editor_mode.h"
#include "tools/map_editor/troop_facts.h"
#include "tools/playground/ai_test_manager.h"

namespace tools {

using battle::BattleMapJsonData;
using engine::Files;
using engine::Resources;

// Used both below a folder on disk and as a resource path, so saved and built-in maps share one
// layout.
static const std::string MapFolder = "Map/BattleMap";

// Throws what the game would throw when it loads the text.
static std::string CheckedText(const BattleMapJsonData& map, const std::string& name) {
  const battle::BattleFile file = {name, map.ToJsonObject().ToString(true) + "\n"};
  // The parsed map is dropped; only an exception matters here. The text that is returned is the
  // very text that was read.
  BattleMapJsonData::Read(file);
  return file.Text;
}

static std::filesystem::path MapFileIn(const std::filesystem::path& folder, const std::string& name) {
  const std::optional<std::filesystem::path> file = Files::Below(folder, name + ".json");
  // The name is tested as well as the path: an empty one would give a file called just ".json",
  // and a slash would put the map in a subfolder even if it stayed below the folder.
  checks::Require(file && !name.empty() && name.find('/') == name.npos,
                  fmt::format("\"{}\" is no name for a map", name));
  return *file;
}

static void RestartOn(std::string mapText) {
  // The text is in place before the restart is asked for, whenever that then happens.
  AiTestManager::Instance().MapText = std::move(mapText);
  AiTestManager::Instance().RestartSoon();
}

std::vector<TroopRecord> AiTestMapEditorMode::CreateEnemyObj() const {
  std::vector<TroopRecord> army;
  for (const Troop& troop : mTroops) {
    army.push_back(troop.record);
    // The map joins a record to its place on the field by this id. CreateTroopObj writes the same
    // group id, so the two must keep using the same source.
    army.back().Id = troop.group->Id;
  }
  return army;
}

// Puts the whole field into a single wave, each troop at its group's present position and with the
// same second vector {1, 0}. An empty field still gives one wave, without enemies.
std::vector<battle::BattleMapJsonWaveData> AiTestMapEditorMode::CreateTroopObj() const {
  battle::BattleMapJsonWaveData wave;
  for (const Troop& troop : mTroops) wave.Enemies.push_back({troop.group->Id, {troop.group->MapPos(), {1, 0}}});
  return {wave};
}

int AiTestMapEditorMode::CalculateFightPower() {
  // If a skill tree field is wrong there are no trees, and the power is reckoned without them
  // instead of not at all.
  const std::optional<BattleMapJsonData> trees = GetCurrentSkillTree();
  float sum = 0;
  for (const Troop& troop : mTroops) sum += static_cast<float>(FightPowerOf(troop.record, trees ? &*trees : nullptr));
  return static_cast<int>(sum);
}

// Throws at the first wrong field, when earlier ones may already be in `map`. GetCurrentSkillTree
// therefore hands out its map only if Attempt succeeded.
void AiTestMapEditorMode::ReadSkillTrees(BattleMapJsonData& map) const {
  const auto stepsOf = [](const std::string& text) {
    const int steps = checks::Integer(text, "Skill Tree is Not a number");
    checks::Require(steps >= 0 && steps <= 16, "Skill Tree must be in 0 - 16");
    return steps;
  };
  map.SkillTreeInfantry = stepsOf(infantrySkillTreeStr);
  map.SkillTreeKnight = stepsOf(knightSkillTreeStr);
  map.SkillTreeArcher = stepsOf(archerSkillTreeStr);
}

std::optional<BattleMapJsonData> AiTestMapEditorMode::GetCurrentSkillTree() {
  BattleMapJsonData trees;
  return Attempt([&] { ReadSkillTrees(trees); }) ? std::optional(trees) : std::nullopt;
}

// Builds the map from the form and the live field, and throws for a wrong field. Width and height
// are those of the loaded map, not the typed ones; only RestartAtTypedSize replaces them.
BattleMapJsonData AiTestMapEditorMode::EditedMap() const {
  BattleMapJsonData map = {.Version = mLoaded.Version, .Width = mLoaded.Width, .Height = mLoaded.Height};
  map.IsBossBattle = isBossBattle;
  map.FightPower = checks::Integer(InputFightPower, "Fight Power is Not a number");
  map.MaxFightingHeroNum = checks::Integer(heroNumStr, "Max Heroes is Not a number");
  ReadSkillTrees(map);
  map.EnemyTroopsData = CreateEnemyObj();
  map.WavesData = CreateTroopObj();
  for (const auto& cell : battle::BattleRun::Data().battlePrepareGrid.Cells)
    if (!cell.disabled) map.AvaliableGrid.push_back(cell.id);

  // The editor keeps weights by hero id, but the map wants them by group id, so each hero is
  // looked up among the troops. Groups that are no unit group or have no hero are passed over, and
  // a weight whose hero is no longer on the field is left out.
  for (const auto& [heroId, weight] : SkillCastWeight) {
    for (const Troop& troop : mTroops) {
      const battle::UnitGroup* const units = troop.group->AsUnitGroup();
      if (units && units->Hero && units->Hero->Id == heroId) map.EnemyHeroesCastSkillWeight[units->Id] = weight;
    }
  }
  return map;
}

// Save, Open and MapNames all start from this folder, so the switch changes where maps are looked
// for as well as where they are written.
std::filesystem::path AiTestMapEditorMode::SaveFolder() const {
  return (savesToResources ? Resources::Roots().front() : Files::DataDir()) / MapFolder;
}

// The name, the form and the finished text are checked before the file is touched. MapText changes
// only after the write has succeeded, and no restart is asked for.
bool AiTestMapEditorMode::Save() {
  return Attempt([&] {
    const std::filesystem::path file = MapFileIn(SaveFolder(), mapName);
    const std::string text = CheckedText(EditedMap(), mapName);
    checks::Require(Files::WriteWhole(file, text), "Can not write " + file.string());
    AiTestManager::Instance().MapText = text;
    Say("Saved " + file.string());
    engine::Log::Info("{}", mMessage);
  });
}

std::vector<std::string> AiTestMapEditorMode::MapNames() const {
  std::vector<std::string> names;
  for (const std::filesystem::path file : Files::List(SaveFolder()))
    if (file.extension() == ".json") names.push_back(file.stem().string());
  // Marks the end of the saved names as a count, since push_back can invalidate iterators. Only
  // names behind it are sorted by length later; those of equal length keep their listed order.
  const auto saved = std::ssize(names);
  for (const std::string& path : Resources::List(MapFolder, Resources::Kind::Text)) {
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is the name.
    const std::string name = path.substr(path.rfind('/') + 1);
    // A map that exists in both places is listed once, among the saved ones. Open agrees, as it
    // prefers the saved file.
    if (std::count(names.begin(), names.begin() + saved, name) == 0) names.push_back(name);
  }
  // Level 201 comes before level 1001.
  std::ranges::stable_sort(names.begin() + saved, names.end(), {}, &std::string::size);
  return names;
}

void AiTestMapEditorMode::Open(const std::string& name) {
  Attempt([&] {
    const std::optional<std::string> saved = Files::Read(MapFileIn(SaveFolder(), name));
    const battle::BattleFile file =
        saved ? battle::BattleFile{name, *saved} : battle::BattleFile::Load(MapFolder + "/" + name);
    BattleMapJsonData::Read(file);  // a broken file must not cost the map that is open
    mapName = name;
    RestartOn(file.Text);
  });
}

// Works on its own copy of the map. The numbers, their evenness and the resulting text are checked
// before the restart, so a complaint leaves the running map alone.
void AiTestMapEditorMode::RestartAtTypedSize(BattleMapJsonData map) {
  map.Width = checks::Integer(InputMapX, "Map Width is Not a number");
  map.Height = checks::Integer(InputMapY, "Map Height is Not a number");
  checks::Require(map.Width % 2 == 0 && map.Height % 2 == 0, "Map Width and Height should be divided by 2");
  RestartOn(CheckedText(map, mapName));
}

void AiTestMapEditorMode::NewMap() {
  Attempt([&] {
    BattleMapJsonData empty = {.Version = mLoaded.Version};
    constexpr int FirstAttackerCell = 20;
    for (int cell = FirstAttackerCell; cell < battle::MapSettings::PrepareGridCells; ++cell)
      empty.AvaliableGrid.push_back(cell);
    RestartAtTypedSize(empty);
    // Renamed last: if the typed size is refused, the open map keeps its name.
    mapName = "untitled";
  });
}

void AiTestMapEditorMode::Resize() {
  // EditedMap is called inside Attempt, so its complaints are caught too. Unsaved edits come
  // along, because the map is built from the field and not from a file.
  Attempt([&] { RestartAtTypedSize(EditedMap()); });
}

}  // namespace tools
