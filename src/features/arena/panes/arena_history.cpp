/*
 * Stores the battles as Base64 text of an encoded message, under one key of the arena save. Append
 * and MarkRevenged each load the whole list, change it and write it back, so nothing is held in
 * memory between calls.
 */
#include "features/arena/panes/arena_history.h"

#include "core/base64.h"
#include "core/save_store.h"
#include "engine/base/log.h"
#include "proto/arena.sproto.h"
#include "proto/sproto.h"

namespace features::arena_history {

using core::VellSave;
using Stored = state::wire::ArenaGetBattleHistory::response;

constexpr std::string_view CacheKey = "__ArenaDefendCache__";

static void Save(const Battles& battles) {
  VellSave::GetSaveObj(VellSave::ARENA_SAVE)
      .SetString(CacheKey, core::EncodeBase64(proto::Encode(Stored{.battles = battles})));
  VellSave::Save(VellSave::ARENA_SAVE);
}

Battles Load() {
  const std::string text = VellSave::GetSaveObj(VellSave::ARENA_SAVE).GetString(CacheKey);
  if (text.empty()) return {};
  try {
    Stored stored;
    proto::Decode(core::DecodeBase64(text), stored);
    return stored.battles;
  } catch (const std::exception& error) {
    // Text that can't be decoded counts as an empty history, so the next Append with new battles
    // writes over it.
    engine::Log::Warning("Can't read the history of the arena: {}", error.what());
    return {};
  }
}

// Gives 0 for an empty list, and doesn't depend on the order of the battles.
std::int64_t MaxId(const Battles& battles) {
  std::int64_t id = 0;
  for (const auto& battle : battles) id = std::max(id, +battle->id);
  return id;
}

Battles Append(const Battles& newer) {
  Battles battles = Load();
  if (newer.empty()) return battles;
  battles.insert(battles.end(), newer.begin(), newer.end());
  // The oldest stand in front: 28 kept and 5 new make 33, so the first 3 go.
  if (battles.size() > MostKept) battles.erase(battles.begin(), battles.end() - MostKept);
  Save(battles);
  return battles;
}

void MarkRevenged(std::int64_t battleId) {
  const Battles battles = Load();
  // The list is const, but its elements point to records that can be changed, so Save writes the
  // mark.
  for (const auto& attack : battles)
    if (attack->id == battleId) attack->revenged = true;
  Save(battles);
}

}  // namespace features::arena_history
