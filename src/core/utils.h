#pragma once

#include <algorithm>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "core/fvector.h"
#include "core/random.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"

namespace core {

struct Utils {
  // Shuffles a battle's list, the same way in every replay. Draws once less than there are items.
  static void Shuffle_Sync(auto& list) {
    ShuffleWith(list, [](int count) { return SyncRandom::Sync.Range(0, count); });
  }
  // Shuffles a list that is only displayed; the order differs from run to run.
  static void Shuffle(auto& list) {
    ShuffleWith(list, [](int count) { return engine::Random::Int(0, count); });
  }

  // The item with the largest or smallest whole-number key, the first of several; a default-constructed item when there
  // is none.
  static auto FindMax(const auto& items, auto key) { return FindBest(items, key, INT32_MIN, std::greater()); }
  static auto FindMin(const auto& items, auto key) { return FindBest(items, key, INT32_MAX, std::less()); }

  // A value of a described enumeration (BOOST_DESCRIBE_ENUM) by its name, in any mix of letter case, or by its number.
  // Several names with commas between them are joined as bits.
  template <class Enum>
  static Enum ParseEnum(std::string_view text, Enum defaultValue);

  // The push that keeps two heroes apart: from `center` to `pos`, maxForce when they are close, 0 at maxDistance.
  static FVector2 GetResistanceForce(FVector2 pos, FVector2 center, FInt maxDistance, FInt maxForce);

  // All three from 0 to 1.
  static engine::Colour HSVToRGB(float hue, float saturation, float value);

  // True with a chance of `belowNum` in `maxNum`. Not for battles.
  static bool DiceBingo(int belowNum, int maxNum) { return engine::Random::Int(0, maxNum) < belowNum; }
  static void TestBingo(int belowNum, int maxNum);  // for the developer console: 100000 draws

  static std::string BinaryToString(std::span<const std::uint8_t> data);  // "[1 2 255]"

 private:
  static void ShuffleWith(auto& list, auto draw) {
    for (int count = static_cast<int>(std::size(list)); count > 1; --count) {
      int picked = draw(count);
      std::swap(list[picked], list[count - 1]);
    }
  }
  static auto FindBest(const auto& items, auto key, std::int32_t bestKey, auto isBetter) {
    std::remove_cvref_t<decltype(*std::begin(items))> best{};
    for (const auto& item : items) {
      std::int32_t itemKey = key(item);
      if (isBetter(itemKey, bestKey)) {
        bestKey = itemKey;
        best = item;
      }
    }
    return best;
  }
};

template <class Enum>
Enum Utils::ParseEnum(std::string_view text, Enum defaultValue) {
  using Bits = std::underlying_type_t<Enum>;
  if (auto number = engine::ParseNumber<Bits>(text)) return static_cast<Enum>(*number);
  Bits result = 0;
  for (const std::string_view part : engine::Split(text, ",")) {
    const std::string name = engine::LowerCase(engine::Trim(part));
    std::optional<Bits> value;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<Enum>>([&](auto named) {
      if (name == engine::LowerCase(named.name)) value = static_cast<Bits>(named.value);
    });
    if (!value) return defaultValue;
    result |= *value;
  }
  return static_cast<Enum>(result);
}

}  // namespace core
