#include "tools/playground/boid_config_modifier.h"

#include "battle/rules/battle_config.h"
#include "tools/playground/panel_rows.h"

namespace tools {

COMPONENT(tools::BoidConfigModifier, engine::Component)

void BoidConfigModifier::Draw() {
  for (const battle::Settings::Setting& setting : battle::BoidConfig::All.List()) {
    if (!SettingRow(setting)) continue;
    core::FInt* const value = std::get<battle::Settings::Value<core::FInt>>(setting.value).now;
    mEdited[value] = *value;
  }
}

void BoidConfigModifier::Update() {
  for (const auto& [value, edited] : mEdited) *value = edited;
}

}  // namespace tools
