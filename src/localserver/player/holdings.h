// What a player holds. Calls change it through Caller::Pay and Caller::Give, which tell the client too.
#pragma once
#include "localserver/world/world.h"

namespace localserver {

struct Amount {
  int64_t item = 0, count = 0;  // blank columns of a sheet give zeros, which stand for nothing
};
using Amounts = std::vector<Amount>;

Amounts Summed(const Amounts& amounts);  // each item once, in the order of their first mention, without zeros
Amounts AmountsOf(const std::vector<int>& items, const std::vector<int>& counts);  // two columns of a sheet
Records<Item> AsItems(const Amounts& amounts);

// Gold, gems, valour and rations count as items, like everything in the bag.
int64_t Held(const Player& player, int64_t item);
void Take(Player& player, Amount amount);
// Tells what was added: what a full purse cannot hold is left behind. Experience may raise the player's level, which
// brings rations; each spar becomes a record of its own.
std::shared_ptr<Reward> Add(Player& player, Amount amount);
// Refuses goods for which the player has no room.
void CheckRoom(const Player& player, Amount goods);
bool HasRoom(const Player& player, Amount goods);
bool IsSpar(int64_t item);

// A count that grows back with time, as rations do: one for each interval since `since`, until it is full.
void Regrow(proto::Integer& count, proto::Integer& since, int64_t full, int64_t interval);
void RegrowEnergy(Player& player);

Hero& HeroOf(const Player& player, int64_t id);
Amount SummonPrice(int64_t hero);  // in his pennants
int64_t HeroLevelCap(const Player& player);
int64_t UnlockLevel(int feature);  // the player's level that opens a row of the sheet Feature

Amount Draw(World& world, int dropGroup);  // from a row of the sheet DropGroup

// The price of the `times`-th purchase (from 1) of a row of the sheet Buy, and what it brings.
struct Purchase {
  Amount price, goods;
};
Purchase FindPurchase(int row, int64_t times);

}  // namespace localserver
