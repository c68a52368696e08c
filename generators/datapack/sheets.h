#pragma once
#include <filesystem>

#include "report.h"

// Checks the sheets of all tables and dialogues; `resources` holds the folders CSV and Dialog. What the game would read
// as 0, skip or meet only in play is an error here.
void CheckSheets(const std::filesystem::path& resources, Report& report);
