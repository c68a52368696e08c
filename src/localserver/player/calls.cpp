/*
 * Keeps one table of request handlers by tag and carries out what a Caller pays and receives.
 * Answers objects add their handlers when they are built, and Find looks them up later. Paying and
 * giving change the player and note the result in paid and given, while goods the response can't
 * show go out by mail.
 */
#include "localserver/player/calls.h"

#include "localserver/goods/goods.h"
#include "localserver/player/mail.h"
#include "localserver/world/persons.h"
#include "localserver/world/texts.h"

namespace localserver {

// The map is made at first use, so Answers objects built before main find it ready, whatever order
// their files are initialised in.
static std::unordered_map<int64_t, Handler>& HandlersByTag() {
  static std::unordered_map<int64_t, Handler> handlers;
  return handlers;
}

Answers::Answers(std::initializer_list<std::pair<const int64_t, Handler>> handlers) {
  // insert keeps what is there: of two handlers for one tag the first stays.
  HandlersByTag().insert(handlers);
}

const Handler* Answers::Find(int64_t tag) {
  const auto found = HandlersByTag().find(tag);
  return found != HandlersByTag().end() ? &found->second : nullptr;
}

void Caller::Pay(const Amounts& price) {
  for (const auto& [item, count] : Summed(price)) {
    Take(player, {item, count});
    paid.push_back(Make<Item>({.id = item, .count = count}));
    if (item == ITEM_CRYSTAL) NoteGemsSpent(account, count);
  }
}

void Caller::Give(const Amounts& goods) {
  Amounts parcel;
  for (const Amount& amount : Summed(goods)) {
    // An amount is untold when this response has no field to show it, as with energy while
    // tells.energy is false. Spars also count as untold when there is no room, so they wait in a
    // letter.
    const bool isUntold = (amount.item == ITEM_ENERGY && !tells.energy) ||
                          (amount.item == ITEM_KNIGHTS_EXP && !tells.level) ||
                          (amount.item == ITEM_VIP_EXP && !tells.vip) ||
                          (IsSpar(amount.item) && (!tells.spars || !HasRoom(player, amount)));
    if (isUntold)
      parcel.push_back(amount);
    else if (const auto reward = Add(player, amount); reward->count > 0)
      given.push_back(reward);
  }
  if (parcel.empty()) return;
  Post(account, {LOC_MAIL_NAME_MYSTERIOUS, LOC_SERVER_PARCEL_TITLE, LOC_SERVER_PARCEL_BODY, parcel});
}

void Caller::GiveSome(const Amounts& goods) {
  Give(goods);
  if (given.empty())
    for (const Amount& amount : goods) CheckRoom(player, amount);
}

void Caller::GiveBought(const Amounts& goods) {
  // Room is checked for the whole purchase before the first item is given.
  for (const Amount& amount : Summed(goods)) CheckRoom(player, amount);
  Give(goods);
}

Amount Caller::BuyAgain(int row, proto::Integer& boughtToday, int64_t most) {
  Allow(boughtToday < most, LOC_REFUSED_BOUGHT_ENOUGH);
  // The counter is raised before the lookup, so after 2 purchases today the price and goods are
  // those of the third.
  const Purchase purchase = FindPurchase(row, boughtToday += 1);
  Pay({purchase.price});
  return purchase.goods;
}

void Caller::GiveHero(int64_t id) {
  const auto hero = NewHero(id);
  const bool isNew = !player.heroes.Find(id);
  if (isNew) player.heroes.push_back(hero);
  // A hero already owned is turned into his summon price, yet he is still attached to the reward
  // below, so the client can show who was drawn.
  given.push_back(isNew ? Make<Reward>() : Add(player, SummonPrice(id)));
  given.back()->hero = hero;
}

}  // namespace localserver
