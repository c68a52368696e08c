// Console commands that print fixed-point tables and check data. All write to the log.
#pragma once
#include <string>

namespace tools {

struct DataCommands {
  static void Create_FixNum();
  // The raw values for 0, 1/256 ... 1, as they would stand in a source file.
  static void CreateAsin();
  static void CreateDeAsin();
  // A line for each soldier: whether his parameters survive their JSON form. That form drops DifferentLevel and the
  // factors, so all of them fail.
  static void TestBattleUnitDataSerialization();
  // Restarts the tweens of that group on the console's current target and below it.
  static void RestartAll(const std::string& id);
};

}  // namespace tools
