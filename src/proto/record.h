// Wire records: what the client and the game server say to each other.
//
// The .sproto files beside this one declare every record and call; the build turns each into a header of plain
// structs ("proto/heroes.sproto.h") in the namespace QuillornSprotoType. A field reads as 0, false, empty or null
// until it is given a value. That makes it present, and only present fields travel, a present 0 included:
//
//   HeroEquip::request request{.heroId = 100};
//   request.itemIds = {7, 9};
//
//   if (response.HasError()) return ShowServerError(*response.error);
//   tutorial = response.nextTutorialId;                       // 0 when the server sent none
//   for (const auto& item : response.consumeItems) bag.Remove(item->id, item->count);
//
// Records inside others are shared: whoever keeps `response.player->dailyInfo` sees what others change in it.
// Copying a field to a field copies its absence too. Encoding, decoding and the rest are in "proto/sproto.h".
#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <fmt/format.h>

namespace proto {

struct RecordType;

// A number or flag that may be absent. Beside a plain one in ?: it wants a plus: `owned ? +hero->lv : 0`.
template <class T>
class Scalar {
 public:
  constexpr Scalar() = default;
  constexpr Scalar(T value) : mValue(value), mPresent(true) {}
  constexpr operator T() const { return mValue; }
  constexpr Scalar& operator+=(T by) { return *this = mValue + by; }
  constexpr Scalar& operator-=(T by) { return *this = mValue - by; }
  constexpr bool Has() const { return mPresent; }

 private:
  T mValue{};
  bool mPresent = false;
};

// A text or a list that may be absent: the standard container and a flag. One with content is always present.
template <class Container>
class Content : public Container {
 public:
  Content() = default;
  Content(std::initializer_list<typename Container::value_type> items) : Container(items), mPresent(true) {}
  template <std::convertible_to<Container> Value>
    requires(!std::derived_from<std::remove_cvref_t<Value>, Content>)
  Content(Value&& value) : Container(std::forward<Value>(value)), mPresent(true) {}
  bool Has() const { return mPresent || !this->empty(); }

  // Makes the field present, even if it stays empty, and returns it to be filled.
  Container& Set() {
    mPresent = true;
    return *this;
  }

 private:
  bool mPresent = false;
};

using Integer = Scalar<std::int64_t>;
using Boolean = Scalar<bool>;
using Text = Content<std::string>;
template <class T>
using List = Content<std::vector<T>>;
template <class Record>
using Records = List<std::shared_ptr<Record>>;

// Records that differ by their `id`, in the order they came. Bytes that repeat an id don't decode.
template <class Record>
struct RecordsById : Records<Record> {
  using Records<Record>::Records;
  std::shared_ptr<Record> Find(std::int64_t id) const {
    for (const auto& record : *this)
      if (record->id == id) return record;
    return nullptr;
  }
};

// A record to put into another: `reward.hero = Make<Hero>({.id = 100, .lv = 1})`.
template <class T>
std::shared_ptr<T> Make(T record = {}) {
  return std::make_shared<T>(std::move(record));
}

}  // namespace proto

template <class T>
struct fmt::formatter<proto::Scalar<T>> : fmt::formatter<T> {};
