// How far a skill reaches and how long it lasts: one JSON object of whole numbers for each skill, in the file below
// SkillConfigFiles/ that the skill's record names.
#pragma once
#include <string>
#include <string_view>

#include "battle/core/kinds.h"
#include "core/json.h"

namespace battle {

// The values of one file. A key that is missing or is no whole number throws std::runtime_error with file and key, so
// a skill reads all of its keys when it is made.
class SkillSettings {
 public:
  SkillSettings() = default;
  SkillSettings(std::string file, core::JSONObject values) : mFile(std::move(file)), mValues(std::move(values)) {}

  bool Has(std::string_view key) const { return mValues.HasField(key); }
  int Int(std::string_view key) const;
  int Count(std::string_view key, int least = 1) const;  // also throws below `least`: for divisors and repeats
  FInt Number(std::string_view key) const { return Int(key); }
  FInt Percent(std::string_view key) const { return Number(key) / 100; }              // as a share: 30 gives 0.3
  FInt Degrees(std::string_view key) const { return Number(key) / FInt::OneRadian; }  // in radians

 private:
  [[noreturn]] void Fail(std::string_view key, std::string_view fault) const;

  std::string mFile;
  core::JSONObject mValues;
};

struct SkillConfig {
  static void Init();           // reads the files, once in the life of the program
  static void ReadAllConfig();  // reads them anew; a file that cannot be used is logged
  // A skill without a usable file has settings without keys. The reference stays good.
  static const SkillSettings& GetConfig(int rid);
  // For tests and tools: gives a skill other values until the next ReadAllConfig.
  static void Replace(int rid, std::string_view json);
};

}  // namespace battle
