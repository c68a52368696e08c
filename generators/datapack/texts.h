#pragma once
#include <filesystem>

#include "../text_sources.h"
#include "report.h"

// Converts missing Traditional Chinese texts from the Simplified ones. Then reports texts that lack a language,
// placeholders that differ between languages, and names that have been replaced (names.h).
void CompleteTexts(std::vector<TextSource>& texts, Report& report);

// Finds the calls of Loc::Str that name a text, in the C++ files below `sources`, and refuses texts that ask for more
// values than such a call gives.
void CheckCallers(const std::vector<TextSource>& texts, const std::filesystem::path& sources, Report& report);

// Writes one table a language: Localization_CN, _CNT and _EN.
void PackTexts(const std::vector<TextSource>& texts, const std::filesystem::path& folder);
