/*
 * Turns the state of the running battle into a hash or a text, and uses the hashes to find the
 * first step at which a replay leaves its recording. One walk over the managers feeds both forms.
 * A recording goes to JSON and back with its hashes as hex text. CheckReplay() needs a battle that
 * is set up: it starts the record there, then steps and compares in turn.
 */
#include "battle/run/battle_recording.h"

#include <charconv>

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/core/battle_place.h"
#include "battle/core/hero_soul.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/projectiles/projectile_manager.h"
#include "battle/run/battle_run.h"
#include "battle/run/skill_time.h"
#include "battle/setup/files/json_reader.h"
#include "battle/skills/skill_ai.h"
#include "battle/skills/skill_manager.h"
#include "battle/state_walk.h"
#include "core/json.h"
#include "core/random.h"
#include "engine/base/files.h"

namespace battle {
namespace {

constexpr int MaxRecordedSteps = 60 * 60 * 25;  // an hour, which is what a file has room for

void WalkBattle(StateWalk& walk) {
  BattleData::Walk(walk);
  // A copy's next number shows whether the same draws were made.
  walk.Begin("nextDraw", core::LCG(core::SyncRandom::Sync).Range(0, INT32_MAX));
  walk("automatic", BattleRun::IsAutomaticBattle());
  SkillTime::Walk(walk);
  SkillAI::Walk(walk);
  HeroSoulManager::Walk(walk);
  BattleGroupManager::Walk(walk);
  BattleObjectManager::Walk(walk);
  SkillManager::Walk(walk);
  ProjectileManager::Walk(walk);
  BattlePlaceManager::Walk(walk);
}

// Pads to sixteen digits, so 255 becomes 00000000000000ff. As text a hash keeps all 64 bits, which
// a JSON number read as a double would not.
std::string HashText(std::uint64_t hash) { return fmt::format("{:016x}", hash); }

std::uint64_t ReadHash(const JsonReader& json) {
  const std::string& text = json.Text();
  std::uint64_t hash = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), hash, 16);
  // The whole text has to be one hex number: "12g" stops before the g, an empty text has no
  // digits, and a value beyond 64 bits overflows.
  if (error != std::errc() || end != text.data() + text.size()) json.Fail("is no hash");
  return hash;
}

}  // namespace

std::uint64_t HashBattleState() {
  // Part of the state is hashed only in turns, and the frame count tells the walk whose turn it
  // is. Hashes taken at different counts can't be compared.
  StateWalk walk = StateWalk::OfStep(BattleData::TotalFrameCount);
  WalkBattle(walk);
  return walk.Hash();
}

std::string DumpBattleState() {
  std::string dump;
  StateWalk walk(&dump);
  WalkBattle(walk);
  return dump + "\n";
}

core::JSONObject BattleRecording::ToJsonObject() const {
  core::JSONObject origin(core::JSONObject::Type::Object);
  for (const auto& [name, digest] : MadeWith) origin.Add(name, digest);
  return JsonMembers({{"replay", Replay.ToJsonObject()},
                      {"step_hashes", JsonArray(StepHashes, HashText)},
                      {"made_with", std::move(origin)}});
}

BattleRecording BattleRecording::Read(const BattleFile& file) {
  const JsonReader json(file);
  // A file without this key is a bare replay record. Its StepHashes stay empty, so CheckReplay()
  // starts it but compares nothing.
  if (!json.Has("replay")) return {ReplayJsonData::FromJsonObject(json)};
  BattleRecording recording{ReplayJsonData::FromJsonObject(json["replay"])};
  // A bare record may lack terms, as the start then takes those of the battle set up. Beside
  // hashes that won't do: other terms could change the fight and make every comparison
  // meaningless.
  if (!recording.Replay.Terms) json.Fail("comes from an older version of the game, which left out the battle's terms");
  for (const JsonReader& hash : json["step_hashes"].Elements(MaxRecordedSteps))
    recording.StepHashes.push_back(ReadHash(hash));
  if (!json.Has("made_with")) return recording;
  const JsonReader origin = json["made_with"];
  for (const std::string& name : origin.Tree().keys) recording.MadeWith[name] = origin[name].Text();
  return recording;
}

std::string BattleRecording::DescribeDifference(int step) const {
  std::string cause;
  if (MadeWith.empty())
    cause = "An older version of the game recorded this battle. ";
  else if (const std::string changes = ChangesSince(MadeWith); !changes.empty())
    cause = fmt::format("This battle was recorded with another program or other data ({}). ", changes);
  return fmt::format("{}The replay differs from its original in step {}", cause, step);
}

std::string ReplayDifference::Write(const std::filesystem::path& name) const {
  const std::string recorded = name.string() + ".recorded.txt";
  const std::string replayed = name.string() + ".replayed.txt";
  const bool written = engine::Files::WriteWhole(recorded, Recorded) && engine::Files::WriteWhole(replayed, Replayed);
  return fmt::format("{}: {} {} {}", Description, written ? "diff" : "could not write", recorded, replayed);
}

std::optional<ReplayDifference> CheckReplay(const BattleRecording& recording) {
  BattleRun::StartReplay(recording.Replay);
  for (int step = 0; step < std::ssize(recording.StepHashes); ++step) {
    // Entry 0 belongs to the state that StartReplay() leaves, so it is compared before any step.
    // Three hashes take two steps.
    if (step > 0) BattleRun::Step();
    const std::uint64_t hash = recording.StepHashes[step];
    if (HashBattleState() == hash) continue;
    // A recording read from JSON has hashes but no states; the recorded side of the diff is then
    // just the hash.
    const bool hasState = step < std::ssize(recording.StepStates);
    return ReplayDifference{step, hasState ? recording.StepStates[step] : fmt::format("hash {}\n", HashText(hash)),
                            DumpBattleState(), recording.DescribeDifference(step)};
  }
  return std::nullopt;
}

}  // namespace battle
