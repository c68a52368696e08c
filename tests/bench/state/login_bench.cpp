// What a player waits for after the server's answer: the state from a large snapshot, beside reading that snapshot.
#include <benchmark/benchmark.h>

#include <chrono>

#include "data/csv_manager.h"
#include "data/tables/DailyQuest.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "proto/pack.h"
#include "proto/player.sproto.h"
#include "proto/sproto.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"

namespace {

using namespace QuillornSprotoType;
using proto::Make;

// Both the limit in Veteran() and the number that FillState expects to find in the state
// afterwards.
constexpr int HeroCount = 60;

// Somebody who has nearly everything, at the levels of a veteran.
Player Veteran() {
  // The tables must be loaded first, since the loops below take their ids from them.
  data::CsvManager::Init();
  Player player{.id = 1000234, .name = "Quartermaster", .vip = 9, .level = 80, .gold = 5000000, .gem = 12000};
  player.sparInfo = Make<SparInfo>();
  for (int armyType : {1, 2, 3}) {
    player.skillTree.push_back(Make<SkillTree>({.armyType = armyType, .stage = 3, .attributeLevels = {4, 3, 2, 1}}));
  }
  for (const auto& [id, row] : data::HeroesCsvData::Data) {
    // The number of heroes so far serves as index, and the loop ends once there are HeroCount of
    // them. The other values derive from it: hero 31 gets level 60 - 31 % 30 = 59.
    int i = static_cast<int>(player.heroes.size());
    if (i == HeroCount) break;
    auto hero = Make<Hero>({.id = id, .lv = 60 - i % 30, .evl = 1 + i % 5, .brk = i % 6, .exp = 7777 * i});
    for (int piece : {row.EqpArmor, row.EqpBoots, row.EqpHelmet, row.EqpWeapon}) {
      // A hero's row may name no piece for a place; ids of 0 and below are left out.
      if (piece > 0) hero->equips.push_back(Make<Equipment>({.id = piece, .lv = 40, .evl = i % 4}));
    }
    for (int slot = 1; slot <= 4; ++slot) {
      // Gives every spar an id of its own: hero 0 has 1 to 4, hero 1 has 5 to 8. The spar itself
      // goes into the player's sparInfo, and the hero's slot refers to it by this id, so both must
      // use the same number.
      int spar = 4 * i + slot;
      player.sparInfo->spars.push_back(
          Make<Spar>({.id = spar, .type = 1001 + spar % 72, .exp = 0, .level = 1 + i % 3}));
      hero->spars.push_back(Make<SparSlot>({.id = spar, .slot = slot}));
    }
    hero->items.Set();
    hero->badgeLevel = i % 6;
    player.heroes.push_back(hero);
  }
  for (const auto& [id, row] : data::ItemCsvData::Data)
    player.items.push_back(Make<Item>({.id = id, .count = 37, .t = 1}));
  for (const auto& [id, row] : data::MapLevelCsvData::Data)
    player.levels.push_back(Make<Level>({.id = id, .str = 3, .ent = 1, .buy = 0}));
  for (const auto& [id, row] : data::MainQuestCsvData::Data)
    player.mainQuests.push_back(
        Make<Quest>({.id = id, .progress = 1, .progressTotal = 400, .accepted = true, .slot = id % 5}));
  // These parts are present but hold default values, so the player has them as records rather than
  // as null.
  player.dailyInfo = Make<DailyInfo>();
  player.recordInfo = Make<RecordInfo>();
  player.dailyQuestInfo = Make<DailyQuestInfo>();
  player.exploreTreasure = Make<ExploreTreasure>();
  player.shopsInfo = Make<ShopsInfo>();
  return player;
}

// Reads a snapshot and fills the state from it by turns, since the machine's pace changes. The counter `reading` is the
// time of the former, `ratio` how many times longer the latter takes.
void FillState(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  using Seconds = std::chrono::duration<double>;
  // Encoding happens once, outside the loop; the iterations share these bytes.
  const std::string packed = proto::Pack(proto::Encode(Veteran()));
  Seconds reading{}, filling{};
  for (auto _ : state) {
    // Stands before the first clock reading, so that starting afresh counts neither as reading nor
    // as filling.
    state::GameData::Init();  // as the landing scene does
    const auto start = Clock::now();
    Player player;
    proto::Decode(proto::Unpack(packed), player);
    const auto read = Clock::now();
    state::GameData::Update(player, 1700000000, 0, {}, false);
    const Seconds filled = Clock::now() - read;
    // Reports the filling alone as the iteration's time. Reading, which includes unpacking and
    // building the Player, appears just in the counters.
    state.SetIterationTime(filled.count());
    reading += read - start;
    filling += filled;
  }
  state.counters["bytes"] = static_cast<double>(packed.size());
  // The sum of all iterations, which kAvgIterations divides by their number: the result is seconds
  // for one reading.
  state.counters["reading"] = benchmark::Counter(reading.count(), benchmark::Counter::kAvgIterations);
  // A quotient of two sums, so it needs no averaging: 3 ms of filling beside 2 ms of reading give
  // 1.5.
  state.counters["ratio"] = filling / reading;
  if (state::GameData::GetHeroes().size() != HeroCount) state.SkipWithError("heroes are missing");
}
// Without UseManualTime() the library would report its own measurement of the whole loop body and
// not what SetIterationTime() was given.
BENCHMARK(FillState)->Unit(benchmark::kMicrosecond)->UseManualTime();

// The state is filled once before the loop. One iteration goes through all heroes, so the time is
// for the whole collection and not for a single hero.
void ComputeHeroes(benchmark::State& state) {
  state::GameData::Update(Veteran(), 1700000000, 0, {}, false);
  for (auto _ : state)
    for (const auto& hero : state::GameData::GetHeroes()) hero->UpdateAttributes();
}
BENCHMARK(ComputeHeroes)->Unit(benchmark::kMicrosecond);

// Needs the filled state too, because the calculation takes no arguments and reads what GameData
// holds.
void ComputeFightPower(benchmark::State& state) {
  state::GameData::Update(Veteran(), 1700000000, 0, {}, false);
  for (auto _ : state) benchmark::DoNotOptimize(state::FightPowerHelper::CalculateTotalFightPower());
}
BENCHMARK(ComputeFightPower)->Unit(benchmark::kMicrosecond);

}  // namespace
