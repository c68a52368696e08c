// What a player holds, and how calls change it.
#pragma once
#include <stdexcept>
#include <vector>

#include "net/errors.h"
#include "proto/player.sproto.h"

namespace localserver {

// What a call throws, before it changes anything, when the client asks for what it can't have.
struct Refused : std::runtime_error {
  explicit Refused(const std::string& why, std::int64_t code = net::CLIENT_ERROR) : runtime_error(why), code(code) {}
  std::int64_t code;
};
inline void Allow(bool allowed, const char* otherwise) {
  if (!allowed) throw Refused(otherwise);
}

// The record with this id in a list without keys; null when there is none.
template <class Record>
std::shared_ptr<Record> FindById(const std::vector<std::shared_ptr<Record>>& records, std::int64_t id) {
  const auto found = std::ranges::find_if(records, [id](const auto& record) { return record->id == id; });
  return found != records.end() ? *found : nullptr;
}
inline bool Has(const std::vector<std::int64_t>& ids, std::int64_t id) {
  return std::ranges::find(ids, id) != ids.end();
}

std::int64_t Now();       // seconds since 1970, UTC
std::int64_t Today();     // days since 1970 on the clocks here
std::int64_t Midnight();  // when the next day begins, as Now()

struct Amount {
  std::int64_t item = 0, count = 0;  // blank columns of a table give zeros, which stand for nothing
};

// Gold, gems and valour count as items, like everything in the bag.
std::int64_t Held(const QuillornSprotoType::Player& player, std::int64_t item);
// All of it or, with Refused, nothing.
proto::Records<QuillornSprotoType::Item> Spend(QuillornSprotoType::Player& player, const std::vector<Amount>& amounts);
// Experience may raise the player's level and energy.
proto::Records<QuillornSprotoType::Reward> Gain(QuillornSprotoType::Player& player, const std::vector<Amount>& amounts);

// A new hero, or emblems when the player has him.
std::shared_ptr<QuillornSprotoType::Reward> GainHero(QuillornSprotoType::Player& player, std::int64_t hero);
std::shared_ptr<QuillornSprotoType::Hero> NewHero(std::int64_t hero);
Amount SummonPrice(std::int64_t hero);  // in his emblems
std::int64_t HeroLevelCap(const QuillornSprotoType::Player& player);
void GainHeroExperience(const QuillornSprotoType::Player& player, QuillornSprotoType::Hero& hero,
                        std::int64_t experience);

// Energy grows by one every six minutes until it is full.
void Regenerate(QuillornSprotoType::Player& player);

std::int64_t FightPower(const QuillornSprotoType::Player& player);  // of all heroes
std::int64_t FightPower(const QuillornSprotoType::Hero& hero,
                        const proto::Records<QuillornSprotoType::SkillTree>& trees);

// One draw from a row of the table DropGroup.
Amount Draw(int dropGroup);
std::size_t DrawByWeight(const std::vector<int>& weights);

// The price of the `times`-th purchase (from 1) of a row of the table Buy, and what it brings.
struct Purchase {
  Amount price, goods;
};
Purchase FindPurchase(int row, std::int64_t times);

}  // namespace localserver
