// The named records of a table: constant data, ready before any other static object.
#pragma once
#include <cstdint>
#include <span>
#include <string_view>

namespace data {

struct Key {
  int id;
  std::string_view name;
};

// The keys in the order of the sheet, with their indices sorted by id and by name for look-ups.
struct KeyList {
  std::span<const Key> keys;
  std::span<const std::uint16_t> byId, byName;

  const Key* Find(int id) const;  // null when there is none
  const Key* Find(std::string_view name) const;
};

// Id to key name: `for (auto [id, name] : HeroesCsvData::RecordIdValue)` walks the keys in the order of the sheet.
class KeyNames {
 public:
  explicit constexpr KeyNames(const KeyList& list) : mList(list) {}
  bool contains(int id) const { return mList.Find(id) != nullptr; }
  std::string_view at(int id) const;  // throws std::runtime_error for an unknown id
  std::size_t size() const { return mList.keys.size(); }
  auto begin() const { return mList.keys.begin(); }
  auto end() const { return mList.keys.end(); }

 private:
  const KeyList& mList;
};

// Key name to id. Letter case counts.
class KeyIds {
 public:
  explicit constexpr KeyIds(const KeyList& list) : mList(list) {}
  bool contains(std::string_view name) const { return mList.Find(name) != nullptr; }
  int at(std::string_view name) const;  // throws std::runtime_error for an unknown name
  std::size_t size() const { return mList.keys.size(); }

 private:
  const KeyList& mList;
};

}  // namespace data
