// Holds sheets and maps to the rules that the code relies on. It runs after datapack, so every cell can be read.
//
//   rulecheck <resources>...    the first folder that has a file counts, as in the game
//
// A breach is shown with file, row and column (in a map: its key) and with the reason for the rule.
#include <cstdio>

#include "battle/rules/battle_config.h"
#include "battle/rules/battle_gizmo_config.h"
#include "data/csv_manager.h"
#include "engine/base/resources.h"
#include "rules.h"

int main(int count, char** arguments) try {
  if (count < 2) throw std::runtime_error("usage: rulecheck <resources>...");
  engine::Resources::Roots().assign(arguments + 1, arguments + count);
  battle::BattleConfig::Init();
  battle::BoidConfig::Init();
  battle::BattleGizmoConfig::Init();
  data::CsvManager::Init();
  Report report;
  CheckValues(report);
  if (!report.Finish()) return 1;  // setting up a battle relies on the values
  CheckSkills(report);
  CheckStory(CheckMaps(report), report);
  return report.Finish() ? 0 : 1;
} catch (const std::exception& error) {
  std::fprintf(stderr, "rulecheck: %s\n", error.what());
  return 1;
}
