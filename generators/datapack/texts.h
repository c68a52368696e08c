#pragma once
#include <filesystem>

#include "../text_sources.h"
#include "cells.h"

// Checks a text that is given in each language, English first: none is missing, their placeholders are the same, and no
// name has been replaced (names.h).
void CheckText(std::string_view key, const std::vector<Item>& languages, Report& report);

// Converts missing Traditional Chinese texts from the Simplified ones, then checks all texts.
void CompleteTexts(std::vector<TextSource>& texts, Report& report);

// Finds the calls of Loc::Str in the C++ files below `sources`. Refuses texts that ask for more values than a call that
// names them gives, or than any call does: some texts are named only by sheets.
void CheckCallers(const std::vector<TextSource>& texts, const std::filesystem::path& sources, Report& report);

// Writes one table a language: Localization_CN, _CNT and _EN.
void PackTexts(const std::vector<TextSource>& texts, const std::filesystem::path& folder);
