/*
 * Finds the game's sheets, keeps them in memory and looks up cells in them. The other functions
 * reach a sheet by its table name through SheetOf, so the first use of a table reads its file.
 */
#include "sheets.h"

#include <map>

#include "engine/base/files.h"
#include "engine/base/resources.h"

const data::CsvSpreadSheet& SheetOf(std::string_view table) {
  // Callers hold references to these sheets. A std::map doesn't move its entries when others are
  // added, so those stay valid.
  static std::map<std::string, data::CsvSpreadSheet, std::less<>> sheets;
  if (const auto known = sheets.find(table); known != sheets.end()) return known->second;
  const bool isPath = table.find('/') != table.npos;
  const auto file =
      engine::Resources::Find(fmt::format("{}{}", isPath ? "" : "CSV/", table), engine::Resources::Kind::Text);
  if (!file) throw std::runtime_error(fmt::format("there is no sheet {}", table));
  return sheets.try_emplace(std::string(table), engine::Files::Read(*file).value(), *file).first->second;
}

int RowsOf(std::string_view table) { return int(SheetOf(table).Records().size()); }

Item CellOf(std::string_view table, const Record& record, std::string_view column) {
  return CellOf(SheetOf(table), record, column);
}

Item CellOf(std::string_view table, int key, std::string_view column) {
  for (const Record& record : SheetOf(table).Records())
    if (record.KeyValue == key) return CellOf(table, record, column);
  throw std::runtime_error(fmt::format("{} has no record {}", table, key));
}

std::vector<Item> ItemsOf(std::string_view table, std::string_view record, std::string_view column) {
  const data::CsvSpreadSheet& sheet = SheetOf(table);
  const auto found = std::ranges::find(sheet.Records(), record, &Record::KeyName);
  // The column is looked up only once the record is found.
  return found == sheet.Records().end() ? std::vector<Item>() : ItemsOf(sheet, *found, sheet.GetHeaderRecord(column));
}

bool Filter::Takes(std::string_view table, const Record& record) const {
  // `isExcept` flips the answer: with it, a cell TRUE and the values "true" match, and the record
  // is left out.
  return column.empty() ||
         IsAmong(engine::LowerCase(CellOf(table, record, column).text), engine::LowerCase(values)) != isExcept;
}
