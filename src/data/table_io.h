// Loading and saving, once for all tables. Only the generated sources of the tables include this.
#pragma once
#include "data/binary_form.h"
#include "data/csv/csv_spreadsheet.h"
#include "data/fields.h"
#include "data/table.h"

namespace data {

// Throws when the resource is missing or no sheet.
CsvSpreadSheet LoadSheet(std::string_view resource);

// FindRecord and AddRecord hide whether the store is a vector or a map, so the members of Table
// are written once. In a vector the number is a place, in a map an id.
template <class Record>
const Record* FindRecord(const std::vector<Record>& records, int index) {
  return index >= 0 && index < static_cast<int>(records.size()) ? &records[index] : nullptr;
}
template <class Record>
const Record* FindRecord(const core::OrderedMap<int, Record>& records, int id) {
  auto record = records.find(id);
  return record == records.end() ? nullptr : &record->second;
}

// Adds an empty record, or returns none when the id is taken.
template <class Record>
Record* AddRecord(std::vector<Record>& records, int) {
  // The id is ignored: a record's place is the number of records before it. The pointer holds only
  // until the next record is added, which may move them all.
  return &records.emplace_back();
}
template <class Record>
Record* AddRecord(core::OrderedMap<int, Record>& records, int id) {
  // try_emplace leaves a record that is already there untouched.
  auto [entry, added] = records.try_emplace(id);
  return added ? &entry->second : nullptr;
}

// constinit makes the compiler refuse a store that needs set-up at run time, so other static
// objects can't meet it, or Data, before it is ready.
template <class Record, class Store, const TableInfo& Info>
constinit Store Table<Record, Store, Info>::sRecords;
template <class Record, class Store, const TableInfo& Info>
constinit const Store& Table<Record, Store, Info>::Data = sRecords;

template <class Record, class Store, const TableInfo& Info>
const Record& Table<Record, Store, Info>::At(int id) {
  if (const Record* record = FindRecord(sRecords, id)) return *record;
  // Never returns, which is why no return statement follows.
  ThrowMissing(Info, id);
}

template <class Record, class Store, const TableInfo& Info>
void Table<Record, Store, Info>::Read(std::string_view resource) {
  // The old records go first, so a sheet that can't be loaded leaves the table empty.
  sRecords.clear();
  const CsvSpreadSheet sheet = LoadSheet(resource);
  for (const auto& row : sheet.Records()) {
    // Filled on its own and added afterwards, so a record whose cells fail to read never gets into
    // the table.
    Record record;
    ReadFields(Info, sheet, row.Index, &record);
    *AddRecord(sRecords, row.KeyValue) = std::move(record);
  }
}

template <class Record, class Store, const TableInfo& Info>
void Table<Record, Store, Info>::Deserialize(std::string_view resource, bool isAssetBundle) {
  TableLoader in(Info, resource, isAssetBundle);
  // Collected apart from sRecords and moved there at the end; an exception on the way leaves the
  // table unchanged.
  Store records;
  for (std::uint32_t i = 0; i < in.RecordCount(); ++i) {
    // The key comes before the fields, as Serialize passes them. Lists have one too, but AddRecord
    // ignores it for a vector.
    Record* record = AddRecord(records, in.ReadKey());
    if (!record) in.Fail("it holds two records with one id");
    in.ReadFields(record);
  }
  sRecords = std::move(records);
}

template <class Record, class Store, const TableInfo& Info>
void Table<Record, Store, Info>::Serialize(const std::string& file) {
  TableSaver out(Info, sRecords.size());
  for (const auto& entry : sRecords) {
    // Entries of a map have `first`, the id. Records of a list don't, and give their _INDEX as the
    // key.
    if constexpr (requires { entry.first; }) {
      out.Write(entry.first, &entry.second);
    } else {
      out.Write(entry._INDEX, &entry);
    }
  }
  out.Save(file);
}

}  // namespace data
