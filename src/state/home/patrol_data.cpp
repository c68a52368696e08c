#include "state/home/patrol_data.h"

#include <nlohmann/json.hpp>

#include "core/save_store.h"
#include "engine/base/log.h"

namespace state {
namespace {

using core::TimeUtility, core::VellSave;

constexpr std::string_view Key = "PatrolSaveData";

std::string ToText(core::DateTime time) { return std::to_string(TimeUtility::ToServerTime(time)); }
core::DateTime ToTime(const nlohmann::json& text) {
  return TimeUtility::ToClientTime(std::stoll(text.get<std::string>()));
}

}  // namespace

PatrolHeroSaveData PatrolHeroSaveData::Load() {
  std::string text = VellSave::GetSaveObj(VellSave::PATROL_SAVE).GetString(Key);
  if (text.empty()) return {};
  try {
    nlohmann::json json = nlohmann::json::parse(text);
    PatrolHeroSaveData data;
    data.GetDataFromServerTime = ToTime(json.at("GetDataFromServerTimeString"));
    data.RefreshHeroDataTimes = ToTime(json.at("RefreshHeroDataTimeString"));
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
