/*
 * Decides what the coming battle is made of and passes it to a new BattleManager. The entry is
 * either the scene loader or Started(); both end in CallOnlyOnceWhenSceneLoaded(), which makes the
 * manager and the interface, fills in a waiting replay or else a BattleInitData, and then calls
 * StartInit(). For a logged-in player the input depends on startByHomeData and on which tutorials
 * have been shown; otherwise it comes from the component's own fields.
 */
#include "battlefield/flow/battle_scene_initializer.h"

#include <algorithm>

#include "app/loading/scene_loading.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/tutorial/battle_tutorial_helper.h"
#include "data/csv_manager.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Tutorial.h"
#include "state/game_data.h"

namespace battlefield {

using battle::BattleFile;
using battle::BattleInitData;
using battle::ELevelType;
using state::GameData;
using namespace data::ERId;

COMPONENT(battlefield::BattleSceneInitializer, engine::Component, (), (CallOnlyOnceWhenSceneLoaded))

namespace {

// The tutorials of the story's levels, in the order in which they are tried.
constexpr struct {
  int tutorial;
  int level;  // 0: not tied to a level
} StoryTutorials[] = {{TUTORIAL_BATTLE_LEARN_DRAG_BATTLE_LINE, LEVEL_104},
                      {TUTORIAL_LIMITED_POSITION_BATTLE, LEVEL_414},
                      {TUTORIAL_BATTLE_SHOW_BATTLE_HINT_TIPS, LEVEL_105},
                      {TUTORIAL_BATTLE_DIALOG_DRAGON_BOSS, LEVEL_110},
                      {TUTORIAL_SWAP_HERO_BATTLE, 0},
                      {TUTORIAL_GAIN_NEW_CHARACTER_BATTLE, 0}};
constexpr std::size_t HeroesToSwap = 6;  // one more than may fight

bool IsBattleTutorial(int id) {
  return data::TutorialCsvData::Data.contains(id) && data::TutorialCsvData::IsBattle(id);
}

// A tutorial without its script could never be completed, and would lend its heroes for good.
bool IsTutorialDue(int id) { return BattleTutorialHelper::HasScript(id) && !GameData::IsTutorialShowed(id); }

bool AreStoryTutorialsOver() {
  // Entries with level 0 count too, so the short way through ForLevel() stays closed until they
  // have been shown as well.
  return std::ranges::all_of(StoryTutorials,
                             [](const auto& entry) { return GameData::IsTutorialShowed(entry.tutorial); });
}

int TutorialOfStoryLevel(int levelId) {
  for (const auto& [tutorial, level] : StoryTutorials)
    if (level == levelId && IsTutorialDue(tutorial)) return tutorial;
  const bool canSwap = GameData::GetHeroes().size() >= HeroesToSwap;
  return canSwap && IsTutorialDue(TUTORIAL_SWAP_HERO_BATTLE) ? TUTORIAL_SWAP_HERO_BATTLE : 0;
}

}  // namespace

BattleInitData InputOfChosenBattle() {
  const battle::StartByHomeData& start = battle::startByHomeData;
  const ELevelType type = start.LevelType();
  const int current = GameData::GetCurrentTutorial();
  // The prologue is a range of ids with both ends included, so a tutorial numbered between them
  // counts as part of it.
  const bool inPrologue = current >= TUTORIAL_LEARN_CASTING_HERO_SKILL && current <= TUTORIAL_PROLOGUE_BOSS_BATTLE;
  // A current tutorial is played even if it is already marked as shown, and within the prologue
  // the level type does not matter.
  if ((inPrologue || type == ELevelType::Story) && IsBattleTutorial(current) &&
      BattleTutorialHelper::HasScript(current))
    return BattleTutorialHelper::CreateBattleInitData(current);
  if (type == ELevelType::Arena && IsTutorialDue(TUTORIAL_UNLOCK_ARENA))
    return BattleTutorialHelper::CreateBattleInitData(TUTORIAL_UNLOCK_ARENA);
  if (type != ELevelType::Story || AreStoryTutorialsOver()) return BattleInitData::ForLevel(start);

  BattleInitData input;
  // Either branch comes before the Take calls: the assignment replaces the whole input and would
  // wipe what they had filled in.
  if (const int tutorial = TutorialOfStoryLevel(start.LevelId))
    input = BattleTutorialHelper::CreateBattleInitData(tutorial);
  else
    input.TakeLevelMap(start.LevelId);
  input.TakeUnseenCutscene(start.LevelId);
  input.TakeLevelRules(start);
  input.TakeLevelDialogs(start.LevelId);
  return input;
}

BattleInitData BattleSceneInitializer::OfflineInput() const {
  if (IsBattleTutorial(TutorialId)) return BattleTutorialHelper::CreateBattleInitData(TutorialId);
  BattleInitData input{.StartBattleCutsceneId = CutsceneId,
                       .StartBattleDialogId = BeforeBattleDialogId,
                       .BeforeWinDialogId = BeforeWinDialogId,
                       .BeforeLoseDialogId = BeforeLoseDialogId,
                       .AfterWinDialogId = AfterWinDialogId,
                       .AfterLoseDialogId = AfterLoseDialogId,
                       .BattleHintId = OfflineBattleHint,
                       .BattleMapFile = BattleFile::Load(OfflineBattleMapFile),
                       .PlayerDataFile = BattleFile::Load(OfflinePlayerDataFile)};
  if (!OfflineJammingRuleDataFile.empty()) input.JammingRuleDataFile = BattleFile::Load(OfflineJammingRuleDataFile);
  return input;
}

BattleManager& BattleSceneInitializer::MakeManager() {
  data::CsvManager::Init();
  // The templates are still read from this component below, so the destruction has to be deferred;
  // Started() recognises it by Dying().
  GetObject().Destroy();
  BattleManager& manager = battleScripts.Make<BattleManager>();
  uiRoot.Make();
  return manager;
}

void BattleSceneInitializer::CallOnlyOnceWhenSceneLoaded() {
  BattleManager& manager = MakeManager();
  // Taking the replay out of the static field leaves it empty, so the next battle scene plays its
  // own battle again.
  manager.replay = std::exchange(Replay, std::nullopt);
  if (!manager.replay) manager.initData = GameData::IsLoaded() ? InputOfChosenBattle() : OfflineInput();
  manager.StartInit();
}

void BattleSceneInitializer::Started() {
  // While the loader is at work it makes the call itself, and a dying object has already made its
  // manager; a second run would build everything twice.
  if (!app::GameLoadingManager::IsLoading() && !GetObject().Dying()) CallOnlyOnceWhenSceneLoaded();
}

}  // namespace battlefield
