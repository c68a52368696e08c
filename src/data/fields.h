// What can be done with a field of any record, by its column type.
#pragma once
#include <string>

#include "data/binary_form.h"
#include "data/csv/csv_spreadsheet.h"
#include "data/table.h"

namespace data {

// From the sheet's record at this place. Errors name the cell.
void ReadFields(const TableInfo& table, const CsvSpreadSheet& sheet, int index, void* record);

void LoadField(const Field& field, engine::ByteReader& in, void* record);
void SaveField(const Field& field, const void* record, std::string& out);

}  // namespace data
