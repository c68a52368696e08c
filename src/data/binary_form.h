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

namespace data {

// Reads bytes that may be anything: lengths are checked before memory is taken for them.
class BinaryReader {
 public:
  BinaryReader(std::string_view name, std::string_view bytes) : mName(name), mLeft(bytes) {}

  std::string_view Bytes(std::size_t count) {
    if (count > mLeft.size()) Fail("it ends too early");
    std::string_view bytes = mLeft.substr(0, count);
    mLeft.remove_prefix(count);
    return bytes;
  }
  template <class T>
  T Number() {
    T number;
    std::memcpy(&number, Bytes(sizeof number).data(), sizeof number);
    return number;
  }
  // The length of a list whose items take at least so many bytes each.
  std::uint32_t Count(std::size_t itemBytes) {
    auto count = Number<std::uint32_t>();
    if (count > mLeft.size() / itemBytes) Fail("it ends too early");
    return count;
  }
  std::string_view Text() { return Bytes(Number<std::uint32_t>()); }
  std::string_view Left() const { return mLeft; }
  [[noreturn]] void Fail(std::string_view reason) const;

 private:
  std::string_view mName, mLeft;
};

// One table on its way in.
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
  BinaryReader mBytes;
  std::uint32_t mCount;
};

// One table on its way out.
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
