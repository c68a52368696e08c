// Reads a battle's files, which may hold anything. Each value is asked for with its type and bounds, and whatever does
// not fit throws a std::runtime_error that says where it stands:
//
//   JsonReader(file)["enemy_army"].Elements(64)[2]["hero_star"].Int({1, 8})
//   Map/BattleMap/101: enemy_army[2].hero_star: 12 is not from 1 to 8
#pragma once
#include <fmt/format.h>

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/setup/files/battle_file.h"
#include "core/json.h"

namespace battle {

// The allowed range of a value, with both ends included.
template <class T>
struct Bounds {
  T min, max;
};
inline constexpr Bounds<int> AnyInt = {std::numeric_limits<int>::min(), std::numeric_limits<int>::max()};

class JsonReader {
 public:
  explicit JsonReader(const BattleFile& file);  // throws for a text that is cut short or far too long
  JsonReader(core::JSONObject tree, std::string name);

  bool Has(std::string_view key) const;
  JsonReader operator[](std::string_view key) const;
  std::vector<JsonReader> Elements(int maxCount) const;

  int Int(Bounds<int> bounds = AnyInt) const;  // rounds to the nearest whole number, ties to even
  int IntOr(std::string_view key, int absent, Bounds<int> bounds = AnyInt) const;
  std::vector<int> Ints(int maxCount, Bounds<int> bounds = AnyInt) const;
  float Float(Bounds<float> bounds = {-1e6f, 1e6f}) const;
  bool Flag() const { return mNode->type == core::JSONObject::Type::Bool && mNode->b; }  // all else is false
  const std::string& Text() const;
  const core::JSONObject& Tree() const { return *mNode; }  // unchecked
  // These read fixed-point numbers in the exact form of core/json_fixed.h.
  FInt Fixed(Bounds<FInt> bounds) const;
  FVector2 Vector(Bounds<FInt> bounds) const;

  // These read the id of a row of a table: as a number, as a number that may be 0 or less for none, and as the row's
  // key name.
  template <class Table>
  int Row() const {
    if (!Table::Data.contains(Int())) Fail(fmt::format("its table has no row {}", Int()));
    return Int();
  }
  template <class Table>
  int RowOrNone() const {
    return Int() < 1 ? Int() : Row<Table>();
  }
  template <class Table>
  int RowByName() const {
    if (!Table::IdRecordValue.contains(Text())) Fail(fmt::format("its table has no row \"{}\"", Text()));
    return Table::IdRecordValue.at(Text());
  }

  [[noreturn]] void Fail(std::string_view what) const;

 private:
  struct Document {
    core::JSONObject tree;
    std::string name;
  };

  JsonReader Child(const core::JSONObject& node, std::string path) const;
  std::string PathOf(std::string_view key) const;
  void Expect(core::JSONObject::Type type, std::string_view name) const;
  FInt Halves(std::string_view high, std::string_view low, Bounds<FInt> bounds) const;

  std::shared_ptr<const Document> mDocument;
  const core::JSONObject* mNode;
  std::string mPath;
};

// Makes an array with the result of `write` for each item.
template <class Items, class Write = std::identity>
core::JSONObject JsonArray(const Items& items, Write write = {}) {
  core::JSONObject array(core::JSONObject::Type::Array);
  for (const auto& item : items) array.Add(std::invoke(write, item));
  return array;
}

core::JSONObject JsonMembers(std::initializer_list<std::pair<std::string_view, core::JSONObject>> members);

}  // namespace battle
