// Tables for tests. Each test writes the rows that it needs, with the columns that matter:
//
//   Rows<data::HeroesCsvData>()[1] = {.HeroType = "Command", .Cmd_Base = 20};
//
// The tables are empty at first; what a test writes stays for the others.
#pragma once
#include <algorithm>
#include <type_traits>

#include "data/tables/Exp.h"
#include "data/tables/VIP.h"

namespace state {

template <class Table>
auto& Rows() {
  return const_cast<std::remove_cvref_t<decltype(Table::Data)>&>(Table::Data);
}

// Players and heroes have a level, and each level has a row. The rows that are there stay.
inline void GiveLevels() {
  auto& levels = Rows<data::ExpCsvData>();
  levels.resize(std::max<std::size_t>(levels.size(), 100));
  auto& vip = Rows<data::VIPCsvData>();
  vip.resize(std::max<std::size_t>(vip.size(), 16));
}

}  // namespace state
