/*
 * Prepares what the mine's screen needs: the conditions from the server's buffs and the table, the
 * heroes to pick from, and the time left in a shift. Nothing is kept between calls.
 */
#include "features/home/mine/mine_rules.h"

#include "data/localisation.h"
#include "data/tables/GoldMine.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "proto/shops.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"
#include "ui/widgets/clock_text.h"

namespace features {

using data::HeroesCsvData;
using data::Loc;
using state::GameData;
using namespace data::ERId;

// Each id is looked up among the owned heroes for its current star and break. With a count of 3,
// two matches fail and three or more pass.
bool MineCondition::IsMet(const std::vector<int>& heroes) const {
  return std::ranges::count_if(heroes, [this](int id) {
           const auto owned = GameData::Hero(id);
           return owned && state::SuitsMine(id, owned->Star, owned->Break, type, hero);
         }) >= count;
}

std::vector<MineCondition> MineConditions(const proto::Records<state::wire::GoldMineBuff>& buffs) {
  std::vector<MineCondition> conditions;
  state::Each("conditions of the mine", buffs, [&](const state::wire::GoldMineBuff& buff) {
    const data::GoldMineRecord& row = data::GoldMineCsvData::At(int(buff.id));
    // The parameter counts from 1, so 2 reads index 1 of each column. A 0 wraps to a huge index,
    // which at() rejects instead of reading outside the data.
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
  // Sorted apart and then joined, so a hero the player lacks never comes before one he owns,
  // whatever their stars.
  std::sort(own.begin(), own.end());
  std::sort(others.begin(), others.end());
  own.insert(own.end(), others.begin(), others.end());
  return own;
}

std::string MineTimeLeft(const state::MineData& mine) {
  // Rounded down to whole seconds: 59.9 left gives 59. Once the end has passed the value is
  // negative, so HoursText has to cope with that.
  const auto left = std::chrono::floor<std::chrono::seconds>(mine.ExploredEndTime() - core::TimeClock::Now());
  return ui::HoursText(left.count());
}

}  // namespace features
