/*
 * Keeps the walkers' record as one JSON text in the patrol save. Save writes both times and both
 * lists together, and Load builds the record anew, with the defaults for what it can't use. Times
 * are stored as server time in text and turned back on reading, so ToText and ReadTime must agree
 * on the form.
 */
#include "state/home/patrol_data.h"

#include <nlohmann/json.hpp>

#include "core/save_store.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace state {
namespace {

using core::TimeUtility, core::VellSave;

constexpr std::string_view Key = "PatrolSaveData";

std::string ToText(core::DateTime time) { return std::to_string(TimeUtility::ToServerTime(time)); }

// Leaves `time` as it is when the entry is missing or unreadable.
void ReadTime(const nlohmann::json& json, const char* key, core::DateTime& time) try {
  // The assignment comes last, after the steps that can throw, and the exception ends in this
  // function, so Load goes on with the other entries.
  time = TimeUtility::ToClientTime(engine::ParseNumber<std::int64_t>(json.at(key).get<std::string>()).value());
} catch (const std::exception& error) {
  engine::Log::Warning("Can't read the patrol's {}: {}", key, error.what());
}

}  // namespace

PatrolHeroSaveData PatrolHeroSaveData::Load() {
  std::string text = VellSave::GetSaveObj(VellSave::PATROL_SAVE).GetString(Key);
  if (text.empty()) return {};
  try {
    nlohmann::json json = nlohmann::json::parse(text);
    PatrolHeroSaveData data;
    ReadTime(json, "GetDataFromServerTimeString", data.GetDataFromServerTime);
    ReadTime(json, "RefreshHeroDataTimeString", data.RefreshHeroDataTimes);
    // A missing list throws, unlike a missing time, and drops the whole record with the times read
    // above.
    json.at("PatrolingPlayerId").get_to(data.PatrolingPlayerId);
    json.at("PatroledPlayerId").get_to(data.PatroledPlayerId);
    return data;
  } catch (const std::exception& error) {
    engine::Log::Warning("Can't read who walked about at home: {}", error.what());
    return {};
  }
}

void PatrolHeroSaveData::Save() const {
  nlohmann::ordered_json json = {{"GetDataFromServerTimeString", ToText(GetDataFromServerTime)},
                                 {"RefreshHeroDataTimeString", ToText(RefreshHeroDataTimes)},
                                 {"PatrolingPlayerId", PatrolingPlayerId},
                                 {"PatroledPlayerId", PatroledPlayerId}};
  VellSave::GetSaveObj(VellSave::PATROL_SAVE).SetString(Key, json.dump());
  VellSave::Save(VellSave::PATROL_SAVE);
}

}  // namespace state
