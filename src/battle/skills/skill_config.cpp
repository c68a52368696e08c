/*
 * Loads the JSON settings of the skills and hands them out by record id. They sit in one shared
 * map that is filled at the first request, and each entry carries a name for its error messages. A
 * bad file is only logged on loading; the exception comes when a skill reads a key that it needs.
 */
#include "battle/skills/skill_config.h"

#include <cmath>
#include <map>
#include <stdexcept>

#include "data/tables/Skill.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace battle {
namespace {

std::map<int, SkillSettings>& SettingsBySkill() {
  static std::map<int, SkillSettings> settings;
  return settings;
}

SkillSettings LoadSkillSettings(int rid, const std::string& name) {
  if (name.empty()) return {fmt::format("Skill {} without a ConfigFile", rid), {}};
  const std::string path = "SkillConfigFiles/" + name;
  core::JSONObject values = core::JSONObject::Parse(engine::Resources::Text(path).value_or(""));
  if (values.type != core::JSONObject::Type::Object)
    engine::Log::Error("{} of skill {} is missing or is no JSON object", path, rid);
  return {path, std::move(values)};
}

}  // namespace

int SkillSettings::Int(std::string_view key) const {
  const core::JSONObject* const value = mValues.GetField(key);
  if (!value) Fail(key, "is missing");
  // The range is tested before the conversion, since a number that does not fit into an int has no
  // defined result. 2.5 is refused, 3.0 passes.
  if (value->type != core::JSONObject::Type::Number || value->n != std::floor(value->n) ||
      std::abs(value->n) > INT32_MAX)
    Fail(key, "is no whole number of 32 bits");
  return value->i();
}

int SkillSettings::Count(std::string_view key, int least) const {
  const int count = Int(key);
  if (count < least) Fail(key, fmt::format("must be at least {}", least));
  return count;
}

void SkillSettings::Fail(std::string_view key, std::string_view fault) const {
  throw std::runtime_error(fmt::format("{}: key {} {}", mFile, key, fault));
}

void SkillConfig::Init() {
  if (SettingsBySkill().empty()) ReadAllConfig();
}

void SkillConfig::ReadAllConfig() {
  for (const auto& [rid, record] : data::SkillCsvData::Data)
    SettingsBySkill()[rid] = LoadSkillSettings(rid, record.ConfigFile);
}

const SkillSettings& SkillConfig::GetConfig(int rid) {
  // An unknown id gets empty settings, so the lookup succeeds and only the reading of a key fails.
  static const SkillSettings None("Unknown skill", {});
  Init();
  const auto found = SettingsBySkill().find(rid);
  return found == SettingsBySkill().end() ? None : found->second;
}

void SkillConfig::Replace(int rid, std::string_view json) {
  // Needed first: an entry put into an empty map would make Init believe that the files had been
  // read.
  Init();
  SettingsBySkill()[rid] = {fmt::format("Settings of skill {}", rid), core::JSONObject::Parse(json)};
}

}  // namespace battle
