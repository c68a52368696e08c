/*
 * Tracks the gold mine at home and works out its gold. Update takes over the state that the server
 * sends, while the two UpdateAfter methods change the local state after a start or a collection,
 * without a new GoldMineInfo. The estimates and SuitsMine read no mine state, so they can be asked
 * before a shift starts.
 */
#include "state/home/mine_data.h"

#include <algorithm>
#include <cmath>

#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "proto/shops.sproto.h"
#include "state/each.h"
#include "state/game_data.h"

namespace state {

// 7200 gives 2, and 600 gives 0.
int MineData::TimeIndex() const {
  auto choice = std::ranges::find(TagTime, ContinueTime);
  return choice == std::end(TagTime) ? 0 : static_cast<int>(choice - TagTime) + 1;
}

void MineData::Update(const wire::GoldMineInfo& mine) {
  MineState = GoldMineState(+mine.status);
  ExploredBeginTime = core::TimeUtility::ClampToClientTime(mine.lastUpdateTime);
  ContinueTime = mine.maxTime;
  MineHeroIds.assign(mine.heroes.begin(), mine.heroes.end());
  MineBuff = mine.buff;
}

void MineData::UpdateAfterStartMine(std::vector<int> heroIds, int continueTime) {
  MineState = GoldMineState::MINEING;
  ExploredBeginTime = core::TimeClock::Now();
  ContinueTime = continueTime;
  MineHeroIds = std::move(heroIds);
}

void MineData::UpdateAfterReceiveReward(const wire::ReceiveGoldMine::response& res) {
  MineState = GoldMineState::NOTMINE;
  ExploredBeginTime = core::TimeClock::Now();
  // The choice falls back to the second, 7200 seconds, so TimeIndex then gives 2.
  ContinueTime = TagTime[1];
  MineHeroIds.clear();
  TakeIfSent(MineBuff, res.buff);
}

namespace {

constexpr int MostPower = 200'000;

// The cap comes before the curve. Power 76 000 gives 76 + 180 = 256, which to the power 0.75 is
// 64, times 5250 = 336 000 a day.
float DailyGold(int power) { return std::pow(float(std::min(power, MostPower)) / 1000 + 180, 0.75f) * 5250; }

}  // namespace

int MineEstimate(int power, int conditionsMet, int seconds) {
  struct Shift {
    float bonus, ofDay;  // it yields bonus / ofDay of a day's gold
  };
  constexpr auto& Times = MineData::TagTime;
  const Shift shift = seconds == Times[0]   ? Shift{1.5f, 96}
                      : seconds == Times[1] ? Shift{1.2f, 12}
                      : seconds == Times[2] ? Shift{1, 3}
                                            : Shift{1.2f, 96};
  const float day = (1 + 0.5f * float(conditionsMet)) * DailyGold(power);
  // Rounds up to full tens. Power 76 000 for 900 seconds with no condition met: 336 000 * 1.5 / 96
  // = 5250. Two conditions double it.
  return int(std::ceil(day * shift.bonus / shift.ofDay / 10)) * 10;
}

int MineBasicProduce(int power) { return int((float(std::min(power, MostPower)) / 1000 + 100) * 1500 / 1440 * 5); }

// A 1440th of the day is a minute, and three seconds are 0.05 of it: 336 000 a day gives 11, with
// the fraction cut off.
int MineFloatingGain(int power) { return int(DailyGold(power) / 1440 * 0.05f); }

bool SuitsMine(int hero, int star, int promotions, const std::string& condition, int wantedHero) {
  using namespace data::ERId;
  const data::HeroesRecord& row = data::HeroesCsvData::At(hero);
  const int troop = row.CharacterType;
  // Reads the last character alone, so the wanted number has one digit: DefaultStar_4 takes stars
  // from 4 up.
  if (condition.starts_with("DefaultStar_")) return star >= condition.back() - '0';
  if (condition.starts_with("Break_")) return promotions >= condition.back() - '0';
  if (condition == "Infantry") return troop == CHARA_SWORDMAN || troop == CHARA_HEAVY_WARRIOR;
  if (condition == "Bow") return troop == CHARA_ARCHER || troop == CHARA_CROSSBOWMAN;
  if (condition == "Cavalry") return troop == CHARA_MACE_KNIGHT || troop == CHARA_HOLY_KNIGHT;
  if (condition == "Hero") return hero == wantedHero;
  return condition == row.Genda || condition == "Score" + row.Rank;
}

void GameData::UpdateMineData(const wire::GoldMineInfo& mine) { mMine.Update(mine); }

void GameData::Update(const wire::ReceiveGoldMine::response& res) {
  UpdateAddRewards(res.rewards);
  mMine.UpdateAfterReceiveReward(res);
}

}  // namespace state
