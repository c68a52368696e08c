// The dig, where a ticket finds a treasure that gems buy within the hour, and the feast, a row of heroes whose emblems
// are bought together.
#include "data/tables/Banquet.h"
#include "data/tables/Buy.h"
#include "data/tables/TreasureDrop.h"
#include "data/tables/VIP.h"
#include "localserver/goods/goods.h"
#include "localserver/world/persons.h"

namespace localserver {

namespace {

constexpr int64_t DigsOfDay = 30;
constexpr int64_t GemsOfPiece = 40;  // what one is said to be worth
constexpr int64_t FeastSeats = 6, MostLockedSeats = 2;

// Five kinds of pieces, then the one that the page shows largest: a hero, or more of the last kind.
Records<Reward> NewTreasure(World& world, int64_t level) {
  const auto fits = [&](const auto& entry) { return entry.second.LevelMin <= level && level <= entry.second.LevelMax; };
  const auto found = std::ranges::find_if(TreasureDropCsvData::Data, fits);
  Allow(found != TreasureDropCsvData::Data.end(), "There is nothing to dig up.");
  const TreasureDropRecord& row = (*found).second;
  const std::tuple<int, const std::vector<int>&, const std::vector<int>&> kinds[] = {
      {row.BadgeGroup, row.BadgeNum, row.HeroBadgeNumP},
      {row.CorpsItemGroup, row.CorpsItemNum, row.CorpsItemNumP},
      {row.ItemGroup, row.ItemNum, row.ItemNumP}};
  Records<Reward> treasure;
  for (const auto& [group, counts, weights] : kinds) {
    for (int i = counts.at(DrawByWeight(world, weights)); i > 0; --i) {
      const Amount piece = Draw(world, group);
      treasure.push_back(Make<Reward>({.id = piece.item, .count = piece.count}));
    }
  }
  if (row.HeroNum.at(DrawByWeight(world, row.HeroBadgeNumP)) > 0)
    treasure.push_back(Make<Reward>({.hero = NewHero(Draw(world, row.HeroGroup).item)}));
  return treasure;
}

void OpenTreasure(Caller& me, In<TreasureOpen>, Out<TreasureOpen> response) {
  ExploreTreasure& explore = *me.player.exploreTreasure;
  Allow(explore.dailyExplore < DigsOfDay, "Enough holes for today.");
  me.Pay({{ITEM_TREASURE_TICKET, 1}});
  explore.treasures = NewTreasure(me.world, me.player.level);
  explore.totalGem = GemsOfPiece * std::ssize(explore.treasures);
  explore.expireAt = Now() + SecondsOfHour;
  explore.eventType = 0;
  explore.dailyExplore += 1;
  explore.exploreCount += 1;
  response.treasureInfo = me.player.exploreTreasure;
  Count(me.player, "TreasureNum");
}

void BuyTreasure(Caller& me, In<TreasureBuy> request, Out<TreasureBuy> response) {
  ExploreTreasure& explore = *me.player.exploreTreasure;
  Allow(explore.expireAt > Now(), "This treasure is gone.");
  me.Pay({request.useTicket ? Amount{ITEM_TREASURE_EXCHANGE_TICKET, 1} : FindPurchase(BUY_TREASURE_CONTENT, 1).price});
  for (const auto& piece : explore.treasures) {
    if (piece->hero)
      me.GiveHero(piece->hero->id);
    else
      me.Give({{piece->id, piece->count}});
  }
  explore.expireAt = 0;
  response.treasureInfo = me.player.exploreTreasure;
  Count(me.player, "BuyTreasureNum");
}

void TakeDigTicket(Caller& me, In<TreasureReceiveTicket>, Out<TreasureReceiveTicket> response) {
  ExploreTreasure& explore = *me.player.exploreTreasure;
  Allow(explore.freeTicketTime <= Now(), "The next free dig permit isn't due yet.");
  me.Give({{ITEM_TREASURE_TICKET, 1}});
  response.freeTicketTime = explore.freeTicketTime = Now() + FreeDigInterval;
}

void BuyDigTicket(Caller& me, In<TreasureBuyTicket>, Out<TreasureBuyTicket> response) {
  proto::Integer& bought = me.player.exploreTreasure->dailyBuyTicket;
  me.Give({me.BuyAgain(BUY_TREASURE_TICKET, bought, VIPCsvData::Treasure(int(me.player.vip)))});
  response.dailyBuy = bought;
}

// The first seat is the week's guest of honour. No hero sits twice.
void SeatFeast(World& world, Ids& seats, const Ids& locked) {
  const BanquetRecord& row = BanquetCsvData::At(TREASURE_BANQUET);
  seats.resize(FeastSeats);
  seats[0] = Nth(row.BanquetHero, WeekOf(world.day) % std::ssize(row.BanquetHero) + 1);
  for (int64_t seat = 1; seat < FeastSeats; ++seat) {
    if (Has(locked, seat)) continue;
    const bool isSenior = DrawByWeight(world, {row.NormalHeroProb, row.SeniorHeroProb}) == 1;
    std::vector<int> choice = isSenior ? row.SeniorHero : row.NormalHero;
    std::erase_if(choice, [&](int hero) { return Has(seats, hero); });
    seats[size_t(seat)] = AnyOf(world, choice);
  }
}

void RefreshFeast(Caller& me, In<SoulBoxRefresh> request, Out<SoulBoxRefresh> response) {
  CheckIds(request.lockedHeroIndex, 0, MostLockedSeats);
  for (const int64_t seat : request.lockedHeroIndex) Within(seat, 1, FeastSeats - 1);
  me.Pay({FindPurchase(BUY_SOUL_BOX_REFRESH, std::ssize(request.lockedHeroIndex)).price});
  SeatFeast(me.world, me.player.exploreTreasure->soulbox, request.lockedHeroIndex);
  response.soulbox = me.player.exploreTreasure->soulbox;
}

// Each guest leaves some emblems; the guest of honour may stay himself.
void BuyFeast(Caller& me, In<SoulBoxBuy>, Out<SoulBoxBuy> response) {
  const BanquetRecord& row = BanquetCsvData::At(TREASURE_BANQUET);
  ExploreTreasure& explore = *me.player.exploreTreasure;
  me.BuyAgain(BUY_SOUL_BOX, explore.dailyBuySoulbox, VIPCsvData::SoulBox(int(me.player.vip)));
  for (const int64_t hero : explore.soulbox) {
    if (hero == explore.soulbox.front() && Roll(me.world, 1, 100) <= row.BanquetHeroProb.front())
      me.GiveHero(hero);
    else
      me.Give({{SummonPrice(hero).item, row.EmblemNum.at(DrawByWeight(me.world, row.EmblemProb))}});
  }
  response.dailyBuy = explore.dailyBuySoulbox;
  me.tells.quests = false;
}

const Answers ExploreAnswers = {On<TreasureOpen>(OpenTreasure),           On<TreasureBuy>(BuyTreasure),
                                On<TreasureReceiveTicket>(TakeDigTicket), On<TreasureBuyTicket>(BuyDigTicket),
                                On<SoulBoxRefresh>(RefreshFeast),         On<SoulBoxBuy>(BuyFeast)};

}  // namespace

void StartExploreDay(World& world, Player& player) {
  ExploreTreasure& explore = *player.exploreTreasure;
  explore.dailyBuyTicket = explore.dailyExplore = explore.dailyBuySoulbox = 0;
  SeatFeast(world, explore.soulbox, {});
}

}  // namespace localserver
