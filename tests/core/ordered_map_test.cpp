/*
 * Pins the iteration order of a map that keeps insertion order but fills the places of erased
 * entries first, the one freed last before the others. Copies must take over these free places as
 * well, or the same insertions would give another order. Values stay at their addresses while the
 * map grows, and entries may be erased during a loop over it.
 */
#include "core/ordered_map.h"

#include <gmock/gmock.h>

#include <memory>

namespace core {
namespace {

using testing::ElementsAre;
using testing::Pair;

std::string Keys(const OrderedMap<std::string, int>& map) {
  std::string keys;
  for (const auto& [key, value] : map) keys += key;
  return keys;
}

TEST(OrderedMap, KeepsOrderAndReusesThePlaceFreedLast) {
  OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
  map.erase("b");
  map.erase("a");
  EXPECT_EQ(Keys(map), "cd");
  OrderedMap<std::string, int> copy = map;
  for (auto* one : {&map, &copy}) {
    (*one)["x"] = 5;
    // "a" was erased last, so "x" takes its place at the front. "y" then gets that of "b", "z"
    // finds none free and goes to the end, and "c" keeps its own.
    EXPECT_EQ(Keys(*one), "xcd");
    (*one)["y"] = 6;
    (*one)["z"] = 7;
    (*one)["c"] = 8;
    EXPECT_EQ(Keys(*one), "xycdz");
  }
  map.clear();
  // clear also forgets the free places, so the order starts afresh.
  map["q"] = 1;
  map["p"] = 1;
  EXPECT_EQ(Keys(map), "qp");
}

TEST(OrderedMap, FindsEntries) {
  OrderedMap<std::string, int> map;
  EXPECT_FALSE(map.contains("a"));
  EXPECT_EQ(map.find("a"), map.end());
  EXPECT_TRUE(map.try_emplace("a", 1).second);
  EXPECT_FALSE(map.try_emplace("a", 2).second);
  EXPECT_EQ(map.at("a"), 1);
  EXPECT_FALSE(map.insert_or_assign("a", 3).second);
  EXPECT_THAT(map, ElementsAre(Pair("a", 3)));
  EXPECT_THROW(map.at("b"), std::out_of_range);
  EXPECT_EQ(map.erase("b"), 0u);
}

TEST(OrderedMap, HoldsManyEntriesInPlace) {
  OrderedMap<int, std::unique_ptr<int>> map;
  auto& first = map[0];
  first = std::make_unique<int>(0);
  for (int i = 1; i < 10000; ++i) map[i * 1024] = std::make_unique<int>(i);
  EXPECT_EQ(&first, &map.at(0));

  // Removing while a loop runs over the map.
  for (auto& [key, value] : map) {
    // The key passed to erase is a reference into the very entry being removed.
    if (*value % 3 != 0) map.erase(key);
  }
  EXPECT_EQ(map.size(), 3334u);
  for (int i = 0; i < 10000; ++i) ASSERT_EQ(map.contains(i * 1024), i % 3 == 0) << i;

  auto moved = std::move(map);
  EXPECT_EQ(moved.size(), 3334u);
  EXPECT_TRUE(map.empty());
  // A map that was moved from is empty and can be filled again.
  map[1] = nullptr;
  EXPECT_EQ(map.size(), 1u);
}

}  // namespace
}  // namespace core
