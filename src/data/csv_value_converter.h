#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/decimal.h"
#include "data/csv/csv_spreadsheet.h"
#include "data/csv/parse.h"
#include "engine/base/maths.h"

namespace data {

// Reads the cells of a sheet as values. Column readers are named after what they return; "Line" splits the record's
// first cell at "|" and "#", "Array" takes one value a row, "Array2" one split cell a row.
//
// An empty cell is zero, false or an empty text. A cell that doesn't fit throws std::runtime_error, and so does the
// name of a text that doesn't exist; an unknown name in an `id` column is logged and reads as 0.
struct CsvValueConverter {
  static core::Decimal ParseDecimal(std::string_view text);
  static engine::Vec2 ParseVector2(std::string_view text);  // "1.5,2"
  static engine::Vec3 ParseVector3(std::string_view text);
  static int ParseCsvRecordId(std::string_view text);
  static int ParseCsvLoc(std::string_view text);

  // `index` is the record's place in the sheet.
#define X(word, reader, cells, parse, value) \
  static value reader(const CsvSpreadSheet& sheet, int index, std::string_view headerName);
  DATA_COLUMN_TYPES(X)
#undef X
};

}  // namespace data
