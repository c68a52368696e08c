// The old pit. It yields a little by itself, and more for a shift of five heroes who meet its conditions. The sums are
// those that the mine's screen promises.
#include <cmath>

#include "data/tables/Characters.h"
#include "data/tables/GoldMine.h"
#include "data/tables/Heroes.h"

#include "localserver/goods/goods.h"
#include "localserver/world/persons.h"

namespace localserver {

namespace {

constexpr int64_t MineIdle = 0, MineAtWork = 1, Miners = 5;
constexpr int64_t IdleInterval = 300, LongestIdle = 8 * SecondsOfHour;  // seconds
constexpr int64_t MostMinePower = 200'000;                              // more fight power yields no more

struct Shift {
  int64_t seconds;
  float bonus, ofDay;  // it yields bonus / ofDay of a day's gold
};
constexpr Shift Shifts[] = {{900, 1.5f, 96}, {7200, 1.2f, 12}, {28800, 1, 3}};

const Shift& ShiftOf(int64_t seconds) {
  const auto shift = std::ranges::find(Shifts, seconds, &Shift::seconds);
  Allow(shift != std::end(Shifts), "There is no such shift.");
  return *shift;
}

bool Suits(const Hero& hero, const std::string& condition, int wantedHero) {
  const HeroesRecord& row = Row<HeroesCsvData>(hero.id);
  const int troop = row.CharacterType, number = condition.back() - '0';
  if (condition.starts_with("DefaultStar_")) return hero.evl >= number;
  if (condition.starts_with("Break_")) return hero.brk >= number;
  if (condition == "Infantry") return troop == CHARA_SWORDMAN || troop == CHARA_HEAVY_WARRIOR;
  if (condition == "Bow") return troop == CHARA_ARCHER || troop == CHARA_CROSSBOWMAN;
  if (condition == "Cavalry") return troop == CHARA_MACE_KNIGHT || troop == CHARA_HOLY_KNIGHT;
  if (condition == "Hero") return hero.id == wantedHero;
  return condition == row.Genda || condition == "Score" + row.Rank;
}

int64_t GoldOfShift(const Player& player, const GoldMineInfo& mine, int64_t power) {
  const auto isMet = [&](const auto& buff) {
    const GoldMineRecord& row = Row<GoldMineCsvData>(buff->id);
    const auto suits = [&](int64_t hero) {
      return Suits(HeroOf(player, hero), row.ConditionType, Nth(row.ConditionIdHero, buff->param));
    };
    return std::ranges::count_if(mine.heroes, suits) >= Nth(row.ConditionParam, buff->param);
  };
  const float day = std::pow(float(power) / 1000 + 180, 0.75f) * 5250;
  const float withConditions = (1 + 0.5f * float(std::ranges::count_if(mine.buff, isMet))) * day;
  const Shift& shift = ShiftOf(mine.maxTime);
  return int64_t(std::ceil(withConditions * shift.bonus / shift.ofDay / 10)) * 10;
}

void StartShift(Caller& me, In<StartGoldMine> request, Out<StartGoldMine>) {
  GoldMineInfo& mine = *me.player.recordInfo->goldMineInfo;
  Allow(mine.status == MineIdle, "A shift is at work already.");
  CheckIds(request.heroes, Miners, Miners);
  for (const int64_t hero : request.heroes) HeroOf(me.player, hero);
  mine.status = MineAtWork;
  mine.lastUpdateTime = Now();
  mine.maxTime = ShiftOf(request.maxTime).seconds;
  mine.heroes = request.heroes;
}

void EmptyMine(Caller& me, In<ReceiveGoldMine>, Out<ReceiveGoldMine> response) {
  auto& mine = me.player.recordInfo->goldMineInfo;
  const bool isIdle = mine->status == MineIdle;
  const int64_t waited = Now() - mine->lastUpdateTime, power = std::min(PersonOf(me.account).Power(), MostMinePower);
  Allow(waited >= (isIdle ? IdleInterval : +mine->maxTime), LOC_REFUSED_NO_GOLD_YET);
  const int64_t goldOfInterval = int64_t((float(power) / 1000 + 100) * 1500 / 1440 * 5);  // five minutes of a day
  me.Give({{ITEM_GOLD, isIdle ? std::min(waited, LongestIdle) / IdleInterval * goldOfInterval
                              : GoldOfShift(me.player, *mine, power)}});
  mine = IdleMine(me.world);
  response.buff = mine->buff;
}

const Answers MineAnswers = {On<StartGoldMine>(StartShift), On<ReceiveGoldMine>(EmptyMine)};

}  // namespace

// Its three conditions come from different groups of the sheet.
std::shared_ptr<GoldMineInfo> IdleMine(World& world) {
  const auto mine = Make<GoldMineInfo>({.status = MineIdle, .lastUpdateTime = Now(), .maxTime = Shifts[1].seconds});
  std::vector<const GoldMineRecord*> choice;
  for (const auto& [id, row] : GoldMineCsvData::Data) choice.push_back(&row);
  while (mine->buff.size() < 3) {
    const GoldMineRecord& row = *AnyOf(world, choice);
    mine->buff.push_back(
        Make<GoldMineBuff>({.id = row._VALUE, .param = Roll(world, 1, std::ssize(row.ConditionParam))}));
    std::erase_if(choice, [&](const GoldMineRecord* other) { return other->Position == row.Position; });
  }
  return mine;
}

}  // namespace localserver
