#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace data {

// An error in a CSV text. Row and column count from 1; they are -1 where no single cell is at fault.
class CsvError : public std::runtime_error {
 public:
  explicit CsvError(const std::string& text, int row = -1, int column = -1)
      : std::runtime_error(text), row(row), column(column) {}
  const int row, column;
};

// A header that a sheet can't have; its text names file and cell.
class CSVFileException : public CsvError {
 public:
  CSVFileException(std::string_view file, int column, int row, std::string_view message);
  CSVFileException(std::string_view file, std::string_view message);
};

// Splits CSV text into rows of cells, and knows nothing of what they mean.
//
// "," ends a cell; a line feed, a carriage return or both end a row; quotes may open anywhere in a cell, and inside
// them "" stands for one quote. Cells are never trimmed. The last line needs its line end: without one, a single cell
// is dropped and a quoted one is an error. Rows may differ in length.
class CsvReader {
 public:
  void ReadFromString(std::string_view content);  // throws CsvError at a lone quote inside quotes

  int Width() const { return mGrid.empty() ? -1 : static_cast<int>(mGrid[0].size()); }  // of the first row
  int Height() const { return mGrid.empty() ? -1 : static_cast<int>(mGrid.size()); }
  // Both count from 0 and throw CsvError outside the grid.
  const std::vector<std::string>& ReadLine(int row) const;
  const std::string& ReadCell(int row, int column) const;

 private:
  std::vector<std::vector<std::string>> mGrid;
};

}  // namespace data
