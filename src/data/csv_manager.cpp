/*
 * Loads the tables in the order of LoadedTables(), either all from their sheets in one call or one
 * binary table a step, and sets isInit once none is left.
 */
#include "data/csv_manager.h"

#include "data/table.h"

namespace data {

void CsvManager::Init() {
  if (isInit) return;
  for (const TableInfo* table : LoadedTables()) table->Read(fmt::format("CSV/{}", table->name));
  isInit = true;
}

bool CsvManager::Loading::Step() {
  if (mFinished) return false;
  mFinished = true;  // stays so when the table fails
  // With n tables, steps 1 to n return true and step n + 1 ends here.
  if (mNext == LoadedTables().size()) {
    isInit = true;
    return false;
  }
  const TableInfo& table = *LoadedTables()[mNext++];
  table.Deserialize(fmt::format("CsvBin/{}", table.name), isAssetBundle);
  mFinished = false;
  return true;
}

}  // namespace data
