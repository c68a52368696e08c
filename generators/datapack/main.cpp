// Turns sheets and texts into the binary forms that the game loads:
//
//   datapack [--draft] <resources> <C++ sources> <output folder>
//
// Whatever is wrong is shown with file, row and column, and then nothing is packed. With --draft, texts, pictures and
// other things that are still to be made are only counted.
#include <cstdio>

#include "data/csv_manager.h"
#include "data/table.h"
#include "engine/base/resources.h"
#include "sheets.h"
#include "texts.h"

int main(int count, char** arguments) try {
  std::vector<std::string> words(arguments + 1, arguments + count);
  bool draft = std::erase(words, "--draft") > 0;
  if (words.size() != 3) throw std::runtime_error("usage: datapack [--draft] <resources> <sources> <output>");
  std::filesystem::path resources = words[0], output = words[2];
  engine::Resources::Roots() = {resources, output};

  Report report(draft);
  std::vector<TextSource> texts = ReadTextSources(resources / "Localization");
  CompleteTexts(texts, report);
  CheckCallers(texts, words[1], report);
  CheckSheets(resources, report);
  if (!report.Finish()) return 1;

  PackTexts(texts, output / "LocalizationBin");
  data::CsvManager::Init();
  for (const data::TableInfo* table : data::LoadedTables()) {
    table->Serialize(output / fmt::format("CsvBin/{}.bytes", table->name));
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "datapack: %s\n", error.what());
  return 1;
}
