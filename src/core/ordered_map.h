#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace core {

// A hash map with a defined order, the same on every device: entries stand in the order in which they were added,
// and an entry added after removals takes the place freed last. clear() forgets all places.
//
// It is used like std::unordered_map, with three differences: references and iterators stay valid until their own
// entry is removed, entries may be added and removed while a loop runs over the map, and maps with text keys are
// searched by std::string_view. A copy keeps the order and the free places.
template <class K, class V>
class OrderedMap {
  template <bool Const>
  class Iterator;

 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;
  using size_type = std::size_t;
  using iterator = Iterator<false>;
  using const_iterator = Iterator<true>;
  using Lookup = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries) try_emplace(key, value);
  }
  OrderedMap(const OrderedMap& other)
      : mHeads(other.mHeads), mUsed(other.mUsed), mFree(other.mFree), mSize(other.mSize) {
    for (std::uint32_t place = 0; place < mUsed; ++place) {
      if (place == Capacity()) AddChunk();
      if (other.At(place).item) At(place).item.emplace(*other.At(place).item);
      At(place).next = other.At(place).next;
    }
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    std::swap(mChunks, other.mChunks);
    std::swap(mHeads, other.mHeads);
    std::swap(mUsed, other.mUsed);
    std::swap(mFree, other.mFree);
    std::swap(mSize, other.mSize);
  }

  std::size_t size() const { return mSize; }
  bool empty() const { return mSize == 0; }
  iterator begin() { return {this, FilledFrom(0)}; }
  iterator end() { return {this, None}; }
  const_iterator begin() const { return {this, FilledFrom(0)}; }
  const_iterator end() const { return {this, None}; }

  iterator find(Lookup key) { return {this, Find(key)}; }
  const_iterator find(Lookup key) const { return {this, Find(key)}; }
  bool contains(Lookup key) const { return Find(key) != None; }
  // Throws std::out_of_range when the key is missing.
  V& at(Lookup key) { return At(Existing(key)).item->second; }
  const V& at(Lookup key) const { return At(Existing(key)).item->second; }
  V& operator[](Lookup key) { return try_emplace(key).first->second; }

  // Adds an entry unless the key is there already; the bool tells whether it was added.
  template <class... Args>
  std::pair<iterator, bool> try_emplace(Lookup key, Args&&... args) {
    if (auto place = Find(key); place != None) return {{this, place}, false};
    bool reuse = mFree != None;
    std::uint32_t place = reuse ? mFree : mUsed;
    if (place == Capacity()) AddChunk();
    if (place * 2 >= mHeads.size()) Rehash(std::max<std::size_t>(16, mHeads.size() * 2));
    Entry& entry = At(place);
    entry.item.emplace(std::piecewise_construct, std::forward_as_tuple(key),
                       std::forward_as_tuple(std::forward<Args>(args)...));
    if (reuse) {
      mFree = entry.next;
    } else {
      ++mUsed;
    }
    Link(place);
    ++mSize;
    return {{this, place}, true};
  }
  template <class Value>
  std::pair<iterator, bool> insert_or_assign(Lookup key, Value&& value) {
    auto result = try_emplace(key, std::forward<Value>(value));
    if (!result.second) result.first->second = std::forward<Value>(value);
    return result;
  }

  std::size_t erase(Lookup key) {
    std::uint32_t place = Find(key);
    if (place == None) return 0;
    Remove(place);
    return 1;
  }
  // Returns the entry that follows.
  iterator erase(const_iterator entry) {
    Remove(entry.mPlace);
    return {this, FilledFrom(entry.mPlace + 1)};
  }
  void clear() { OrderedMap().swap(*this); }

 private:
  static constexpr std::uint32_t None = 0xFFFFFFFF;
  static constexpr std::uint32_t ChunkSize = 16;

  // A place in the order. `next` leads on in a chain of entries with similar hashes, or of free places.
  struct Entry {
    std::optional<value_type> item;
    std::uint32_t next = None;
  };

  // Places lie in chunks that never move.
  std::uint32_t Capacity() const { return static_cast<std::uint32_t>(mChunks.size()) * ChunkSize; }
  void AddChunk() { mChunks.push_back(std::make_unique<Entry[]>(ChunkSize)); }
  Entry& At(std::uint32_t place) const { return mChunks[place / ChunkSize][place % ChunkSize]; }

  // Index of the key's chain in mHeads.
  std::size_t Chain(Lookup key) const {
    std::uint64_t hash = std::hash<std::remove_cvref_t<Lookup>>()(key) * 0x9E3779B97F4A7C15u;
    return hash >> (64 - std::bit_width(mHeads.size() - 1));
  }
  void Link(std::uint32_t place) {
    Entry& entry = At(place);
    entry.next = std::exchange(mHeads[Chain(entry.item->first)], place);
  }
  void Rehash(std::size_t heads) {
    mHeads.assign(heads, None);
    for (std::uint32_t place = FilledFrom(0); place != None; place = FilledFrom(place + 1)) Link(place);
  }

  std::uint32_t Find(Lookup key) const {
    if (mSize == 0) return None;
    std::uint32_t place = mHeads[Chain(key)];
    while (place != None && !(At(place).item->first == key)) place = At(place).next;
    return place;
  }
  std::uint32_t Existing(Lookup key) const {
    std::uint32_t place = Find(key);
    if (place == None) throw std::out_of_range("OrderedMap: no such key");
    return place;
  }
  std::uint32_t FilledFrom(std::uint32_t place) const {
    while (place < mUsed && !At(place).item) ++place;
    return place < mUsed ? place : None;
  }
  void Remove(std::uint32_t place) {
    Entry& entry = At(place);
    std::uint32_t* link = &mHeads[Chain(entry.item->first)];
    while (*link != place) link = &At(*link).next;
    *link = entry.next;
    entry.next = std::exchange(mFree, place);
    --mSize;
    entry.item.reset();
  }

  std::vector<std::unique_ptr<Entry[]>> mChunks;
  std::vector<std::uint32_t> mHeads;  // first place of each hash chain; a power of two
  std::uint32_t mUsed = 0;            // places ever taken
  std::uint32_t mFree = None;         // the place freed last
  std::uint32_t mSize = 0;
};

template <class K, class V>
template <bool Const>
class OrderedMap<K, V>::Iterator {
 public:
  using iterator_category = std::forward_iterator_tag;
  using difference_type = std::ptrdiff_t;
  using value_type = OrderedMap::value_type;
  using reference = std::conditional_t<Const, const value_type&, value_type&>;
  using pointer = std::remove_reference_t<reference>*;

  Iterator() = default;
  operator Iterator<true>() const { return {mMap, mPlace}; }
  reference operator*() const { return *mMap->At(mPlace).item; }
  pointer operator->() const { return &**this; }
  Iterator& operator++() {
    mPlace = mMap->FilledFrom(mPlace + 1);
    return *this;
  }
  Iterator operator++(int) {
    Iterator old = *this;
    ++*this;
    return old;
  }
  friend bool operator==(const Iterator& a, const Iterator& b) { return a.mPlace == b.mPlace; }

 private:
  friend OrderedMap;
  template <bool>
  friend class Iterator;
  Iterator(const OrderedMap* map, std::uint32_t place) : mMap(map), mPlace(place) {}

  const OrderedMap* mMap = nullptr;
  std::uint32_t mPlace = None;
};

}  // namespace core
