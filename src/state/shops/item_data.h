#pragma once
#include <compare>
#include <cstdint>

#include "state/amount.h"

namespace state {

// An amount of something in the bag.
class ItemData {
 public:
  // In the order of the bag.
  enum class Category {
    None,
    Package,
    OptionalPackage,
    RandomPackage,
    Currency,
    Consumables,
    EquipmentEvolveResource,
    HeroEmblem,
    Quest,
    CorpsBreak
  };

  ItemData(int id, std::int64_t count, std::int64_t timeStamp);  // with the category of the Item table

  Category Cat;
  int Id;
  Amount Count;
  std::int64_t TimeStamp;  // server time; quest tickets regenerate from then on

  // Bag order: by category, then by id.
  friend auto operator<=>(const ItemData& a, const ItemData& b) {
    return a.Cat != b.Cat ? a.Cat <=> b.Cat : a.Id <=> b.Id;
  }
};

}  // namespace state
