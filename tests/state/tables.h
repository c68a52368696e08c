// Tables for tests. Each test writes the rows that it needs, with the columns that matter:
//
//   Rows<data::HeroesCsvData>()[1] = {.HeroType = "Command", .Cmd_Base = 20};
//
// The tables are empty at first; what a test writes stays for the others.
#pragma once
#include <type_traits>

namespace state {

template <class Table>
auto& Rows() {
  return const_cast<std::remove_cvref_t<decltype(Table::Data)>&>(Table::Data);
}

}  // namespace state
