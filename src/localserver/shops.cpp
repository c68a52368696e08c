// Buying and selling.
#include "data/tables/Buy.h"
#include "data/tables/BuyGold.h"
#include "data/tables/BuyGoldLevel.h"
#include "data/tables/DropGroup.h"
#include "data/tables/Item.h"
#include "data/tables/ItemPackage.h"
#include "data/tables/RunePrice.h"
#include "data/tables/Shop.h"
#include "data/tables/ShopDropGroup.h"
#include "data/tables/VIP.h"
#include "engine/base/random.h"
#include "localserver/calls.h"
#include "proto/shops.sproto.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t EnergyOfBottle = 60;
constexpr int PackageDrop = RANDOM_MAINQUEST_DROP_4001;  // what packages without a list of their own give
constexpr int PiecesOfPackage = 3;

// Each place of a shop draws from the best group that the player's level has opened.
std::shared_ptr<Shop> NewShop(const Player& player, std::int64_t id) {
  const ShopRecord& row = ShopCsvData::Data.at(int(id));
  const auto shop =
      proto::Make<Shop>({.id = id, .nextRefreshTime = Midnight(), .dailyRefresh = 0, .createTime = Now()});
  for (std::size_t place = 0; place < row.Position.size(); ++place) {
    const std::vector<int>& groups = row.DropGroupAndLevel.at(place);  // group, level, group, level, ...
    std::size_t best = 0;
    // The last group whose level is reached wins, so the table must list levels in rising order:
    // {7, 1, 8, 20, 9, 40} at level 25 gives group 8. If none is reached, the first group stays. A
    // group without a level at the end is skipped.
    for (std::size_t i = 0; i + 1 < groups.size(); i += 2)
      if (groups[i + 1] <= player.level) best = i;
    const ShopDropGroupRecord& goods = ShopDropGroupCsvData::Data.at(groups.at(best));
    // One draw picks the same index in all the lists of goods, so thing, amount, currency and
    // price belong together.
    const std::size_t drawn = DrawByWeight(goods.ItemDropWeight);
    shop->items.push_back(proto::Make<ShopItem>({.index = row.Position[place],
                                                 .id = goods.ItemID.at(drawn),
                                                 .count = goods.ItemNum.at(drawn),
                                                 .currency = goods.Currency.at(drawn),
                                                 .price = goods.Price.at(drawn),
                                                 .buyCount = 0,
                                                 .maxBuyNum = row.BuyCount.at(place)}));
  }
  return shop;
}

void RefreshShop(Account& account, const ShopRefresh::request& request, ShopRefresh::response& response) {
  static const std::unordered_map<std::int64_t, int> prices = {{SHOP_NORMAL, BUY_SHOP_NORMAL},
                                                               {SHOP_TRAVEL, BUY_SHOP_TRAVEL},
                                                               {SHOP_ARENA, BUY_SHOP_ARENA},
                                                               {SHOP_CRUSADE, BUY_SHOP_CRUSADE}};
  Player& player = *account.player;
  auto& shops = player.shopsInfo->shops;
  const auto held = FindById(shops, request.shopId);
  // A shop is due when the player doesn't hold it yet or its time has passed. One that isn't due
  // is returned as it stands unless force is set.
  const bool isDue = !held || held->nextRefreshTime <= Now();
  if (!isDue && !request.force) {
    response.shop = held;
    return;
  }
  // The count of paid refreshes starts over with a due shop. After two of them FindPurchase is
  // asked for the third, and dailyRefresh becomes 3. With force even a due shop costs the first
  // price.
  const std::int64_t refreshed = isDue ? 0 : +held->dailyRefresh;
  // This is still a local draw: if the shop has no price or the payment is refused, the player
  // keeps the old goods.
  const auto shop = NewShop(player, request.shopId);
  if (request.force) {
    Allow(prices.contains(request.shopId), "This shop takes its time.");
    response.consumeItems = Spend(player, {FindPurchase(prices.at(request.shopId), refreshed + 1).price});
    shop->dailyRefresh = refreshed + 1;
  }
  // Compares pointers, so the held shop makes room for the new one; a null held matches no shop.
  std::erase(shops, held);
  shops.push_back(shop);
  response.shop = shop;
}

void BuyGoods(Account& account, const ShopBuyItem::request& request, ShopBuyItem::response& response) {
  Player& player = *account.player;
  const auto shop = FindById(player.shopsInfo->shops, request.shopId);
  Allow(shop != nullptr, "This shop is closed.");
  // itemIndex is the Position that NewShop gave to the goods, not their place in the list.
  const auto goods = std::ranges::find(shop->items, +request.itemIndex, [](const auto& item) { return +item->index; });
  Allow(goods != shop->items.end(), "There is no such thing here.");
  ShopItem& item = **goods;
  // Counts are in lots. With maxBuyNum 5 and buyCount 3 a request for 2 passes and one for 3
  // doesn't; two lots of 10 pieces at price 50 cost 100 and bring 20 pieces. The first test keeps
  // a negative count from turning the trade around.
  Allow(request.count > 0 && item.buyCount + request.count <= item.maxBuyNum, "Sold out.");
  response.consumeItems = Spend(player, {{item.currency, item.price * request.count}});
  response.rewards = Gain(player, {{item.id, item.count * request.count}});
  response.buyCount = item.buyCount += request.count;
}

// What items of one kind turn into when they are given out of the bag.
std::vector<Amount> ValueOf(const Item& sold, std::int64_t picked) {
  // The order of the cases matters: "OptionalPackage" also ends with "Package" and would otherwise
  // be drawn at random, and a bottle gives energy whatever its row says. Expects a positive count,
  // which GiveItems checks.
  const ItemRecord& row = ItemCsvData::Data.at(int(sold.id));
  const std::int64_t count = sold.count;
  if (sold.id == ITEM_ENERGY_BOTTLE) return {{ITEM_ENERGY, EnergyOfBottle * count}};
  if (row.Category == "OptionalPackage") {
    const ItemPackageRecord& choice = ItemPackageCsvData::Data.at(row.ExchangeItem);
    const auto place = std::ranges::find(choice.ExchangeItem, picked) - choice.ExchangeItem.begin();
    Allow(place < std::ssize(choice.ExchangeItem), "That isn't in this package.");
    return {{picked, choice.ExchangeNum.at(std::size_t(place)) * count}};
  }
  if (row.Category.ends_with("Package")) {
    const int group = sold.id == ITEM_RANDOM_EMBLEM_PACKAGE ? RANDOM_EMBLEM_PACKAGE_DROP : PackageDrop;
    std::vector<Amount> pieces;
    // Every piece is drawn for itself: 2 packages make 6 draws, and the same thing may come up
    // more than once.
    for (std::int64_t i = 0; i < count * PiecesOfPackage; ++i) pieces.push_back(Draw(group));
    return pieces;
  }
  if (row.ExchangeItem != 0) return {{row.ExchangeItem, row.ExchangeNum * count}};
  return {{ITEM_GOLD, row.Price * count}};
}

void GiveItems(Account& account, const SellItem::request& request, SellItem::response& response) {
  std::vector<Amount> given, value;
  for (const auto& item : request.items) {
    Allow(item->count > 0, "Nothing for nothing.");
    given.push_back({item->id, item->count});
    for (const Amount& piece : ValueOf(*item, request.ItemId)) value.push_back(piece);
  }
  // The things leave the bag before their value comes in, so nothing can be paid for with what it
  // turns into.
  Spend(*account.player, given);
  response.rewards = Gain(*account.player, value);
}

void BuyPurse(Account& account, const BuyGold::request&, BuyGold::response& response) {
  Player& player = *account.player;
  DailyInfo& today = *player.dailyInfo;
  Allow(today.buyGold < VIPCsvData::Gold(int(player.vip)), "No more gold today.");
  const Purchase purchase = FindPurchase(BUY_GOLD, today.buyGold + 1);
  const BuyGoldRecord& luck = BuyGoldCsvData::Data.at(std::size_t(+player.vip));
  response.consumeItems = Spend(player, {purchase.price});
  // The chance is in percent. It grows after each purchase without luck, for instance from 10 to
  // 15 when the increment is 5, and falls to 0 after a lucky one.
  const bool isLucky = engine::Random::Int(0, 100) < today.buyGoldCritProb;
  const std::int64_t times = isLucky ? engine::Random::IntBetween(luck.Crit_Min, luck.Crit_Max) : 1;
  // goods.count isn't an amount here but names a column: at level 12 a count of 3 reads column
  // Buy_3 in row 11, as the rows start at level 1.
  const int gold =
      BuyGoldLevelCsvData::ValueOf<int>(int(player.level) - 1, fmt::format("Buy_{}", purchase.goods.count));
  response.rewards = Gain(player, {{ITEM_GOLD, gold * times}});
  response.success = {times};
  response.dailyBuy = today.buyGold += 1;
  response.nextCritProb = today.buyGoldCritProb = isLucky ? 0 : today.buyGoldCritProb + luck.CritProIncre.front();
  Count(account, "BuyGoldNum");
}

void BuyRations(Account& account, const BuyEnergy::request&, BuyEnergy::response& response) {
  Player& player = *account.player;
  proto::Integer& bought = player.dailyInfo->buyEngery;
  Allow(bought < VIPCsvData::Energy(int(player.vip)), "No more rations today.");
  const Purchase purchase = FindPurchase(BUY_ENERGY, bought + 1);
  response.consumeItems = Spend(player, {purchase.price});
  // Here the goods hold the amount itself, unlike in BuyPurse, where they only point to it.
  Gain(player, {purchase.goods});
  response.dailyBuy = bought += 1;
}

void BuyRunes(Account& account, const BuyRunePackage::request& request, BuyRunePackage::response& response) {
  Player& player = *account.player;
  auto& bought = player.recordInfo->purchasedRunePackage;
  const RunePriceRecord& row = RunePriceCsvData::Data.at(int(request.id));
  // A package is sold once to a player. Its id is noted in recordInfo, not in dailyInfo with the
  // counts of the day.
  Allow(player.vip >= row.VipLimit && !Has(bought, request.id), "This package isn't for sale.");
  response.consumeItems = Spend(player, {{row.CurrencyType, row.Price}});
  response.rewards = Gain(player, {{ITEM_RUNE, row.GetCount}});
  bought.push_back(request.id);
}

}  // namespace

CallList ShopCalls() {
  return {On<ShopRefresh>(RefreshShop), On<ShopBuyItem>(BuyGoods), On<SellItem>(GiveItems),
          On<BuyGold>(BuyPurse),        On<BuyEnergy>(BuyRations), On<BuyRunePackage>(BuyRunes)};
}

}  // namespace localserver
