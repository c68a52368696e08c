// The shape of every data table. `generators/tablegen` writes a class for each sheet in resources/CSV, found in
// "data/tables/<Name>.h":
//
//   HeroesCsvData::Level(id)                one value of the record with this id
//   HeroesCsvData::SkillArray(id)           a list column
//   HeroesCsvData::SkillFromArray(id, i)    one of its items
//   HeroesCsvData::ValueOf<int>(id, name)   a column whose name is put together at run time
//   HeroesCsvData::Data                     all records, in the order of the sheet
//
// Lists (no key names) take the row's place, from 0, instead of an id. What is not there throws std::runtime_error.
// Loading a table again replaces its records: keep no reference into them across a load.
#pragma once
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "core/ordered_map.h"
#include "data/csv/column_types.h"
#include "data/keys.h"

namespace data {

struct Field {
  std::string_view name;
  const ColumnType* type;
  std::size_t offset;  // in the record
};

// The description of a table that the shared reading and writing code works from.
struct TableInfo {
  std::string_view name;
  std::span<const Field> fields;
  KeyList keys;  // none in a list
  void (*Read)(std::string_view resource);
  void (*Deserialize)(std::string_view resource, bool isAssetBundle);
  void (*Serialize)(const std::string& file);
};

// The tables that the game loads, in this order.
std::span<const TableInfo* const> LoadedTables();

[[noreturn]] void ThrowMissing(const TableInfo& table, int record);
[[noreturn]] void ThrowMissingItem(const TableInfo& table, int item);
// The field of this name, if it has this type; throws otherwise.
const void* FindValue(const TableInfo& table, const void* record, std::string_view column, const std::type_info& type);

// Store is what holds the records: a map by id or a vector. The generated source of the table defines the members.
template <class Record, class Store, const TableInfo& Info>
class Table {
 public:
  static const Store& Data;

  // From a sheet ("CSV/Heroes"). After an error the records before it stay.
  static void Read(std::string_view resource);
  // From the binary form ("CsvBin/Heroes"); with `isAssetBundle` the downloaded patch is asked first. After an error
  // the table is as it was.
  static void Deserialize(std::string_view resource, bool isAssetBundle = false);
  // Writes the binary form, unless the file holds it already.
  static void Serialize(const std::string& file);

  static const Record& At(int record);  // the whole record
  template <class T>
  static const T& ValueOf(int record, std::string_view column) {
    return *static_cast<const T*>(FindValue(Info, &At(record), column, typeid(T)));
  }

 protected:
  template <class T>
  static decltype(auto) ItemOf(const std::vector<T>& items, int index) {
    if (index < 0 || index >= static_cast<int>(items.size())) ThrowMissingItem(Info, index);
    return items[index];
  }

 private:
  static Store sRecords;
};

template <class Record, const TableInfo& Info>
using ListTable = Table<Record, std::vector<Record>, Info>;

template <class Record, const TableInfo& Info>
struct KeyedTable : Table<Record, core::OrderedMap<int, Record>, Info> {
  static constexpr KeyNames RecordIdValue{Info.keys};
  static constexpr KeyIds IdRecordValue{Info.keys};
};

}  // namespace data
