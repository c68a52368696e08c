/*
 * Decides from the item tables and the player's stock what the bag lists and what each item can be
 * used for. The functions keep no state of their own and build on each other: ActionOf rests on
 * price and category, CanBeLookedFor on ActionOf, and ExchangeOffer adds up what Proceeds gives
 * for each purse.
 */
#include "features/bag/bag_rules.h"

#include "data/tables/Item.h"
#include "data/tables/ItemPackage.h"
#include "state/game_data.h"

namespace features::bag_rules {

using data::ItemCsvData;
using state::GameData;
using Category = ItemData::Category;
using namespace data::ERId;

static Category CategoryOf(int itemId) { return ItemData(itemId, 0, 0).Cat; }

static bool IsPackage(Category category) {
  return category == Category::Package || category == Category::RandomPackage || category == Category::OptionalPackage;
}

std::vector<ItemData> ItemsOf(Category tab) {
  std::vector<ItemData> items = GameData::Items(tab);
  if (tab == Category::EquipmentEvolveResource)
    std::ranges::copy(GameData::Items(Category::CorpsBreak), std::back_inserter(items));
  // Items without a row in the table are dropped, because the cells and the description look up
  // that row by id.
  std::erase_if(items, [](const ItemData& item) { return !ItemCsvData::RecordIdValue.contains(item.Id); });
  std::sort(items.begin(), items.end());
  return items;
}

Action ActionOf(int itemId) {
  // The price is tested first, so it rules over the category: an optional package with price 10
  // gives Pick, the same package with price 0 gives Keep.
  if (ItemCsvData::Price(itemId) < 1) return Action::Keep;
  const Category category = CategoryOf(itemId);
  if (!IsPackage(category)) return Action::Sell;
  return category == Category::OptionalPackage ? Action::Pick : Action::Open;
}

bool WaitsToBeOpened(int itemId) { return IsPackage(CategoryOf(itemId)) && itemId != ITEM_ENERGY_BOTTLE; }

bool CanBeLookedFor(int itemId) {
  // A package without a price has the action Keep, so it passes this test and can be looked for.
  const Action action = ActionOf(itemId);
  return action != Action::Open && action != Action::Pick && CategoryOf(itemId) != Category::Quest;
}

int OpenedAtOnce(int itemId) {
  const int held = GameData::ItemCount(itemId);
  // Of 7 energy bottles one is opened, of 7 other packages all 7. With none held the result is 0.
  return itemId == ITEM_ENERGY_BOTTLE ? std::min(held, 1) : held;
}

shop_rules::Price Proceeds(int itemId) {
  const data::ItemRecord& row = ItemCsvData::At(itemId);
  // Packages are ruled out first, because Choices uses their ExchangeItem as the key of a package
  // row, not as a currency.
  const bool isPurse = !IsPackage(CategoryOf(itemId)) &&
                       (row.ExchangeItem == ITEM_GOLD || row.ExchangeItem == ITEM_BATTLE_SOUL) && row.ExchangeNum > 0;
  if (isPurse) return {row.ExchangeItem, row.ExchangeNum};
  return {ITEM_GOLD, row.Price};
}

std::vector<ItemData> Choices(int packageItemId) {
  const data::ItemPackageRecord& row = data::ItemPackageCsvData::At(ItemCsvData::ExchangeItem(packageItemId));
  std::vector<ItemData> choices;
  // Both columns belong together by index. `at` throws when a reward has no number.
  for (size_t i = 0; i < row.ExchangeItem.size(); ++i)
    choices.emplace_back(row.ExchangeItem[i], row.ExchangeNum.at(i), 0);
  std::sort(choices.begin(), choices.end());
  return choices;
}

Exchange ExchangeOffer() {
  // This order is also the order of the rows in the dialog, whatever the order of the stock.
  constexpr int Order[] = {ITEM_BATTLE_SOUL_PACKAGE_1, ITEM_BATTLE_SOUL_PACKAGE_2, ITEM_BATTLE_SOUL_PACKAGE_3,
                           ITEM_BATTLE_SOUL_PACKAGE_4, ITEM_GOLD_PACKAGE_1,        ITEM_GOLD_PACKAGE_2,
                           ITEM_GOLD_PACKAGE_3,        ITEM_GOLD_PACKAGE_4};
  const std::vector<ItemData> held = GameData::GetPackageExchangeItems();
  Exchange offer;
  for (const int id : Order) {
    const auto item = std::ranges::find(held, id, &ItemData::Id);
    if (item == held.end()) continue;
    offer.items.push_back(*item);
    // Proceeds gives either gold or battle soul, so one test is enough. Three purses of 1000 gold
    // add 3000 to `gold`.
    const shop_rules::Price each = Proceeds(id);
    (each.currency == ITEM_GOLD ? offer.gold : offer.battleSoul) += each.amount * item->Count;
  }
  return offer;
}

}  // namespace features::bag_rules
