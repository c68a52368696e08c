/*
 * Answers the arena's calls: each handler reads the account and the request, changes the player
 * and fills the response, and ArenaCalls ties it to its message. A battle leaves no record here
 * between start and end: StartBattle sends the opponent's rank as the token, and EndBattle finds
 * the opponent again by it. Rank 0 means unranked and is reckoned as one place behind
 * Person::Invented.
 */
#include "data/tables/Buy.h"
#include "data/tables/Item.h"
#include "data/tables/VIP.h"
#include "localserver/calls.h"
#include "localserver/persons.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t CoinsOfWin = 20, CoinsOfLoss = 5;

// Four a little above the player; at the top also those behind him.
void OfferOpponents(Account& account, const ArenaRefreshOpponents::request&,
                    ArenaRefreshOpponents::response& response) {
  response.arenaRank = account.arenaRank;
  response.arenaPoint = account.player->arenaPoint;
  response.battlePower = FightPower(*account.player);
  // Rank 120 gives a step of 10 and the opponents 80, 90, 100 and 110. Below rank 24 the step is
  // 1.
  const std::int64_t rank = account.arenaRank > 0 ? account.arenaRank : Person::Invented + 1,
                     step = std::max<std::int64_t>(1, rank / 12);
  // Where a place above would fall below 1, one behind is taken: rank 3 is offered 7, 6, 1 and 2,
  // in this order.
  for (std::int64_t i = 4; i > 0; --i)
    response.opponents.push_back(Person::OfRank(rank > i * step ? rank - i * step : rank + i).InArena());
}

void StartBattle(Account& account, const ArenaStartBattle::request& request, ArenaStartBattle::response& response) {
  const Person opponent = Person::Find(account, request.opponentId);
  response.consumeItems = Spend(*account.player, {{ITEM_ARENA_TICKET, 1}});
  // EndBattle passes this to Person::OfRank, so it has to stay the opponent's rank.
  response.battleToken = opponent.arenaRank;
  response.opponentHeroes = opponent.heroes;
  response.opponentSkillTree = opponent.skillTree;
  for (const auto& hero : opponent.heroes)  // the battle finds a place for each
    response.opponentDefendHeroes.push_back(proto::Make<FightHero>({.id = hero->id, .pos = -1}));
}

// Who beats a better one takes his rank.
void EndBattle(Account& account, const ArenaEndBattle::request& request, ArenaEndBattle::response& response) {
  Player& player = *account.player;
  const Person opponent = Person::OfRank(request.battleToken);
  player.arenaInfo->fightHeroes = request.fightHeroes;
  // Kept from before the battle, since both the places won and the crystals are counted from it.
  const std::int64_t before = account.arenaRank > 0 ? account.arenaRank : Person::Invented + 1;
  if (request.win) {
    // Beating someone lower changes nothing: from 50, a win over 40 gives rank 40 and 10 places, a
    // win over 60 leaves 50 and 0 places.
    account.arenaRank = std::min(before, opponent.arenaRank);
    response.earnRank = before - account.arenaRank;
    response.earnPoint = opponent.InArena()->winPoint;
    player.arenaPoint += response.earnPoint;
    player.arenaTotalPoint += response.earnPoint;
  }
  proto::Integer& best = player.arenaInfo->historyHighRank;
  // A best of 0 means that there is none yet, so the first rank reached counts as a record.
  if (account.arenaRank > 0 && (best == 0 || account.arenaRank < best)) {
    best = account.arenaRank;
    // One crystal for every 20 places gained in this battle, but at least one: from 300 to 250
    // gives 2, from 50 to 40 gives 1.
    const std::int64_t gems = std::max<std::int64_t>(1, (before - account.arenaRank) / 20);
    Gain(player, {{ITEM_CRYSTAL, gems}});
    response.newHighRankRewards.push_back(proto::Make<Item>({.id = ITEM_CRYSTAL, .count = gems}));
  }
  response.newHighRank = best;
  response.arenaPoint = player.arenaPoint;
  response.arenaRank = account.arenaRank;
  // Coins are paid after a defeat as well, only fewer.
  response.rewards = Gain(player, {{ITEM_ARENA_COIN, request.win ? CoinsOfWin : CoinsOfLoss}});
  Count(account, "ArenaBattle");
  if (request.win) Count(account, "ArenaWin");
}

void SetDefence(Account& account, const ArenaSetDefendHeroes::request& request, ArenaSetDefendHeroes::response&) {
  account.player->arenaInfo->defendHeroes = request.heroes;
}

void BuyTicket(Account& account, const ArenaBuyTicket::request&, ArenaBuyTicket::response& response) {
  Player& player = *account.player;
  // A reference, so the increase at the end changes the player's own count.
  proto::Integer& bought = player.arenaInfo->dailyBuyTicket;
  Allow(bought < VIPCsvData::ArenaTicket(int(player.vip)), "No more ring passes today.");
  // The purchase is looked up by its number in the day: with two bought, the third one's price and
  // goods apply.
  const Purchase purchase = FindPurchase(BUY_ARENA_TICKET, bought + 1);
  Spend(player, {purchase.price});
  Gain(player, {purchase.goods});
  response.arenaTicket = Held(player, ITEM_ARENA_TICKET);
  response.arenaBuy = bought += 1;
}

void SeeLastWeek(Account& account, const ArenaCheckedNewWeekRank::request&,
                 ArenaCheckedNewWeekRank::response& response) {
  // Assigns from right to left: last week's time is stored as seen, and the same value goes into
  // the response.
  response.checkNewWeekTime = account.player->arenaInfo->checkNewWeekTime = account.player->arenaLastWeekInfo->time;
}

}  // namespace

CallList ArenaCalls() {
  return {
      On<ArenaRefreshOpponents>(OfferOpponents), On<ArenaStartBattle>(StartBattle), On<ArenaEndBattle>(EndBattle),
      On<ArenaSetDefendHeroes>(SetDefence),      On<ArenaBuyTicket>(BuyTicket),     On<ArenaGetBattleHistory>(Nothing),
      On<ArenaCheckedNewWeekRank>(SeeLastWeek)};
}

}  // namespace localserver
