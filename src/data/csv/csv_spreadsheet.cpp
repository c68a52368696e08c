#include "data/csv/csv_spreadsheet.h"

#include "data/csv/parse.h"
#include "engine/base/log.h"

namespace data {

std::string_view HowToFill(const ColumnType& list) {
  return list.word.starts_with("id")    ? "write one in each row, be it None"
         : list.word.starts_with("int") ? "write one in each row, be it 0"
                                        : "write one in each row";
}

CsvSpreadSheet::CsvSpreadSheet(std::string_view content, std::string fileName, ELoss loss)
    : CsvFileName(std::move(fileName)) {
  mReader.ReadFromString(content);
  ParseHeader();
  if (loss == ELoss::Refused) CheckNothingIsLost();
  ParseBody();
}

void CsvSpreadSheet::CheckNothingIsLost() const {
  const int keyColumn = GetHeaderRecord(mKind == EKind::ListRecord ? "_INDEX" : "_VALUE").Index;
  for (int row = 1; row < mReader.Height(); ++row) {
    if (std::ssize(mReader.ReadLine(row)) > mReader.Width()) {
      throw CsvError("the row has more cells than the header; a text with a comma stands in quotation marks", row + 1,
                     mReader.Width() + 1);
    }
    for (int column = 0; const std::string& cell : mReader.ReadLine(row)) {
      ++column;
      if (cell.find('\n') != cell.npos)
        throw CsvError("the cell has a line break: write it in one line. Or is a quotation mark missing?", row + 1,
                       column);
    }
    const std::string& key = GetValue(row, keyColumn);
    if (key.empty()) CheckRowWithoutKey(row, keyColumn);
    try {
      ParseInt(key);
    } catch (const FormatError& error) {
      throw CsvError(error.what(), row + 1, keyColumn + 1);
    }
  }
}

// Such a row goes on with the lists of the record above it, and has nothing else.
void CsvSpreadSheet::CheckRowWithoutKey(int row, int keyColumn) const {
  for (const HeaderRecord& column : mHeader) {
    if (GetValue(row, column.Index).empty()) continue;
    if (!column.Type->word.ends_with("[]")) {
      throw CsvError(fmt::format("write the row's {}, or clear its {}: without a key a row only continues lists",
                                 mKind == EKind::ListRecord ? "_INDEX"
                                 : column.Name == "_ID"     ? "_VALUE"
                                                            : "_ID and _VALUE",
                                 column.Name),
                     row + 1, keyColumn + 1);
    }
    if (GetValue(row - 1, column.Index).empty()) {
      throw CsvError(fmt::format("{} has no item here, but one below; {}", column.Name, HowToFill(*column.Type)), row,
                     column.Index + 1);
    }
  }
}

const CsvSpreadSheet::Record& CsvSpreadSheet::GetRecord(int index) const {
  if (index < 0 || index >= static_cast<int>(mRecords.size())) {
    throw CsvError(fmt::format("no record {} in the file {}", index, CsvFileName));
  }
  return mRecords[index];
}

const CsvSpreadSheet::Record& CsvSpreadSheet::GetRecord(std::string_view keyName) const {
  for (const Record& record : mRecords) {
    if (record.KeyName == keyName) return record;
  }
  throw CsvError(fmt::format("no record {} in the file {}", keyName, CsvFileName));
}

const CsvSpreadSheet::HeaderRecord& CsvSpreadSheet::GetHeaderRecord(std::string_view name) const {
  if (const HeaderRecord* column = FindHeader(name)) return *column;
  throw CsvError(fmt::format("no column {} in the file {}", name, CsvFileName), 1);
}

const CsvSpreadSheet::HeaderRecord* CsvSpreadSheet::FindHeader(std::string_view name) const {
  for (const HeaderRecord& column : mHeader) {
    if (column.Name == name) return &column;
  }
  return nullptr;
}

void CsvSpreadSheet::ParseHeader() {
  int column = 0;
  for (const std::string& cell : mReader.ReadLine(0)) ParseHeaderCell(cell, column++);
  CheckDuplicateColumns();
  DecideKind();
}

void CsvSpreadSheet::ParseHeaderCell(const std::string& cell, int column) {
  auto fail = [&](const std::string& message) { throw CSVFileException(CsvFileName, column + 1, 1, message); };
  if (cell == "_ID" || cell == "_VALUE" || cell == "_INDEX") {
    mHeader.push_back({cell, FindColumnType(cell == "_ID" ? "id" : "int"), column});
    return;
  }
  std::size_t colon = cell.find(':');
  if (colon == std::string::npos || cell.find(':', colon + 1) != std::string::npos) {
    fail("Header name " + cell + " is not a valid name");
  }
  std::string name = cell.substr(0, colon), word = cell.substr(colon + 1);
  if (!IsValidVariableName(name)) {
    fail(name +
         " is not a valid column name. A valid column name for header must the uppercase and lowercase letters "
         "A through Z, the underscore _ and, except for the first character, the digits 0 through 9.");
  }
  const ColumnType* type = FindColumnType(word);
  if (!type) fail("Can not recognize name of type " + word);
  if (name[0] != '#') mHeader.push_back({name, type, column});
}

void CsvSpreadSheet::CheckDuplicateColumns() const {
  for (std::size_t i = 0; i < mHeader.size(); ++i) {
    for (std::size_t k = i + 1; k < mHeader.size(); ++k) {
      if (mHeader[i].Name != mHeader[k].Name) continue;
      int column = mHeader[i].Index;
      throw CSVFileException(CsvFileName, column + 1, 1, "Duplicated column name " + GetValue(0, column));
    }
  }
}

void CsvSpreadSheet::DecideKind() {
  const HeaderRecord *index = FindHeader("_INDEX"), *id = FindHeader("_ID"), *value = FindHeader("_VALUE");
  if (index && id && value) {
    throw CSVFileException(CsvFileName,
                           "Confuse csv format, the List csv file need include _INDEX field in header, "
                           "key-value csv file need include _VALUE _ID in header");
  }
  if (index ? id || value : !id || !value) {
    throw CSVFileException(CsvFileName,
                           "Header is not valid, make sure you add _INDEX:int field for list csv file and "
                           "_VALUE:int _ID:id fields for key-value csv file at first row");
  }
  if (index && index->Type->value != "int") {
    throw CSVFileException(CsvFileName, "List csv field _INDEX must with int type.");
  }
  for (const HeaderRecord* key : {id, value}) {
    if (key && key->Type->value != "int") {
      throw CsvError(fmt::format("Header named {} type does not match type int at file {}", key->Name, CsvFileName), 1,
                     key->Index + 1);
    }
  }
  mKind = index ? EKind::ListRecord : EKind::DicRecord;
}

void CsvSpreadSheet::ParseBody() {
  bool list = mKind == EKind::ListRecord;
  int keyColumn = GetHeaderRecord(list ? "_INDEX" : "_VALUE").Index;
  int nameColumn = list ? keyColumn : GetHeaderRecord("_ID").Index;
  if (GetValue(1, keyColumn).empty()) {
    throw CsvError("the first row of body does not contains any key value at file: " + CsvFileName, 2, keyColumn + 1);
  }
  int height = mReader.Height();
  for (int start = 1, end; start < height; start = end) {
    for (end = start + 1; end < height && GetValue(end, keyColumn).empty();) ++end;
    auto key = ParseKey(GetValue(start, keyColumn), start, keyColumn, end == height);
    if (!key) continue;
    mRecords.push_back({.KeyName = GetValue(start, nameColumn),
                        .KeyValue = *key,
                        .StartRow = start,
                        .Height = end - start,
                        .Index = static_cast<int>(mRecords.size())});
  }
  CheckKeys();
  for (Record& record : mRecords) CountFilledCells(record);
}

std::optional<int> CsvSpreadSheet::ParseKey(const std::string& key, int row, int column, bool lastRecord) const {
  try {
    return ParseInt(key);
  } catch (const FormatError& error) {
    if (lastRecord) throw CsvError(fmt::format("{} at file {}", error.what(), CsvFileName), row + 1, column + 1);
    engine::Log::Error("Can not conver {} to int at file {}, at cell {} {}", key, CsvFileName, row, column);
    return std::nullopt;
  }
}

void CsvSpreadSheet::CheckKeys() const {
  auto fail = [&](const Record& record, const std::string& message) { throw CsvError(message, record.StartRow + 1); };
  for (const Record& record : mRecords) {
    if (mKind == EKind::ListRecord) {
      if (record.KeyValue == record.Index) continue;
      fail(record, "Value in _INDEX column is not sequential like 0,1,2,3... in the file " + CsvFileName);
    }
    if (!IsValidVariableName(record.KeyName)) {
      fail(record, fmt::format("Key Name value {} is not valid name at file {}", record.KeyName, CsvFileName));
    }
    if (record.KeyValue < 1) {
      fail(record, fmt::format("Key ID value {} is not valid name at file {}", record.KeyValue, CsvFileName));
    }
    for (const Record& later : std::span(mRecords).subspan(record.Index + 1)) {
      if (later.KeyName == record.KeyName) {
        fail(later, fmt::format("Contains same name {} in _ID column in the file {}", later.KeyName, CsvFileName));
      }
      if (later.KeyValue == record.KeyValue) {
        fail(later, fmt::format("Contains same value {} in _VALUE column in the file {}", later.KeyValue, CsvFileName));
      }
    }
  }
}

void CsvSpreadSheet::CountFilledCells(Record& record) const {
  for (int column = 0; column < mReader.Width(); ++column) {
    int filled = 0;
    for (int row = 0; row < record.Height; ++row) {
      if (GetValue(record.StartRow + row, column).empty()) continue;
      if (filled++ < row) {
        throw CsvError(fmt::format("Contains empty cell at row {}, column {} in the file: {}", record.StartRow + row,
                                   column, CsvFileName),
                       record.StartRow + filled, column + 1);
      }
    }
    record.HeaderContentLength.push_back(filled);
  }
}

}  // namespace data
