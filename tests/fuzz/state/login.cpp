// A snapshot in which the server says anything at all about heroes, spars, items, quests and levels.
#include "data/csv_manager.h"
#include "data/tables/Heroes.h"
#include "engine/base/log.h"
#include "proto/player.sproto.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"

using namespace QuillornSprotoType;
using proto::Make;

namespace {

// Numbers from the input: mostly the 250 that follow `first`, some from the ends of their range.
class Numbers {
 public:
  // The span only looks at the fuzzer's buffer, so a Numbers must not outlive the call that made
  // it.
  Numbers(const std::uint8_t* data, std::size_t size) : mData(data, size) {}
  bool AtEnd() const { return mData.empty(); }
  // Bytes 0 to 249 give first + byte, so with first = 100 the byte 3 gives 103. Bytes 250 to 255
  // pick Odd[0] to Odd[5]: 251 gives INT32_MIN. Odd needs six entries for that.
  std::int64_t Next(int first = 0) {
    static constexpr std::int64_t Odd[] = {-1, INT32_MIN, INT32_MAX, INT64_MIN, INT64_MAX, 1 << 24};
    int byte = Byte();
    return byte < 250 ? first + byte : Odd[byte - 250];
  }
  // Gives 0 once the input is used up, so a record that was cut short is still completed. A loop
  // has to ask AtEnd, since 0 is also an ordinary byte.
  int Byte() {
    if (AtEnd()) return 0;
    int byte = mData.front();
    mData = mData.subspan(1);
    return byte;
  }

 private:
  std::span<const std::uint8_t> mData;
};

// Braced lists are evaluated from left to right, so the same bytes make the same hero again. An id
// without a row in the table gets no weapon, and then the weapon's two numbers are not read
// either.
std::shared_ptr<Hero> NextHero(Numbers& numbers) {
  const std::int64_t id = numbers.Next(100);
  auto hero = Make<Hero>({.id = id, .lv = numbers.Next(), .evl = numbers.Next(), .brk = numbers.Next()});
  hero->badgeLevel = numbers.Next();
  hero->items = {numbers.Next(), numbers.Next()};
  if (auto row = data::HeroesCsvData::Data.find(static_cast<int>(id)); row != data::HeroesCsvData::Data.end()) {
    hero->equips = {Make<Equipment>({.id = row->second.EqpWeapon, .lv = numbers.Next(), .evl = numbers.Next()})};
  }
  hero->spars = {Make<SparSlot>({.id = numbers.Next(), .slot = numbers.Next()})};
  return hero;
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  engine::Log::printedFrom = engine::LogLevel::Exception;
  data::CsvManager::Init();
  state::GameData::Init();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  Numbers numbers(data, size);
  Player player{.vip = numbers.Next(), .level = numbers.Next(), .energy = numbers.Next()};
  player.energyRegenFrom = numbers.Next();
  // These parts are there whatever the input says; case 1 below writes through sparInfo without a
  // check.
  player.dailyInfo = Make<DailyInfo>();
  player.recordInfo = Make<RecordInfo>();
  player.dailyQuestInfo = Make<DailyQuestInfo>();
  player.exploreTreasure = Make<ExploreTreasure>();
  player.shopsInfo = Make<ShopsInfo>();
  player.sparInfo = Make<SparInfo>();
  // Each round uses up at least the byte that chooses the kind, so the loop ends.
  while (!numbers.AtEnd()) {
    switch (numbers.Byte() % 6) {
      case 0:
        player.heroes.push_back(NextHero(numbers));
        break;
      case 1:
        player.sparInfo->spars.push_back(
            Make<Spar>({.id = numbers.Next(), .type = numbers.Next(1000), .level = numbers.Next()}));
        break;
      case 2:
        player.items.push_back(Make<Item>({.id = numbers.Next(), .count = numbers.Next()}));
        break;
      case 3:
        player.levels.push_back(Make<Level>({.id = numbers.Next(100), .str = numbers.Next()}));
        break;
      case 4:
        player.mainQuests.push_back(Make<Quest>({.id = numbers.Next(), .slot = numbers.Next()}));
        break;
      case 5:
        // The remainder keeps its sign: -1 stays -1 and INT64_MAX gives 3, so armyType lies
        // between -1 and 3.
        player.skillTree.push_back(Make<SkillTree>({.armyType = numbers.Next() % 4, .stage = numbers.Next()}));
        player.skillTree.back()->attributeLevels = {numbers.Next(), numbers.Next(), numbers.Next(), numbers.Next()};
        break;
    }
  }
  // An update may refuse the snapshot by throwing. The calls below run all the same, on whatever
  // state that leaves.
  try {
    state::GameData::Update(player, 1'700'000'000, 0, {}, true);
  } catch (const std::exception&) {
  }
  state::GameData::Player.Energy();
  state::GameData::UpdateAddItem(1, static_cast<int>(numbers.Next()));
  for (const auto& hero : state::GameData::GetHeroes()) {
    // Caught for each hero, so that one who cannot be calculated does not keep the others from
    // their turn.
    try {
      state::FightPowerHelper::CalculateHeroFightPower(*hero);
    } catch (const std::exception&) {
    }
  }
  return 0;
}
