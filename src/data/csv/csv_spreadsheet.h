#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/csv/column_types.h"
#include "data/csv/csv_reader.h"

namespace data {

// What to do about a list that doesn't fill the rows of its record.
std::string_view HowToFill(const ColumnType& list);

// One CSV text as a table: a row of typed headers, then records.
//
//   _ID,_VALUE,Name:string,Cost:int[],#Remark:string
//   ITEM_GOLD,1,Gold,5,anything
//   ,,,7,
//
// A record is a row with a key and the rows below it that have none. `_ID` and `_VALUE` make a key-value table,
// `_INDEX` alone (0, 1, 2, ...) a list; columns whose name begins with "#" are comments. Within a record the filled
// cells of a column start in its first row and have no gap. Whether a cell fits its column's type shows only when it
// is read. All rows and columns count from 0, and row 0 is the header.
class CsvSpreadSheet {
 public:
  enum class EKind { None, ListRecord, DicRecord };

  struct HeaderRecord {
    std::string Name;
    const ColumnType* Type;
    int Index;  // of the column in the text; comment columns count
  };
  struct Record {
    std::string KeyName;  // the `_ID` cell, or `_INDEX` in a list
    int KeyValue;
    int StartRow;
    int Height;
    int Index;
    std::vector<int> HeaderContentLength;  // filled cells of each column of the text
  };

  // The game lets rows pass of which data is lost: values that need a key of their own, a key that is no number, more
  // cells than the header has, a line break, behind which other rows may be hidden. The data build refuses them.
  enum class ELoss { Allowed, Refused };

  // Reads and checks everything, or throws CsvError. `fileName` stands in messages only.
  explicit CsvSpreadSheet(std::string_view content, std::string fileName = {}, ELoss loss = ELoss::Allowed);

  const std::string CsvFileName;
  EKind Kind() const { return mKind; }
  const std::vector<HeaderRecord>& Header() const { return mHeader; }  // without the comments
  const std::vector<Record>& Records() const { return mRecords; }

  // These throw CsvError for what the sheet doesn't have.
  const Record& GetRecord(int index) const;
  const Record& GetRecord(std::string_view keyName) const;
  const HeaderRecord& GetHeaderRecord(std::string_view name) const;
  const std::string& GetValue(int row, int column) const { return mReader.ReadCell(row, column); }

 private:
  const HeaderRecord* FindHeader(std::string_view name) const;
  void ParseHeader();
  void ParseHeaderCell(const std::string& cell, int column);
  void CheckDuplicateColumns() const;
  void DecideKind();
  void CheckNothingIsLost() const;
  void CheckRowWithoutKey(int row, int keyColumn) const;
  void ParseBody();
  // Nothing for a key that is no number: it is logged, and the record left out.
  std::optional<int> ParseKey(const std::string& key, int row, int column, bool lastRecord) const;
  void CheckKeys() const;
  void CountFilledCells(Record& record) const;

  CsvReader mReader;
  std::vector<HeaderRecord> mHeader;
  std::vector<Record> mRecords;
  EKind mKind = EKind::None;
};

}  // namespace data
