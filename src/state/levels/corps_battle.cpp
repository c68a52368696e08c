/*
 * Builds the corps trials from the table and marks the player's progress in them.
 * CorpsBattleData::Update starts empty, makes the stages, sets the flags that the server reports
 * and ends with UpdateState, which derives locks and stars from the wins. LevelsData and
 * ChapterLevels share their Level objects, so a flag set through one shows in the other.
 */
#include "state/levels/corps_battle.h"

#include <algorithm>
#include <stdexcept>

#include "core/json.h"
#include "data/tables/CorpsBattle.h"
#include "engine/base/resources.h"
#include "proto/battles.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/levels/jamming_rule.h"

namespace state {

core::JSONObject ReadCorpsRules(int corpsBattleId) {
  std::string path = "Map/JammingRule/" + data::CorpsBattleCsvData::JammingRule(corpsBattleId);
  auto text = engine::Resources::Text(path);
  if (!text) throw std::runtime_error("Can not find jamming rule file at " + path);
  return core::JSONObject::Parse(*text);
}

std::vector<std::string> CorpsBattleData::Level::RuleDescription() const {
  const core::JSONObject rules = ReadCorpsRules(CorpBattleId);
  std::vector<std::string> lines;
  for (const core::JSONObject& rule : rules.list) lines.push_back(JammingRules::GetDescription(rule));
  return lines;
}

void CorpsBattleData::Update(const wire::CorpsChallenge& challenge) {
  *this = {};
  ChallengeCount = challenge.entry;
  CanReceiveMedal = challenge.dailyBonusAvailable;

  for (const auto& [id, row] : data::CorpsBattleCsvData::Data) {
    auto& chapter = ChapterLevels[row.Chapter];
    // Both sizes are read before the stage is added, so the places count from 0 in table order.
    auto level = std::make_shared<Level>(Level{
        .CorpBattleId = id,
        .IndexOrder = static_cast<int>(LevelsData.size()),
        .ChapterOrder = static_cast<int>(chapter.size()),
        .Chapter = row.Chapter,
        .MapLevelId = row.MapLevel,
        .HasSmallTreasures = std::max({row.TreasureSmallItem1, row.TreasureSmallItem2, row.TreasureSmallItem3}) > 0,
        .HasBigTreasures = std::max({row.TreasureBigItem1, row.TreasureBigItem2, row.TreasureBigItem3}) > 0});
    LevelsData.try_emplace(id, level);
    chapter.push_back(std::move(level));
  }

  // Takes the flag as a pointer to member, so one loop serves the three lists.
  auto mark = [&](const std::vector<std::int64_t>& levels, bool Level::* flag) {
    Each("corps challenge levels", levels, [&](std::int64_t id) { (*LevelsData.at(id)).*flag = true; });
  };
  mark(challenge.conqueredLevels, &Level::IsWin);
  mark(challenge.openedSmallTreasures, &Level::SmallTreasuresOpened);
  mark(challenge.openedLargeTreasures, &Level::BigTreasuresOpened);
  UpdateState();
}

void CorpsBattleData::UpdateState() {
  // Starts over, so a repeated call doesn't count a win twice.
  StarNumber = 0;
  for (auto& [chapter, levels] : ChapterLevels) {
    bool unlocked = IsChapterUnlock(chapter);
    for (const auto& level : levels) {
      // `unlocked` carries over from stage to stage: the chapter opens its first, and a win opens
      // the next. With just the first won, the second opens and the third stays locked. The `|=`
      // keeps an open stage open.
      level->Unlocked |= unlocked || level->IsWin;
      unlocked = level->IsWin;
      if (level->IsWin) StarNumber += 3;
    }
  }
}

bool CorpsBattleData::IsChapterUnlock(int chapter) const {
  auto levels = ChapterLevels.find(chapter);
  // An unknown chapter is locked. The row of the first stage speaks for the whole chapter, and
  // `front` finds one, since Update adds a stage to each chapter it makes.
  return levels != ChapterLevels.end() &&
         GameData::Player.Level >= data::CorpsBattleCsvData::UnlockLevel(levels->second.front()->CorpBattleId);
}

bool CorpsBattleData::IsChapterAllWin(int chapter) const {
  return std::ranges::all_of(ChapterLevels.at(chapter), &Level::IsWin);
}

}  // namespace state
