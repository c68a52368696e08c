// A map, player, rule or replay file with any content is set up, or refused with an error that names it.
//
// Hardly any random text gets past the first key. So an input that starts with a digit means one of the real files
// below, and the rest of it says which of that file's values to replace, and by what.
#include <cstdio>

#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/map_data.h"
#include "battle/setup/replay_data.h"
#include "core/json.h"
#include "data/csv_manager.h"
#include "engine/base/log.h"

using namespace battle;
using core::JSONObject;

namespace {

enum class Kind { Map, Player, Rules, Replay };
struct Sample {
  Kind kind;
  JSONObject tree;
};
std::vector<Sample> samples;
BattleInitData sound;  // valid data for everything but the file under test

// A replay that the reader accepts must start. Its battle may be silly or break off, but must not crash.
void Play(const ReplayJsonData& replay) {
  engine::LogCapture log;
  BattleRun::Init(replay.MapWidth, replay.MapHeight);
  BattleRun::StartReplay(replay);
  BattleRun::FightToEnd(150);
  BattleRun::Deinit();
}

void Read(Kind kind, const std::string& text) {
  const BattleFile file = {"fuzzed", text};
  BattleInitData input = sound;
  if (kind == Kind::Map) input.BattleMapFile = file;
  if (kind == Kind::Player) input.PlayerDataFile = file;
  if (kind == Kind::Rules) input.JammingRuleDataFile = file;
  try {
    if (kind == Kind::Replay) return Play(ReplayJsonData::Read(file));
    JammingRuleManager::Init(input);
    MapData map;
    map.Init(input);
    for (const ETeamSide side : BothTeams) {
      for (const BattleTroopData& troop : map.GetTroopDataOnSlot(side)) map.GetBattleSlot(troop, side);
    }
  } catch (const std::runtime_error& error) {
    if (std::string_view(error.what()).starts_with("fuzzed: ")) return;
    std::fprintf(stderr, "The error does not name the file: %s\n", error.what());
    std::abort();
  }
}

void Gather(JSONObject& node, std::vector<JSONObject*>& nodes) {
  nodes.push_back(&node);
  for (JSONObject& child : node.list) Gather(child, nodes);
}

// Two bytes choose the value, and two say what becomes of it.
void Replace(JSONObject& tree, std::span<const std::uint8_t, 4> edit) {
  static const JSONObject Odd[] = {
      {},   true,  "",   "None",    "HERO_BAREN", JSONObject::Parse("[]"), JSONObject::Parse("{}"),
      1e99, -1e99, 0.49, INT32_MAX, INT32_MIN};
  constexpr int Offsets[] = {0, -255, 256, 900, 9900};
  std::vector<JSONObject*> nodes;
  Gather(tree, nodes);
  JSONObject& node = *nodes[(edit[0] << 8 | edit[1]) % nodes.size()];
  const std::size_t how = edit[2] % (std::size(Offsets) + 2);
  if (how < std::size(Offsets)) {
    node = Offsets[how] + edit[3];
  } else if (how == std::size(Offsets)) {
    node = Odd[edit[3] % std::size(Odd)];
  } else {
    node = JSONObject(*nodes[edit[3] % nodes.size()]);
  }
}

JSONObject ReplayOfMap(const BattleFile& file) {
  MapData map;
  map.Init(BattleMapJsonData::Read(file), BattleMapPlayerJsonData::Read(*sound.PlayerDataFile));
  ReplayJsonData replay = {.MapWidth = map.Width, .MapHeight = map.Height};
  replay.Team1GroupData.push_back({1, map.GetTroopData(Side::Player)[0].Param, {70, 48}, {-1, 0}, 2, {{60, 44}}});
  replay.Team2GroupData.push_back({2, map.GetTroopData(Side::Ai).back().Param, {50, 48}, {1, 0}});
  for (auto* const side : {&replay.Team1GroupData, &replay.Team2GroupData}) {
    int& soldiers = side->front().TroopParam.CharacterNum;
    soldiers = std::min(soldiers, 3);
  }
  replay.OperatorDic[30] = {{BattleOperator::EKind::CastHeroSkill, 3, 30}};  // unit 3 is the hero, after his soldiers
  replay.Terms = BattleTerms::OfChosenBattle(replay, map);
  replay.Terms->Rules = BattleRules::Read(JsonReader(BattleFile::Load("Map/JammingRule/corps_3")));
  return replay.ToJsonObject();
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  engine::Log::printedFrom = engine::LogLevel::Exception;
  data::CsvManager::Init();
  sound.BattleMapFile = BattleFile::Load("Map/BattleMap/open_field");
  sound.PlayerDataFile = BattleFile::Load("Map/PlayerData/tutorialPlayerData");
  const auto add = [](Kind kind, const std::string& path) {
    samples.push_back({kind, JSONObject::Parse(BattleFile::Load(path).Text)});
  };
  add(Kind::Map, "Map/BattleMap/320");
  add(Kind::Map, "Map/Tutorial_Second_Boss_Battle");
  add(Kind::Player, "Map/PlayerData/tutorialPlayerData");
  add(Kind::Player, "Map/PlayerData/tutorialSwapHeroPlayerData");
  for (const char* const trial : {"1", "2", "3", "4"}) add(Kind::Rules, std::string("Map/JammingRule/corps_") + trial);
  for (const char* const map : {"Map/BattleMap/320", "Map/Tutorial_First_Battle"})
    samples.push_back({Kind::Replay, ReplayOfMap(BattleFile::Load(map))});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  std::span<const std::uint8_t> bytes(data, size);
  if (bytes.empty() || bytes[0] < '0' || bytes[0] > '9') {
    for (const Kind kind : {Kind::Map, Kind::Player, Kind::Rules, Kind::Replay})
      Read(kind, {bytes.begin(), bytes.end()});
    return 0;
  }
  Sample sample = samples.at(bytes[0] - '0');
  bytes = bytes.subspan(1);
  // An edit can replace a value by the whole file, which doubles its size. So there are only a few edits.
  for (int edits = 0; edits < 6 && bytes.size() >= 4; ++edits) {
    Replace(sample.tree, bytes.first<4>());
    bytes = bytes.subspan(4);
  }
  Read(sample.kind, sample.tree.ToString());
  return 0;
}
