// Reads, loads and saves the fields of any record, according to their column types.
#pragma once
#include <string>

#include "data/binary_form.h"
#include "data/csv/csv_spreadsheet.h"
#include "data/table.h"

namespace data {

// Reads all fields from the sheet's record at this index. Errors name the cell.
void ReadFields(const TableInfo& table, const CsvSpreadSheet& sheet, int index, void* record);

void LoadField(const Field& field, engine::ByteReader& in, void* record);
void SaveField(const Field& field, const void* record, std::string& out);

}  // namespace data
