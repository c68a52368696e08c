#include "features/home/mine/mine_rules.h"

#include <cmath>

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/GoldMine.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"
#include "ui/widgets/clock_text.h"

namespace features {

using data::HeroesCsvData;
using data::Loc;
using state::GameData;
using namespace data::ERId;

namespace {

constexpr int MostMinePower = 200'000;  // more yields no more

float DailyMineGold(int power) { return std::pow(float(std::min(power, MostMinePower)) / 1000 + 180, 0.75f) * 5250; }

bool Matches(const state::HeroData& hero, const MineCondition& condition) {
  const data::HeroesRecord& row = HeroesCsvData::At(hero.Id);
  const std::string& type = condition.type;
  const int troop = row.CharacterType;
  if (type.starts_with("DefaultStar_")) return hero.Star >= type.back() - '0';
  if (type.starts_with("Break_")) return hero.Break >= type.back() - '0';
  if (type == "Infantry") return troop == CHARA_SWORDMAN || troop == CHARA_HEAVY_WARRIOR;
  if (type == "Bow") return troop == CHARA_ARCHER || troop == CHARA_CROSSBOWMAN;
  if (type == "Cavalry") return troop == CHARA_MACE_KNIGHT || troop == CHARA_HOLY_KNIGHT;
  if (type == "Hero") return hero.Id == condition.hero;
  return type == row.Genda || type == "Score" + row.Rank;
}

}  // namespace

bool MineCondition::IsMet(const std::vector<int>& heroes) const {
  return std::ranges::count_if(heroes, [this](int id) {
           const auto owned = GameData::Hero(id);
           return owned && Matches(*owned, *this);
         }) >= count;
}

std::vector<MineCondition> MineConditions(const proto::Records<state::wire::GoldMineBuff>& buffs) {
  std::vector<MineCondition> conditions;
  state::Each("conditions of the mine", buffs, [&](const state::wire::GoldMineBuff& buff) {
    const data::GoldMineRecord& row = data::GoldMineCsvData::At(int(buff.id));
    const size_t p = size_t(buff.param) - 1;
    MineCondition condition{row.ConditionType, row.ConditionParam.at(p), row.ConditionIdHero.at(p), row.Effect.at(p)};
    condition.text = condition.type == "Hero"
                         ? Loc::Str(LOC_GOLD_MINE_3, Loc::Str(HeroesCsvData::NameKey(condition.hero)))
                         : Loc::Str(row.Tipskey, condition.count);
    conditions.push_back(std::move(condition));
  });
  return conditions;
}

std::vector<state::PlayerHeroData> MinePickerHeroes() {
  std::vector<state::PlayerHeroData> own, others;
  for (const auto& hero : GameData::GetHeroes())
    own.push_back({.Id = hero->Id,
                   .Level = hero->Level,
                   .Break = hero->Break,
                   .Star = hero->Star,
                   .BattlePower = state::FightPowerHelper::CalculateHeroFightPower(*hero),
                   .Has = true});
  for (const auto& [id, row] : HeroesCsvData::Data)
    if (row.IsForPlayer && !GameData::Hero(id)) others.push_back({.Id = id, .Star = row.DefaultStar});
  std::sort(own.begin(), own.end());
  std::sort(others.begin(), others.end());
  own.insert(own.end(), others.begin(), others.end());
  return own;
}

int MineEstimate(int power, int conditionsMet, int seconds) {
  struct Shift {
    float bonus, ofDay;  // it yields bonus / ofDay of a day's gold
  };
  constexpr auto& Times = state::MineData::TagTime;
  const Shift shift = seconds == Times[0]   ? Shift{1.5f, 96}
                      : seconds == Times[1] ? Shift{1.2f, 12}
                      : seconds == Times[2] ? Shift{1, 3}
                                            : Shift{1.2f, 96};
  const float day = (1 + 0.5f * float(conditionsMet)) * DailyMineGold(power);
  return int(std::ceil(day * shift.bonus / shift.ofDay / 10)) * 10;
}

int MineBasicProduce(int power) { return int((float(std::min(power, MostMinePower)) / 1000 + 100) * 1500 / 1440 * 5); }

int MineFloatingGain(int power) { return int(DailyMineGold(power) / 1440 * 0.05f); }

std::string MineTimeLeft(const state::MineData& mine) {
  const auto left = std::chrono::floor<std::chrono::seconds>(mine.ExploredEndTime() - core::TimeClock::Now());
  return ui::HoursText(left.count());
}

}  // namespace features
