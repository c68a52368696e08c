// Loads a table for the first screens, which make sounds before the game's tables are loaded.
#pragma once
#include "data/csv_manager.h"

namespace ui {

template <class Table>
void NeedTable(const std::string& name) {
  if (!data::CsvManager::isInit && Table::Data.size() == 0) Table::Deserialize("CsvBin/" + name);
}

}  // namespace ui
