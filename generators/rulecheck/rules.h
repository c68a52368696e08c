// The kinds of rules. The tables must be loaded.
#pragma once
#include <map>
#include <set>

#include "generators/datapack/report.h"

// Checks single columns by the table in value_rules.cpp.
void CheckValues(Report& report);

// Makes every skill with the settings of its file, and looks for settings that no skill reads.
void CheckSkills(Report& report);

// Sets up a battle on every map, and reads every land and every file of special rules. Returns the enemy's heroes and
// troops by level; levels whose map has an error are left out.
using EnemiesOfLevels = std::map<int, std::set<int>>;
EnemiesOfLevels CheckMaps(Report& report);

// Checks that every level, quest, chest and tutorial can be reached and finished.
void CheckStory(const EnemiesOfLevels& enemies, Report& report);
