/*
 * Works out the corps trials' medals, progress, prizes and grounds for refusal from the player's
 * state and the data tables. The functions keep no state of their own, so the screens can call
 * them again whenever the state has changed. CorpsRefusal builds on RequiredHeroes, which reads
 * the heroes out of a level's rules.
 */
#include "features/challenges/corps/corps_rules.h"

#include "core/json.h"
#include "core/utils.h"
#include "data/localisation.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/CorpsStar.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "state/levels/jamming_rule.h"

namespace features {

using namespace data::ERId;

int CalculateDailyBonusNum(const state::CorpsBattleData& corps) {
  int medals = 0;
  for (const data::CorpsStarRecord& row : data::CorpsStarCsvData::Data)
    if (corps.IsChapterUnlock(row.Chapter) && corps.IsChapterAllWin(row.Chapter)) medals += row.DailyBonusNum;
  return medals;
}

int CurrentCorpsChapter(const state::CorpsBattleData& corps, int lastBattle) {
  if (lastBattle > 0) return data::CorpsBattleCsvData::Chapter(lastBattle);
  int highest = 1;
  for (const auto& [chapter, levels] : corps.ChapterLevels)
    if (corps.IsChapterUnlock(chapter)) highest = std::max(highest, chapter);
  return highest;
}

float CorpsProgress(const state::CorpsBattleData& corps, int chapter) {
  const auto& levels = corps.ChapterLevels.at(chapter);
  const auto won = std::ranges::count_if(levels, &CorpsLevel::IsWin);
  // The chapter's completion counts as one more part. With four levels, two wins give 2/5 = 0.4
  // and three give 0.6, while the fourth win gives (4 + 1)/5 = 1.
  return float(won + corps.IsChapterAllWin(chapter)) / float(levels.size() + 1);
}

std::string CorpsCaptainName(const CorpsLevel& level) {
  const std::string& captain = data::CorpsBattleCsvData::UIHeroName(level.CorpBattleId);
  // Goes from the hero's record name to its id, then to the text key. A name that is not in the
  // hero table makes `at` throw.
  return data::Loc::Str(data::HeroesCsvData::NameKey(data::HeroesCsvData::IdRecordValue.at(captain)));
}

std::vector<Prize> CorpsPrizes(const CorpsLevel& level) {
  const data::CorpsBattleRecord& row = data::CorpsBattleCsvData::At(level.CorpBattleId);
  std::vector<Prize> prizes{{row.OutputItem1, row.OutputItem1Num},
                            {row.OutputItem2, row.OutputItem2Num},
                            {row.OutputItem3, row.OutputItem3Num}};
  // An item id of 0 or less marks an unused slot, so between none and three prizes remain, in the
  // table's order.
  std::erase_if(prizes, [](const Prize& prize) { return prize.item <= 0; });
  return prizes;
}

std::vector<int> RequiredHeroes(const core::JSONObject& rules) {
  using enum state::EJamRuleWarpper;
  std::vector<int> heroes;
  for (const core::JSONObject& rule : rules.list)
    if (core::Utils::ParseEnum(rule["rule"].str, None) == OneHeroMustOnBattleRule)
      heroes.push_back(data::HeroesCsvData::IdRecordValue.at(rule["factor"].str));
  return heroes;
}

int CorpsRefusal(const CorpsLevel& level, std::int64_t energy, int replaysLeft) {
  // The first ground that applies is the one reported: energy, then replays, then heroes. The
  // level's rules are read only when the first two have passed.
  if (energy < state::CorpsBattleData::EnergyCost) return LOC_NO_ENOUGH_ENERGY;
  // Replays limit only levels already won: with none left, a level still to be won goes on to the
  // check of heroes.
  if (level.IsWin && replaysLeft <= 0) return LOC_CHALLENGE_TIMES_MAX_2;
  for (const int hero : RequiredHeroes(state::ReadCorpsRules(level.CorpBattleId)))
    if (!state::GameData::Hero(hero)) return LOC_NO_SOMEONE_HERO_2;
  return 0;
}

}  // namespace features
