// What the battle's files may ask for. The bounds are far above what the game uses; they keep memory small and the
// simulation's products from overflowing.
#pragma once
#include <fmt/format.h>

#include "battle/map/map_settings.h"
#include "battle/setup/battle_troop.h"
#include "battle/setup/files/json_reader.h"

namespace battle::limits {

inline constexpr int Troops = 100;  // of a side
inline constexpr Bounds<int> Level = {0, 1000};
inline constexpr Bounds<int> Star = {1, 8};
inline constexpr Bounds<int> Stage = {0, 100};  // promotions and refinements; the tables have the real maximum
inline constexpr Bounds<int> Aura = {0, 3};     // which of the three auras a hero wears; 0: none
inline constexpr Bounds<int> Members = {0, BattleTroopParam::MaxCharacterNum};
inline constexpr Bounds<int> CastWeight = {0, 1'000'000};
inline constexpr Bounds<int> Id = {1, AnyInt.max};

inline int ReadMapSide(const JsonReader& json, int least) {
  const int length = json.Int({least, MapSettings::MaxSize});
  if (length % MapSettings::SizeStep != 0) json.Fail(fmt::format("must be a multiple of {}", MapSettings::SizeStep));
  return length;
}

}  // namespace battle::limits
