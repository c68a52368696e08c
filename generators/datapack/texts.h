#pragma once
#include <filesystem>

#include "../text_sources.h"
#include "report.h"

// Fills in what is left open: Traditional Chinese comes from Simplified. Every text must be there in every language,
// and none may use a name that has been replaced.
void CompleteTexts(std::vector<TextSource>& texts, Report& report);

// Finds the calls of Loc::Str that name a text, in the C++ files below `sources`, and refuses texts that ask for more
// values than such a call gives.
void CheckCallers(const std::vector<TextSource>& texts, const std::filesystem::path& sources, Report& report);

// Writes one table a language: Localization_CN, _CNT and _EN.
void PackTexts(const std::vector<TextSource>& texts, const std::filesystem::path& folder);
