/*
 * Finds the kind of the chosen level and writes the whole choice as one line of text; the level
 * table is asked first, so an id without a row gives None instead of a level built from it.
 */
#include "battle/setup/start_by_home_data.h"

#include <boost/describe/enum_to_string.hpp>

#include "data/tables/MapLevel.h"

namespace battle {

ELevelType StartByHomeData::LevelType() const {
  if (!data::MapLevelCsvData::Data.contains(LevelId)) return ELevelType::None;
  return state::LevelData{.Id = LevelId}.LevelType();
}

std::string StartByHomeData::ToString() const {
  return fmt::format(
      "type: {} level: {} attackOn: {} attackOnSubLevel: {} corpsBattle: {} crusadeChallenge: {} "
      "crusadeChallengeSelected: {} arenaRevengeBattle: {} arenaBattleToken: {}",
      boost::describe::enum_to_string(LevelType(), "None"), LevelId, AttackOnId, AttackOnSubLevelId, CorpsBattleId,
      CrusadeChallengeId, CrusadeChallengeSelected, ArenaRevengeBattleId, ArenaBattleToken);
}

}  // namespace battle
