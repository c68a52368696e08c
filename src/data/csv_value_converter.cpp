/*
 * Turns the filled cells of one column in one record into a typed value. Each column type pairs a
 * parser for a single text with a shape: one value, one value a row, one split cell, or a split
 * cell a row. The macro at the end joins the two into a reader, which finds record and column
 * through Cells and lets the parser's errors pass to its caller.
 */
#include "data/csv_value_converter.h"

#include "data/record_ids.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"

namespace data {

namespace {

// The filled cells of one column in one record.
struct Cells {
  // Keeps references into the sheet, which must therefore outlive this object and the views it
  // hands out.
  Cells(const CsvSpreadSheet& sheet, int index, std::string_view headerName)
      : sheet(sheet), record(sheet.GetRecord(index)), column(sheet.GetHeaderRecord(headerName).Index) {}
  // The lengths are counted for the columns of the text, comments included, so the column must be
  // HeaderRecord::Index and not a place in Header().
  int Count() const { return record.HeaderContentLength[column]; }
  std::string_view operator[](int i) const { return sheet.GetValue(record.StartRow + i, column); }

  const CsvSpreadSheet& sheet;
  const CsvSpreadSheet::Record& record;
  int column;
};

template <auto Parse>
using Parsed = decltype(Parse(std::string_view()));

template <auto Parse>
Parsed<Parse> One(const Cells& cells) {
  // The first row is there even when the column has no filled cell; the parser then gets an empty
  // text and returns its empty value.
  return Parse(cells[0]);
}

template <auto Parse>
std::vector<Parsed<Parse>> Rows(const Cells& cells) {
  std::vector<Parsed<Parse>> values;
  for (int i = 0; i < cells.Count(); ++i) values.push_back(Parse(cells[i]));
  return values;
}

template <auto Parse>
std::vector<Parsed<Parse>> SplitText(std::string_view text) {
  std::vector<Parsed<Parse>> values;
  for (std::string_view part : SplitCell(text)) values.push_back(Parse(part));
  return values;
}

template <auto Parse>
std::vector<Parsed<Parse>> Line(const Cells& cells) {
  // Without this test an empty cell would give a list of one empty value, as in LineAlways.
  if (cells[0].empty()) return {};
  return SplitText<Parse>(cells[0]);
}

// An empty cell gives one empty value.
template <auto Parse>
std::vector<Parsed<Parse>> LineAlways(const Cells& cells) {
  return SplitText<Parse>(cells[0]);
}

template <auto Parse>
std::vector<std::vector<Parsed<Parse>>> RowsOfLines(const Cells& cells) {
  std::vector<std::vector<Parsed<Parse>>> values;
  // Cells "1|2" and "3" below each other give {{1, 2}, {3}} with ParseInt.
  for (int i = 0; i < cells.Count(); ++i) values.push_back(SplitText<Parse>(cells[i]));
  return values;
}

std::string ParseString(std::string_view text) { return std::string(text); }

template <class Vector>
Vector ParseVector(std::string_view text) {
  Vector vector{};
  if (text.empty()) return vector;
  auto parts = engine::Split(text, ",");
  // Too few parts throw, while parts beyond the vector's length are not read: "1,2,3" as a Vec2
  // gives (1, 2).
  if (parts.size() < static_cast<std::size_t>(vector.length())) throw FormatError(text, "a vector");
  for (int i = 0; i < vector.length(); ++i) vector[i] = ParseFloat(parts[i]);
  return vector;
}

}  // namespace

core::Decimal CsvValueConverter::ParseDecimal(std::string_view text) {
  if (text.empty()) return {};
  auto value = core::Decimal::TryParse(text);
  if (!value) throw FormatError(text, "a decimal number");
  return *value;
}

engine::Vec2 CsvValueConverter::ParseVector2(std::string_view text) { return ParseVector<engine::Vec2>(text); }
engine::Vec3 CsvValueConverter::ParseVector3(std::string_view text) { return ParseVector<engine::Vec3>(text); }

int CsvValueConverter::ParseCsvRecordId(std::string_view text) {
  if (text.empty()) return 0;
  auto id = FindRecordId(text);
  if (!id) engine::Log::Error("can not parse {}", text);
  return id.value_or(0);
}

int CsvValueConverter::ParseCsvLoc(std::string_view text) {
  // Needs only the constant key list, so it works before the texts of any language are loaded.
  return text.empty() ? 0 : LocalizationCsvData::IdRecordValue.at(text);
}

// The braces build the Cells from the reader's three arguments.
#define X(word, reader, cells, parse, value)                                                             \
  value CsvValueConverter::reader(const CsvSpreadSheet& sheet, int index, std::string_view headerName) { \
    return cells<parse>({sheet, index, headerName});                                                     \
  }
DATA_COLUMN_TYPES(X)
#undef X

}  // namespace data
