// The binary form of a table: what a sheet says, with names resolved to ids. Numbers are little-endian.
//
//   "TBL1", checksum of the rest, name of the table, hash of its columns, number of records, then each record:
//   its id or place and its fields in order. Texts and lists have their length in front.
//
// Every part is checked before it is used, so a file cut short, damaged or made for another table or program version
// is an error that names it.
#pragma once
#include <string>
#include <string_view>

#include "data/table.h"
#include "engine/base/bytes.h"

namespace data {

// Reads one table from its binary form.
class TableLoader {
 public:
  // Fetches the resource and checks everything in front of the records.
  TableLoader(const TableInfo& table, std::string_view resource, bool isAssetBundle);
  std::uint32_t RecordCount() const { return mCount; }
  int ReadKey() { return mBytes.Number<int>(); }
  void ReadFields(void* record);
  [[noreturn]] void Fail(std::string_view reason) const { mBytes.Fail(reason); }

 private:
  const TableInfo& mTable;
  std::string mContent;
  std::string mPlace;  // for errors
  engine::ByteReader mBytes;
  std::uint32_t mCount;
};

// Writes one table in its binary form.
class TableSaver {
 public:
  TableSaver(const TableInfo& table, std::size_t recordCount);
  void Write(int key, const void* record);
  // Throws when the file can't be written; it is left alone when it holds these bytes already.
  void Save(const std::string& file);

 private:
  const TableInfo& mTable;
  std::string mBytes;
};

}  // namespace data
