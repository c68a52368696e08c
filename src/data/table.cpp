/*
 * Loads sheets from the resources and words the errors that all tables share. A missing sheet
 * throws a plain std::runtime_error, as there is no cell to name; a CsvError is thrown anew with
 * the resource in its message and the same row and column.
 */
#include "data/table.h"

#include "data/table_io.h"
#include "engine/base/resources.h"

namespace data {

void ThrowMissing(const TableInfo& table, int record) {
  throw std::runtime_error(fmt::format("table {} has no record {}", table.name, record));
}

void ThrowMissingItem(const TableInfo& table, int item) {
  throw std::runtime_error(fmt::format("table {}: a list has no item {}", table.name, item));
}

CsvSpreadSheet LoadSheet(std::string_view resource) {
  auto content = engine::Resources::Text(resource);
  if (!content) throw std::runtime_error(fmt::format("Can not load file from {}", resource));
  try {
    return CsvSpreadSheet(*content, std::string(resource));
  } catch (const CsvError& error) {
    throw CsvError(fmt::format("Can not load table {}: {}", resource, error.what()), error.row, error.column);
  }
}

}  // namespace data
