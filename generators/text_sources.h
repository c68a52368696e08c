// The texts of the game as people write them: resources/Localization/*.csv, a row a text, `id,key,en,cn,cnt`.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

struct TextSource {
  std::string file;  // and row, from 1: where the text stands
  int row;
  int id;
  std::string key;
  std::string en, cn, cnt;  // English, Simplified and Traditional Chinese
};

// All texts by id. Throws when a row is malformed or an id or key stands twice.
std::vector<TextSource> ReadTextSources(const std::filesystem::path& folder);

// The content of a file. Of a sheet, what its reader would spoil or drop is refused with its row.
std::string ReadSourceFile(const std::filesystem::path& file);
