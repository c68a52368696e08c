#pragma once
#include <filesystem>

#include "report.h"

// Checks the sheets of all tables and dialogues; `resources` holds the folders CSV and Dialog. A value that the game
// would read as 0 or skip, or that would fail only during play, is an error here.
void CheckSheets(const std::filesystem::path& resources, Report& report);
