#pragma once
#include <string_view>
#include <vector>

#include "data/csv/csv_spreadsheet.h"
#include "data/csv/parse.h"
#include "report.h"

inline bool IsAmong(std::string_view word, std::string_view words) {  // `words` are separated by spaces
  return std::ranges::count(engine::Split(words, " "), word) > 0;
}

// One value of a sheet, as written there, with its place. The text points into the sheet.
struct Item {
  Report::Place place;
  std::string_view text;
};

// The first cell of a record in a column, perhaps empty. Throws when the sheet lacks the column.
inline Item CellOf(const data::CsvSpreadSheet& sheet, const data::CsvSpreadSheet::Record& record,
                   std::string_view column) {
  const int index = sheet.GetHeaderRecord(column).Index;
  return {{sheet.CsvFileName, record.StartRow + 1, index + 1}, sheet.GetValue(record.StartRow, index)};
}

// The values that a record has in a column: the items of a list, or a single value; none for an empty cell. Of a list
// of lists, each row is one item.
inline std::vector<Item> ItemsOf(const data::CsvSpreadSheet& sheet, const data::CsvSpreadSheet::Record& record,
                                 const data::CsvSpreadSheet::HeaderRecord& column) {
  std::vector<Item> items;
  int rows = column.Type->word.ends_with("[]") ? record.Height : 1;
  for (int row = record.StartRow; row < record.StartRow + rows; ++row) {
    std::string_view cell = sheet.GetValue(row, column.Index);
    if (cell.empty()) break;
    Report::Place place{sheet.CsvFileName, row + 1, column.Index + 1};
    for (std::string_view part : column.Type->word.ends_with("{}") ? data::SplitCell(cell) : std::vector{cell}) {
      items.push_back({place, part});
    }
  }
  return items;
}
