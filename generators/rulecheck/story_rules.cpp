// The rules that span records: nothing of the story may be out of reach or lead in a circle.
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "data/tables/MapLevelChest.h"
#include "data/tables/Tutorial.h"
#include "rules.h"
#include "sheets.h"
#include "state/game_data.h"

namespace {

using namespace data;

// A story level's key is its chapter times 100 and its number, from 1; at night it is 10000 more.
constexpr int LevelsOfChapter = 100, FirstOfNight = 10000, StarsOfLevel = 3;

bool IsStory(int level) {
  return MapLevelCsvData::Data.contains(level) && MapLevelCsvData::LevelType(level) == "Story";
}

// Winning a level opens the next number, or else the first level of the next chapter.
void CheckLevels(Report& report) {
  for (const auto& [id, level] : MapLevelCsvData::Data) {
    if (!IsStory(id)) continue;
    if (level.EliteLevel != (id >= FirstOfNight))
      report.Error(CellOf("MapLevel", id, "EliteLevel").place, "night levels, and only they, have keys from 10000");
    const int before = id % LevelsOfChapter == 1 ? id - LevelsOfChapter : id - 1;
    if (id % FirstOfNight != ERId::LEVEL_101 && !IsStory(before))
      report.Error(CellOf("MapLevel", id, "_VALUE").place,
                   fmt::format("no victory opens level {}: there is no level {}", id, before));
  }
}

void CheckChests(Report& report) {
  for (const auto& [id, chest] : MapLevelChestCsvData::Data) {
    int stars = 0;
    for (const auto& [levelId, level] : MapLevelCsvData::Data) {
      const bool counts = IsStory(levelId) && level.IsSignificantBattle && level.EliteLevel == chest.IsElite;
      if (counts && state::GameData::GetMapId(levelId) == chest.Map) stars += StarsOfLevel;
    }
    if (chest.Stars > stars)
      report.Error(CellOf("MapLevelChest", id, "Stars").place, fmt::format("its chapter has only {} stars", stars));
  }
}

// The story's next quest is the first whose parent is the one just done, so they must form one line.
void CheckQuestLine(Report& report) {
  std::map<int, int> next;
  for (const auto& [id, quest] : MainQuestCsvData::Data)
    if (quest.QuestType == "Main") next.try_emplace(quest.Parent_Quest, id);
  std::set<int> reached;
  for (int id = 0; next.contains(id) && reached.insert(next[id]).second;) id = next[id];
  for (const auto& [id, quest] : MainQuestCsvData::Data) {
    if (quest.QuestType != "Main" || reached.contains(id)) continue;
    // The quests after it are cut off too, and not reported one by one.
    return report.Error(CellOf("MainQuest", id, "Parent_Quest").place,
                        fmt::format("the line of quests never comes to {}", CellOf("MainQuest", id, "_ID").text));
  }
}

bool Drops(int level, int item) {
  for (int slot = 1; slot <= 5; ++slot) {
    if (MapLevelCsvData::ValueOf<int>(level, fmt::format("OutputItem{}", slot)) == item &&
        MapLevelCsvData::ValueOf<core::Decimal>(level, fmt::format("OutputItem{}Percentage", slot)) > 0)
      return true;
  }
  return false;
}

// A level without stars is won once, perhaps before the quest is given. So only starred levels can serve one.
void CheckQuestTarget(const MainQuestRecord& quest, const EnemiesOfLevels& enemies, Report& report) {
  const int from = quest.Target_Level_From, to = quest.Target_Level_To, target = quest.ConditionParamId;
  const auto levels = [&](auto&& fits) {
    return std::ranges::count_if(MapLevelCsvData::Data, [&](const auto& entry) {
      return from <= entry.first && entry.first <= to && IsStory(entry.first) && fits(entry.first);
    });
  };
  const auto needStarredLevel = [&](std::string_view verb, auto&& serves) {
    if (levels([&](int id) { return MapLevelCsvData::IsSignificantBattle(id) && serves(id); }) > 0) return;
    const Item cell = CellOf("MainQuest", quest._VALUE, "ConditionParamId");
    report.Error(cell.place, fmt::format("{} {} in no starred level from {} to {}, and others are played only once",
                                         cell.text, verb, from, to));
  };

  if (IsAmong(quest.ConditionType, "KillHero KillCharacter")) {
    needStarredLevel("stands", [&](int id) { return !enemies.contains(id) || enemies.at(id).contains(target); });
  } else if (quest.ConditionType == "Item") {
    needStarredLevel("drops", [&](int id) { return Drops(id, target); });
  } else if (quest.ConditionType == "LevelOccupy") {
    if (const auto count = levels([](int) { return true; }); count < quest.ConditionParamNum1)
      report.Error(CellOf("MainQuest", quest._VALUE, "ConditionParamNum1").place,
                   fmt::format("there are only {} levels from {} to {}", count, from, to));
  }
}

void CheckTutorials(Report& report) {
  for (const auto& [id, tutorial] : TutorialCsvData::Data) {
    std::set<int> passed;
    int next = tutorial.NextTutorial;
    while (TutorialCsvData::Data.contains(next) && passed.insert(next).second)
      next = TutorialCsvData::NextTutorial(next);
    if (passed.contains(id))
      report.Error(CellOf("Tutorial", id, "NextTutorial").place,
                   fmt::format("{} leads back to itself", CellOf("Tutorial", id, "_ID").text));
  }
}

}  // namespace

void CheckStory(const EnemiesOfLevels& enemies, Report& report) {
  CheckLevels(report);
  CheckChests(report);
  CheckQuestLine(report);
  for (const auto& [id, quest] : MainQuestCsvData::Data) CheckQuestTarget(quest, enemies, report);
  CheckTutorials(report);
}
