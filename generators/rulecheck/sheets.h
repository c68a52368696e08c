// The game's sheets as they are written, so that a complaint can name its row.
#pragma once
#include "generators/datapack/cells.h"

using Record = data::CsvSpreadSheet::Record;

// The sheet of a table, or of a path like "Dialog/chapter_01", read at the first call and cached. Throws when there is
// no such sheet.
const data::CsvSpreadSheet& SheetOf(std::string_view table);
int RowsOf(std::string_view table);  // number of records

// The first cell of a record in a column. Throws when the sheet lacks the column, or the record with that key.
Item CellOf(std::string_view table, const Record& record, std::string_view column);
Item CellOf(std::string_view table, int key, std::string_view column);
// The items of a column in the record of that name; none when there is no such record.
std::vector<Item> ItemsOf(std::string_view table, std::string_view record, std::string_view column);

// Chooses the records whose cell in `column` is one of the `values`, or with `isExcept` none of them. Letter case
// doesn't count: spreadsheet programs write TRUE for true.
struct Filter {
  std::string_view column, values;  // without a column it chooses all; values are parted by spaces
  bool isExcept = false;

  bool Takes(std::string_view table, const Record& record) const;
};
inline Filter Where(std::string_view column, std::string_view values) { return {column, values}; }
inline Filter Except(std::string_view column, std::string_view values) { return {column, values, true}; }
