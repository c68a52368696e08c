// The steps that all shops take to sell something.
#pragma once
#include "engine/scene/routine.h"
#include "features/shops/base/shop_rules.h"
#include "state/ask.h"

namespace features::purchase {

// True when the player can pay. Otherwise a box tells him what he lacks and, for gold and gems, offers more.
bool Affords(shop_rules::Price price);

// Takes no input for a while, so that the second half of a double tap buys nothing. Run it after a purchase that leaves
// its button in place. One that appears under the player's finger needs no such care (Interface::RepeatsClick).
engine::Routine<> HoldInput(float seconds = 0.4f);

// Asks the server for the shop when its restock time has come. False: that failed, and the player has been told.
engine::Routine<bool> RefreshWhenDue(int shopId);

// Buys a slot `count` times. The slot's purchases are counted also when the screen has gone before the answer.
state::Asking<state::wire::ShopBuyItem> Buy(int shopId, const ShopSlot& slot, int count);

// Shows what a purchase has brought.
void ShowGoods(const state::PlayerData& before, const proto::Records<state::wire::Reward>& rewards);

// Tells when the server restocks a shop that lies open: its slots then no longer hold what the player sees.
class Freshness {
 public:
  void Note(int shopId);  // right after its goods were fetched or found fresh
  bool HasExpired() const { return core::TimeClock::Now() >= mUntil; }

 private:
  core::DateTime mUntil = core::DateTime::max();
};

}  // namespace features::purchase
