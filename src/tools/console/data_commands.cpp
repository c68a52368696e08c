#include "tools/console/data_commands.h"

#include <cmath>

#include "battle/setup/files/record_json.h"
#include "data/csv_manager.h"
#include "data/tables/Characters.h"
#include "engine/base/log.h"
#include "engine/widgets/interface_tween.h"
#include "tools/console/vell_command.h"

namespace tools {

static void LogRawTable(float (*valueAt)(float)) {
  constexpr int Steps = 256;
  std::string line;
  for (int i = 0; i <= Steps; ++i) line += fmt::format("{}, ", core::FInt(valueAt(float(i) / Steps)).RawValue);
  engine::Log::Info("{}", line);
}

void DataCommands::Create_FixNum() { engine::Log::Info("3.1415926 {}", core::FInt::PI.RawValue); }

void DataCommands::CreateAsin() {
  LogRawTable([](float x) { return std::asin(x); });
}

void DataCommands::CreateDeAsin() {
  LogRawTable([](float x) { return std::sqrt(1 - x * x); });
}

void DataCommands::TestBattleUnitDataSerialization() {
  data::CsvManager::Init();
  for (const auto& [rid, row] : data::CharactersCsvData::Data) {
    const battle::BattleUnitParam param(rid);
    const battle::JsonReader json(battle::ToJsonObject(param), fmt::format("soldier {}", rid));
    const bool equal = battle::FromJsonObject<battle::BattleUnitParam>(json) == param;
    engine::Log::Info("test equal {}", equal ? "success" : "failed");
  }
}

void DataCommands::RestartAll(const std::string& id) {
  const engine::Object* target = VellCommand::Callee();
  if (!target) return;
  for (engine::InterfaceTween* tween : target->AllBelow<engine::InterfaceTween>(false))
    if (std::to_string(tween->group) == id) tween->Play();
}

}  // namespace tools
