// Buying and selling.
#include "data/tables/Buy.h"
#include "data/tables/BuyGold.h"
#include "data/tables/BuyGoldLevel.h"
#include "data/tables/DropGroup.h"
#include "data/tables/Feature.h"
#include "data/tables/ItemPackage.h"
#include "data/tables/RunePrice.h"
#include "data/tables/Shop.h"
#include "data/tables/ShopDropGroup.h"
#include "data/tables/VIP.h"
#include "localserver/goods/goods.h"

namespace localserver {

namespace {

constexpr int64_t DrawsOfPackage = 3, MostPackagesAtOnce = 9999;
constexpr double TravellerChance = 0.1;

// Each place of a shop draws from the best group that the player's level has opened, and something that no place before
// it has, as long as there is any.
std::shared_ptr<Shop> StockShop(Caller& me, int64_t id) {
  const ShopRecord& row = Row<ShopCsvData>(id);
  Records<Shop>& shops = me.player.shopsInfo->shops;
  if (!Find(shops, id)) shops.push_back(Make<Shop>({.id = id, .createTime = 0}));
  const auto shop = Find(shops, id);
  if (shop->nextRefreshTime <= Now()) shop->dailyRefresh = 0;
  shop->nextRefreshTime = StartOfDay(me.world.day + 1);
  shop->items.clear();
  for (size_t place = 0; place < row.Position.size(); ++place) {
    const std::vector<int>& groups = row.DropGroupAndLevel.at(place);  // group, level, group, level, ...
    size_t best = 0;
    for (size_t i = 0; i + 1 < groups.size(); i += 2)
      if (groups[i + 1] <= me.player.level) best = i;
    const ShopDropGroupRecord& goods = ShopDropGroupCsvData::At(groups.at(best));
    std::vector<int> weights = goods.ItemDropWeight;
    for (size_t i = 0; i < weights.size(); ++i)
      if (Find(shop->items, goods.ItemID[i])) weights[i] = 0;
    const bool isAllThere = std::ranges::max(weights) == 0;
    const size_t drawn = DrawByWeight(me.world, isAllThere ? goods.ItemDropWeight : weights);
    shop->items.push_back(Make<ShopItem>({.index = row.Position[place],
                                          .id = goods.ItemID.at(drawn),
                                          .count = goods.ItemNum.at(drawn),
                                          .currency = goods.Currency.at(drawn),
                                          .price = goods.Price.at(drawn),
                                          .buyCount = 0,
                                          .maxBuyNum = row.BuyCount.at(place)}));
  }
  return shop;
}

void RefreshShop(Caller& me, In<ShopRefresh> request, Out<ShopRefresh> response) {
  static const std::unordered_map<int64_t, int> prices = {{SHOP_NORMAL, BUY_SHOP_NORMAL},
                                                          {SHOP_TRAVEL, BUY_SHOP_TRAVEL},
                                                          {SHOP_ARENA, BUY_SHOP_ARENA},
                                                          {SHOP_CRUSADE, BUY_SHOP_CRUSADE}};
  const auto held = Find(me.player.shopsInfo->shops, request.shopId);
  const bool isDue = !held || held->nextRefreshTime <= Now();
  response.shop = isDue || request.force ? StockShop(me, request.shopId) : held;
  if (!request.force) return;
  Allow(prices.contains(request.shopId), "This shop takes its time.");
  me.BuyAgain(prices.at(request.shopId), response.shop->dailyRefresh, INT32_MAX);
}

void BuyGoods(Caller& me, In<ShopBuyItem> request, Out<ShopBuyItem> response) {
  Allow(request.shopId != SHOP_CLUB_ARENA, "This shop takes only the guild's coins.");
  me.Pay({BuyFromShop(me, request.shopId, request.itemIndex, request.count, response.buyCount)});
}

// What items of one kind turn into when they are given out of the bag.
Amounts ValueOf(World& world, Amount sold, int64_t picked) {
  const ItemRecord& row = Row<ItemCsvData>(sold.item);
  if (row.Category.ends_with("Package")) {
    if (row.ExchangeItem == None) {
      Amounts drawn(size_t(Within(sold.count, 1, MostPackagesAtOnce, LOC_REFUSED_OPEN_FEWER) * DrawsOfPackage));
      for (Amount& piece : drawn) piece = Draw(world, row.RandomPackageDrop.at(0));
      return drawn;
    }
    const ItemPackageRecord& inside = ItemPackageCsvData::At(row.ExchangeItem);
    Amounts pieces = AmountsOf(inside.ExchangeItem, inside.ExchangeNum);
    if (row.Category == "OptionalPackage") {
      std::erase_if(pieces, [picked](const Amount& piece) { return piece.item != picked; });
      Allow(!pieces.empty(), "That isn't in this package.");
    }
    for (Amount& piece : pieces) piece.count *= sold.count;
    return pieces;
  }
  if (row.ExchangeItem != None) return {{row.ExchangeItem, row.ExchangeNum * sold.count}};
  Allow(row.Category != "Currency" && row.Price > 0, "Nobody buys that.");
  return {{ITEM_GOLD, row.Price * sold.count}};
}

void SellItems(Caller& me, In<SellItem> request, Out<SellItem>) {
  CheckIds(IdsOf(request.items), 1, std::ssize(me.player.items));
  Amounts sold, value;
  for (const auto& item : request.items) sold.push_back({item->id, Within(item->count, 1, INT32_MAX)});
  for (const Amount& amount : sold) Row<ItemCsvData>(amount.item);
  me.Pay(sold);
  for (const Amount& amount : sold) AppendAll(value, ValueOf(me.world, amount, request.ItemId));
  me.GiveBought(value);
}

// The luck of a multiple purse grows with each plain one.
void BuyPurse(Caller& me, In<BuyGold>, Out<BuyGold> response) {
  DailyInfo& today = *me.player.dailyInfo;
  const int64_t purse = me.BuyAgain(BUY_GOLD, today.buyGold, VIPCsvData::Gold(int(me.player.vip))).count;
  const BuyGoldRecord& luck = Nth(BuyGoldCsvData::Data, me.player.vip + 1);
  const bool isLucky = Roll(me.world, 1, 100) <= today.buyGoldCritProb;
  const int64_t times = isLucky ? Roll(me.world, luck.Crit_Min, luck.Crit_Max) : 1;
  const int gold = BuyGoldLevelCsvData::ValueOf<int>(int(me.player.level) - 1, fmt::format("Buy_{}", purse));
  me.GiveBought({{ITEM_GOLD, gold * times}});
  response.success = {times};
  response.dailyBuy = today.buyGold;
  response.nextCritProb = today.buyGoldCritProb = isLucky ? 0 : today.buyGoldCritProb + luck.CritProIncre.front();
  Count(me.player, "BuyGoldNum");
}

void BuyRations(Caller& me, In<BuyEnergy>, Out<BuyEnergy> response) {
  proto::Integer& bought = me.player.dailyInfo->buyEngery;
  me.GiveBought({me.BuyAgain(BUY_ENERGY, bought, VIPCsvData::Energy(int(me.player.vip)))});
  response.dailyBuy = bought;
}

void BuyRunes(Caller& me, In<BuyRunePackage> request, Out<BuyRunePackage>) {
  const RunePriceRecord& row = Row<RunePriceCsvData>(request.id);
  Allow(me.player.vip >= row.VipLimit, "This package isn't for sale.");
  TakeOnce(me.player.recordInfo->purchasedRunePackage, request.id);
  me.Pay({{row.CurrencyType, row.Price}});
  me.GiveBought({{ITEM_RUNE, row.GetCount}});
}

const Answers ShopAnswers = {On<ShopRefresh>(RefreshShop), On<ShopBuyItem>(BuyGoods), On<SellItem>(SellItems),
                             On<BuyGold>(BuyPurse),        On<BuyEnergy>(BuyRations), On<BuyRunePackage>(BuyRunes)};

}  // namespace

std::shared_ptr<Shop> MeetTraveller(Caller& me) {
  const auto held = Find(me.player.shopsInfo->shops, SHOP_TRAVEL);
  const bool isHere =
      VIPCsvData::TravelOpen(int(me.player.vip)) != 0 || (held && Now() < held->createTime + SecondsOfHour);
  if (isHere || me.player.level < UnlockLevel(FEATURE_TRAVEL_SHOP_LEVEL) || !Happens(me.world, TravellerChance))
    return nullptr;
  const auto shop = StockShop(me, SHOP_TRAVEL);
  shop->createTime = Now();
  return shop;
}

Amount BuyFromShop(Caller& me, int64_t shop, int64_t place, int64_t count, proto::Integer& boughtNow) {
  const Records<ShopItem>& shelf = Need(me.player.shopsInfo->shops, shop, "This shop is closed.").items;
  const auto found = std::ranges::find(shelf, place, [](const auto& goods) { return +goods->index; });
  Allow(found != shelf.end(), "There is no such thing here.");
  ShopItem& goods = **found;
  boughtNow = goods.buyCount += Within(count, 1, goods.maxBuyNum - goods.buyCount, LOC_REFUSED_SOLD_OUT);
  me.GiveBought({{goods.id, goods.count * count}});
  return {goods.currency, goods.price * count};
}

}  // namespace localserver
