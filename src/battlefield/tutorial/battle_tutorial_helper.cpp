/*
 * Builds the input of a tutorial's battle and makes the script that goes with it.
 * CreateBattleInitData() copies the switches of the table row; if the list below has an entry for
 * the id, that entry adds the files and may overrule some switches. Whether the player's game data
 * is loaded decides between the online and the offline choices. CreateTutorial() relies on a
 * separate registry, which Provide() must have filled for the id beforehand.
 */
#include "battlefield/tutorial/battle_tutorial_helper.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <string_view>

#include "data/tables/MapLevel.h"
#include "data/tables/Tutorial.h"
#include "state/game_data.h"

namespace battlefield {

using battle::BattleFile;
using namespace data::ERId;

namespace {

constexpr std::string_view PrologueHeroes = "tutorialPlayerData", FirstHeroes = "tutorialPreparationPlayerData",
                           SwapHeroes = "tutorialSwapHeroPlayerData", NewHeroes = "tutorialGainNewCharacterPlayerData";

// `heroes` counts while game data is loaded, `offlineHeroes` otherwise. With `onChosenLevel`,
// `map` is only the fallback for a start without game data.
struct TutorialFiles {
  int id;
  bool onChosenLevel;                      // with a login, the map is that of the level being started
  std::string_view map;                    // below Map/
  std::string_view heroes, offlineHeroes;  // below Map/PlayerData/
  std::string_view rules;                  // below Map/JammingRule/; empty: none
};
// TUTORIAL_UNLOCK_ARENA, for example, takes the chosen level's map and NewHeroes with game data,
// but BattleMap/101 and FirstHeroes without; its rules apply in both cases.
constexpr TutorialFiles FilesOfTutorials[] = {
    {TUTORIAL_LEARN_CASTING_HERO_SKILL, false, "Tutorial_First_Battle", PrologueHeroes, PrologueHeroes},
    {TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG, false, "Tutorial_Second_Boss_Battle", PrologueHeroes, PrologueHeroes},
    {TUTORIAL_PROLOGUE_BOSS_BATTLE, false, "Tutorial_Second_Boss_Battle", PrologueHeroes, PrologueHeroes},
    {TUTORIAL_BATTLE_LEVEL_1, true, "BattleMap/101", FirstHeroes, FirstHeroes},
    {TUTORIAL_BATTLE_LEVEL_2, true, "BattleMap/102", FirstHeroes, FirstHeroes},
    {TUTORIAL_LIMITED_POSITION_BATTLE, true, "BattleMap/110", FirstHeroes, FirstHeroes},
    {TUTORIAL_SWAP_HERO_BATTLE, true, "BattleMap/201", SwapHeroes, SwapHeroes},
    {TUTORIAL_GAIN_NEW_CHARACTER_BATTLE, true, "BattleMap/105", NewHeroes, NewHeroes},
    {TUTORIAL_UNLOCK_ARENA, true, "BattleMap/101", NewHeroes, FirstHeroes, "TutorialUnlockArena"},
    {TUTORIAL_BATTLE_LEARN_DRAG_BATTLE_LINE, true, "BattleMap/104", FirstHeroes, FirstHeroes},
    {TUTORIAL_BATTLE_SHOW_BATTLE_HINT_TIPS, true, "BattleMap/105", FirstHeroes, FirstHeroes},
    {TUTORIAL_BATTLE_DIALOG_DRAGON_BOSS, true, "BattleMap/110", NewHeroes, FirstHeroes},
};

// Lends the heroes at the levels that the player's own have, which the victory shows. Those he lacks are new.
void TakeOwnLevels(BattleFile& lent) {
  nlohmann::json army = nlohmann::json::parse(lent.Text);
  for (nlohmann::json& hero : army["heroes"]) {
    const auto own = state::GameData::Hero(hero["rid"]);
    // Overwrites whatever level the file gives, so a hero the player lacks starts at 1.
    hero["level"] = own ? own->Level : 1;
  }
  lent.Text = army.dump();
}

// Expects `input` to hold the row's switches already, since it changes them only where the entry
// and the login state demand it.
void TakeTutorialFiles(const TutorialFiles& files, battle::BattleInitData& input) {
  const bool online = state::GameData::IsLoaded();
  std::string map = fmt::format("Map/{}", files.map);
  if (files.onChosenLevel && online) {
    const data::MapLevelRecord& level = data::MapLevelCsvData::At(battle::startByHomeData.LevelId);
    map = "Map/BattleMap/" + level.MapFileName;
    input.BattleHintId = level.Hint;
  } else if (files.onChosenLevel) {
    // Without game data there is no player to report for or to take heroes from, so both switches
    // go off whatever the row says.
    input.UploadBattleResult = input.UseServerPlayerData = false;
  }
  // A map that is not found still leaves its name in the input, while missing heroes or rules stay
  // empty.
  input.BattleMapFile = BattleFile::Find(map).value_or(BattleFile{.Name = map});
  input.PlayerDataFile =
      BattleFile::Find(fmt::format("Map/PlayerData/{}", online ? files.heroes : files.offlineHeroes));
  // Compares the file chosen for online play, so entries that lend NewHeroes or SwapHeroes keep
  // the levels written in their files.
  if (online && files.heroes == FirstHeroes && input.PlayerDataFile) TakeOwnLevels(*input.PlayerDataFile);
  if (!files.rules.empty())
    input.JammingRuleDataFile = BattleFile::Find(fmt::format("Map/JammingRule/{}", files.rules));
}

}  // namespace

battle::BattleInitData BattleTutorialHelper::CreateBattleInitData(int recordId) {
  const data::TutorialRecord& row = data::TutorialCsvData::At(recordId);
  battle::BattleInitData input{.StartBattleCutsceneId = row.StartBattleCutscene,
                               .StartBattleDialogId = row.StartBattleDialog,
                               .SkipBattlePreparation = row.SkipBattlePreparaion,
                               .SkipBattleEndGUI = row.SkipEndBattleGUI,
                               .UploadBattleResult = row.UploadBattleResult,
                               .UseServerPlayerData = row.UseServerPlayerData,
                               .TutorialId = recordId};
  const auto files = std::ranges::find(FilesOfTutorials, recordId, &TutorialFiles::id);
  if (files != std::end(FilesOfTutorials)) TakeTutorialFiles(*files, input);
  return input;
}

std::shared_ptr<BattleTutorial> BattleTutorialHelper::CreateTutorial(int id) {
  // Asked first because at() throws for an unknown id.
  if (!HasScript(id)) return nullptr;
  const std::shared_ptr<BattleTutorial> script = Makers().at(id)();
  // Called on the finished object, because a virtual OnInit() called from the base constructor
  // would not reach the script's own version.
  script->Init();
  return script;
}

std::map<int, std::function<std::shared_ptr<BattleTutorial>()>>& BattleTutorialHelper::Makers() {
  // Built at the first call, so a Provide() that runs during static initialisation finds a ready
  // map, in whatever order the source files are initialised.
  static std::map<int, std::function<std::shared_ptr<BattleTutorial>()>> makers;
  return makers;
}

}  // namespace battlefield
