#include "features/heroes/ability/break_kit.h"

#include "data/tables/Heroes.h"
#include "state/data_helper.h"
#include "state/game_data.h"

namespace features {

using state::GameData;

BreakPiece BreakPieceOf(const state::HeroData& hero, int place) {
  using Row = data::CorpsBreakRecord;
  struct HeroColumns {
    std::vector<int> Row::* level;
    std::vector<std::string> Row::* attribute;
    std::vector<int> Row::* gain;
  };
  static constexpr HeroColumns Columns[] = {{&Row::HeroLevel1, &Row::HeroAtt1_Type, &Row::HeroAtt1_Num},
                                            {&Row::HeroLevel2, &Row::HeroAtt2_Type, &Row::HeroAtt2_Num},
                                            {&Row::HeroLevel3, &Row::HeroAtt3_Type, &Row::HeroAtt3_Num},
                                            {&Row::HeroLevel4, &Row::HeroAtt4_Type, &Row::HeroAtt4_Num},
                                            {&Row::HeroLevel5, &Row::HeroAtt5_Type, &Row::HeroAtt5_Num}};
  const Row& row = state::DataHelper::GetCorpsBreakRecord(hero.Id);
  const state::CorpsBreakSlot& slot = state::CorpsBreakSlots[place];
  const size_t step = size_t(hero.Break);
  if (step >= (row.*slot.item).size() || (row.*slot.itemNum).at(step) == 0) return {};
  const int item = (row.*slot.item).at(step), level = (row.*Columns[place].level).at(step);
  if (item <= 0) return {};
  return {.item = item,
          .needed = (row.*slot.itemNum).at(step),
          .held = GameData::ItemCount(item),
          .heroLevel = level,
          .isOfLevel = hero.Level >= level,
          .fitted = hero.HasCorpsItem(item) || hero.Break >= hero.MaxBreak(),  // nothing is missing at the top
          .heroAttribute = (row.*Columns[place].attribute).at(step),
          .troopAttribute = (row.*slot.troopAttribute).at(step),
          .heroGain = (row.*Columns[place].gain).at(step),
          .troopGain = (row.*slot.troopAttributeNum).at(step)};
}

int PassiveSkillLearntAt(int heroId, int breakLevel) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(heroId);
  for (size_t i = 0; i < row.PassiveSkill.size(); ++i)
    if (row.BreakLevelUnlockPassiveSkill.at(i) == breakLevel) return row.PassiveSkill[i];
  return 0;
}

}  // namespace features
