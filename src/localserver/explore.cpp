// The dig: a ticket finds a treasure, gems or an exchange ticket buy it within the hour.
#include "data/tables/Buy.h"
#include "data/tables/DropGroup.h"
#include "data/tables/Item.h"
#include "data/tables/TreasureDrop.h"
#include "data/tables/VIP.h"
#include "engine/base/random.h"
#include "localserver/calls.h"
#include "proto/shops.sproto.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t MostADay = 30, FreeTicketInterval = 7200, Lifetime = 3600;  // seconds
constexpr std::int64_t GemsOfPiece = 40;                                           // what one is said to be worth

// Five kinds of pieces, then the one that the page shows largest: a hero, or more of the last kind.
proto::Records<Reward> NewTreasure(const Player& player) {
  const auto fits = [&](const auto& entry) {
    return entry.second.LevelMin <= player.level && player.level <= entry.second.LevelMax;
  };
  const auto found = std::ranges::find_if(TreasureDropCsvData::Data, fits);
  Allow(found != TreasureDropCsvData::Data.end(), "There is nothing to dig up.");
  const TreasureDropRecord& row = (*found).second;
  const std::tuple<int, const std::vector<int>&, const std::vector<int>&> kinds[] = {
      {row.BadgeGroup, row.BadgeNum, row.HeroBadgeNumP},
      {row.CorpsItemGroup, row.CorpsItemNum, row.CorpsItemNumP},
      {row.ItemGroup, row.ItemNum, row.ItemNumP}};
  proto::Records<Reward> treasure;
  for (const auto& [group, counts, weights] : kinds) {
    for (int i = counts.at(DrawByWeight(weights)); i > 0; --i) {
      const Amount piece = Draw(group);
      treasure.push_back(proto::Make<Reward>({.id = piece.item, .count = piece.count}));
    }
  }
  if (row.HeroNum.at(DrawByWeight(row.HeroBadgeNumP)) > 0)
    treasure.push_back(proto::Make<Reward>({.hero = NewHero(Draw(row.HeroGroup).item)}));
  return treasure;
}

void OpenTreasure(Account& account, const TreasureOpen::request&, TreasureOpen::response& response) {
  ExploreTreasure& explore = *account.player->exploreTreasure;
  Allow(explore.dailyExplore < MostADay, "Enough holes for today.");
  const proto::Records<Reward> treasure = NewTreasure(*account.player);
  response.consumeItems = Spend(*account.player, {{ITEM_TREASURE_TICKET, 1}});
  explore.treasures = treasure;
  explore.totalGem = GemsOfPiece * std::ssize(treasure);
  explore.expireAt = Now() + Lifetime;
  explore.eventType = 0;
  explore.dailyExplore += 1;
  explore.exploreCount += 1;
  response.treasureInfo = account.player->exploreTreasure;
  Count(account, "TreasureNum");
}

void BuyTreasure(Account& account, const TreasureBuy::request& request, TreasureBuy::response& response) {
  Player& player = *account.player;
  ExploreTreasure& explore = *player.exploreTreasure;
  Allow(explore.expireAt > Now(), "This treasure is gone.");
  const Amount price =
      request.useTicket ? Amount{ITEM_TREASURE_EXCHANGE_TICKET, 1} : FindPurchase(BUY_TREASURE_CONTENT, 1).price;
  response.consumeItems = Spend(player, {price});
  for (const auto& piece : explore.treasures)
    response.rewards.push_back(piece->hero ? GainHero(player, piece->hero->id)
                                           : Gain(player, {{piece->id, piece->count}}).front());
  explore.expireAt = 0;
  response.treasureInfo = player.exploreTreasure;
  Count(account, "BuyTreasureNum");
}

void TakeTicket(Account& account, const TreasureReceiveTicket::request&, TreasureReceiveTicket::response& response) {
  ExploreTreasure& explore = *account.player->exploreTreasure;
  Allow(explore.freeTicketTime <= Now(), "The next free dig permit isn't due yet.");
  response.rewards = Gain(*account.player, {{ITEM_TREASURE_TICKET, 1}});
  response.freeTicketTime = explore.freeTicketTime = Now() + FreeTicketInterval;
}

void BuyTicket(Account& account, const TreasureBuyTicket::request&, TreasureBuyTicket::response& response) {
  Player& player = *account.player;
  proto::Integer& bought = player.exploreTreasure->dailyBuyTicket;
  Allow(bought < VIPCsvData::Treasure(int(player.vip)), "No more dig permits today.");
  const Purchase purchase = FindPurchase(BUY_TREASURE_TICKET, bought + 1);
  response.consumeItems = Spend(player, {purchase.price});
  response.rewards = Gain(player, {purchase.goods});
  response.dailyBuy = bought += 1;
}

}  // namespace

CallList ExploreCalls() {
  return {On<TreasureOpen>(OpenTreasure), On<TreasureBuy>(BuyTreasure), On<TreasureReceiveTicket>(TakeTicket),
          On<TreasureBuyTicket>(BuyTicket)};
}

}  // namespace localserver
