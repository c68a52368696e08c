// How a call is answered: by one function, which changes the world and fills in what is special about its response.
//
//   void BuyRunes(Caller& me, In<BuyRunePackage> request, Out<BuyRunePackage>) {
//     const RunePriceRecord& row = Row<RunePriceCsvData>(request.id);
//     me.Pay({{row.CurrencyType, row.Price}});
//     me.Give({{ITEM_RUNE, row.GetCount}});
//   }
//   const Answers ShopAnswers = {On<BuyRunePackage>(BuyRunes)};
//
// What many responses tell alike is filled in afterwards, wherever the response has such a field: what was paid and
// given, balances, rations, level, and the quests that moved. Pushes follow from the change as well: see realm.h.
#pragma once
#include "localserver/player/holdings.h"
#include "localserver/player/quests.h"
#include "localserver/world/clock.h"
#include "proto/guild.sproto.h"
#include "proto/shops.sproto.h"
#include "proto/sproto.h"
#include "proto/tutorial.sproto.h"

namespace localserver {

// The player whose call is being answered.
struct Caller {
  Caller(World& world, Account& account) : world(world), account(account), player(*account.player) {}

  void Pay(const Amounts& price);  // refuses when he lacks any of it
  // Goods of which the client cannot learn from this response reach the player by letter, and so do spars for which he
  // has no room.
  void Give(const Amounts& goods);
  void GiveSome(const Amounts& goods);    // refuses when he can carry none of them
  void GiveBought(const Amounts& goods);  // refuses when he cannot carry all that he pays for
  void GiveHero(int64_t id);              // or his pennants, when the player has him already
  // Pays for one more of today's purchases of a row of the sheet Buy, counts it, and returns what the row offers.
  Amount BuyAgain(int row, proto::Integer& boughtToday, int64_t most);

  World& world;
  Account& account;
  Player& player;
  Records<Item> paid;
  Records<Reward> given;

  // Which goods the client takes over from this response. The few calls whose clients ignore spars clear `spars`.
  struct {
    bool energy = false, level = false, vip = false, spars = true;
  } tells;
};

template <class Call>
using In = const typename Call::request&;
template <class Call>
using Out = typename Call::response&;

using Handler = std::function<proto::AnyRecord(Caller&, std::string_view request)>;

// Each file of calls holds one of these, which enters them into the table.
struct Answers {
  Answers(std::initializer_list<std::pair<const int64_t, Handler>> handlers);
  static const Handler* Find(int64_t tag);  // null for the three ways to log in, which are the game server's
};

// The client ignores the quests in the feast's response.
template <class Response>
concept TellsQuests = !std::same_as<Response, SoulBoxBuy::response>;
template <class Response>
concept TellsDailyQuests = TellsQuests<Response> && requires(Response response) { response.updatedDailyQuests; };
template <class Response>
concept TellsMainQuests = TellsQuests<Response> && requires(Response response) { response.updatedMainQuests; };

template <class Response>
void TellChanges(Caller& me, const QuestNews& news, Response& response) {
  const Player& player = me.player;
  if constexpr (requires { response.consumeItems; }) response.consumeItems = me.paid;
  if constexpr (requires { response.rewards = me.given; }) response.rewards = me.given;
  if constexpr (requires { response.reward; }) response.reward = me.given;
  if constexpr (requires { response.energyRegenFrom; }) {
    response.energy = player.energy;
    response.energyRegenFrom = player.energyRegenFrom;
  }
  if constexpr (requires { response.playerExp; }) {
    response.playerLevel = player.level;
    response.playerExp = player.exp;
  }
  if constexpr (requires { response.goldBalance; }) response.goldBalance = player.gold;
  if constexpr (requires { response.gemBalance; }) response.gemBalance = player.gem;
  if constexpr (requires { response.battleSoulBalance; }) response.battleSoulBalance = player.battleSoul;
  if constexpr (TellsDailyQuests<Response>) response.updatedDailyQuests = news.Daily(me.account);
  if constexpr (TellsMainQuests<Response>) response.updatedMainQuests = news.Main(me.account);
}

template <class Call>
std::pair<const int64_t, Handler> On(void (*answer)(Caller&, In<Call>, Out<Call>)) {
  return {Call::Tag, [answer](Caller& me, std::string_view bytes) {
            typename Call::request request;
            proto::Decode(bytes, request);
            const auto response = Make<typename Call::response>();
            me.tells.energy = requires { response->energyRegenFrom; };
            me.tells.level = requires { response->playerExp; };
            const QuestNews news(me.player);
            if constexpr (TellsDailyQuests<typename Call::response>) DealOpenedQuests(me.account);
            answer(me, request, *response);
            TellChanges(me, news, *response);
            return proto::AnyRecord{&Call::response::Type, response};
          }};
}

}  // namespace localserver
