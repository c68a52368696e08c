// Turns sheets and texts into the binary forms that the game loads:
//
//   datapack <resources> <C++ sources> <output folder>
//   datapack <resources> <C++ sources>                    only checks the calls that fill texts, which is quick
//
// Whatever is wrong is shown with file, row and column, and then nothing is packed.
#include <cstdio>

#include "data/csv_manager.h"
#include "data/table.h"
#include "engine/base/resources.h"
#include "sheets.h"
#include "texts.h"

int main(int count, char** arguments) try {
  if (count != 3 && count != 4) throw std::runtime_error("usage: datapack <resources> <sources> [<output>]");
  std::filesystem::path resources = arguments[1];
  Report report;
  std::vector<TextSource> texts = ReadTextSources(resources / "Localization");
  CheckCallers(texts, arguments[2], report);
  if (count == 3) return report.Finish() ? 0 : 1;

  std::filesystem::path output = arguments[3];
  engine::Resources::Roots() = {resources, output};
  CompleteTexts(texts, report);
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
