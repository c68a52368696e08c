// The three kinds of rules. The tables must be loaded.
#pragma once
#include <map>
#include <set>

#include "generators/datapack/report.h"

// What single columns promise: the table in value_rules.cpp.
void CheckValues(Report& report);

// Sets up a battle on every map, made or drawn, and reads every file of special rules. Gives the heroes and troops
// that stand on the map of each level; a level whose map is refused is left out.
using EnemiesOfLevels = std::map<int, std::set<int>>;
EnemiesOfLevels CheckMaps(Report& report);

// That every level, quest, chest and tutorial can be reached and finished.
void CheckStory(const EnemiesOfLevels& enemies, Report& report);
