/*
 * Gives a new bag entry its category by finding its id in the Item table and translating the
 * category's name there into the enum.
 */
#include "state/shops/item_data.h"

#include <algorithm>
#include <string_view>

#include "data/tables/Item.h"

namespace state {
namespace {

ItemData::Category CategoryOf(int id) {
  // The position of a name is taken as the enum's value, so both lists must keep the same order:
  // "Currency" stands at 4 in each.
  static constexpr std::string_view Names[] = {"None",     "Package",     "OptionalPackage",         "RandomPackage",
                                               "Currency", "Consumables", "EquipmentEvolveResource", "HeroEmblem",
                                               "Quest",    "CorpsBreak"};
  auto item = data::ItemCsvData::Data.find(id);
  if (item == data::ItemCsvData::Data.end()) return ItemData::Category::None;
  auto name = std::ranges::find(Names, item->second.Category);
  return name == std::end(Names) ? ItemData::Category::None : ItemData::Category(name - Names);
}

}  // namespace

ItemData::ItemData(int id, std::int64_t count, std::int64_t timeStamp)
    : Cat(CategoryOf(id)), Id(id), Count(count), TimeStamp(timeStamp) {}

}  // namespace state
