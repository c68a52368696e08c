#pragma once

#include <fmt/format.h>

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <tuple>

#include "core/utf16.h"

namespace core {

// Two to six items that belong together and never change. Tuples are shared by reference: == on two references asks
// for the same tuple, Equals for equal items.
template <class... T>
class Tuple {
  static_assert(sizeof...(T) >= 2 && sizeof...(T) <= 6);

 public:
  explicit Tuple(T... items) : mItems(std::move(items)...) {}

  template <int Number>  // from 1
  const auto& Item() const {
    return std::get<Number - 1>(mItems);
  }

  template <class... U>
  bool Equals(const Tuple<U...>& other) const {
    if constexpr (std::same_as<Tuple, Tuple<U...>>) return mItems == other.mItems;
    return false;
  }
  std::int32_t GetHashCode() const {
    std::uint32_t hash = 17;
    Unpack([&](const auto&... items) { ((hash = hash * 23 + HashOf(items)), ...); });
    return static_cast<std::int32_t>(hash);
  }
  // Calls the action with the items as its arguments.
  template <class Action>
  void Unpack(Action&& action) const {
    std::apply(action, mItems);
  }
  std::string ToString() const {
    static_assert(sizeof...(T) == 2, "only pairs have a text form");
    return fmt::format("Tuple({}, {})", Item<1>(), Item<2>());
  }

 private:
  template <class Item>
  static std::uint32_t HashOf(const Item& item) {
    if constexpr (std::integral<Item>) {
      return static_cast<std::uint32_t>(item);
    } else if constexpr (std::convertible_to<Item, std::string_view>) {
      return Utf16Hash(item);
    } else if constexpr (requires { item.GetHashCode(); }) {
      return static_cast<std::uint32_t>(item.GetHashCode());
    } else {
      return static_cast<std::uint32_t>(std::hash<Item>()(item));
    }
  }

  std::tuple<T...> mItems;
};

template <class... T>
std::shared_ptr<const Tuple<T...>> CreateTuple(T... items) {
  return std::make_shared<const Tuple<T...>>(std::move(items)...);
}

}  // namespace core
