// The scripts of the story levels that teach something before the fight. The level's report completes them.
#include "app/services/analytics.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/setup/map_data.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "battlefield/preparation/preparation_input.h"
#include "data/tables/Heroes.h"
#include "data/tables/Tutorial.h"
#include "data/tables/TutorialText.h"
#include "tutorial/battle/preparation/path_step.h"
#include "tutorial/battle/preparation/roster_steps.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using ui::EInputOperatorHandlerKind;

// SayUnhurried's 40 steps last 1.6 seconds, so these 20 last 0.8.
constexpr int StepsBeforeLesson = 20;

struct LessonPlace {
  int cell, hero;
};

// Only the heroes of `places` fight. A hero whom the player lacks, or whose cell is closed, is left out.
void ChangeHeroSlot(std::initializer_list<LessonPlace> places) {
  const battle::ETeamSide side = battle::Side::Player;
  battle::MapData& map = battle::BattleRun::Data();
  // From the back, because the place freed last is filled first, and the order of the places is that of the groups.
  std::vector<battle::BattleTroopData> placed = map.GetTroopDataOnSlot(side);
  for (; !placed.empty(); placed.pop_back()) map.RemoveTroopInSlot(placed.back().Id, side);
  const std::vector<battle::BattleTroopData> troops = map.GetTroopData(side);
  for (const auto [cell, hero] : places) {
    const auto troop = std::ranges::find(troops, hero, [](const auto& one) { return one.Param.HeroType; });
    if (troop != troops.end() && !map.battlePrepareGrid.Cells.at(cell).disabled)
      map.AddTroopInSlot(troop->Id, cell, side);
  }
}

// For a lesson that speaks until the fight begins: removes the level's hint, which would lie under the guide's pad.
void DropBattleHint() { battlefield::BattleManager::Instance().initData.BattleHintId = 0; }

// Base of the scripts whose lessons begin when the camera has arrived.
class PreparationLesson : public GuidedBattle {
 protected:
  // This class does not free the taps again: that is left to a later step, such as
  // BattleActionSwapHeroPhase2.
  void OnStartInitBattle() override { CatchAllTaps(true); }
  // An override must call this, or CameraHasArrived() stays false and the first lesson does not
  // begin.
  void OnStartBattlePreparationEndCamera() override { mIsStartBattlePreparation = true; }
  // The lessons are added before the camera arrives, so they get a question to ask again and not
  // its present answer. It holds `this` and must not outlive the script.
  Condition CameraHasArrived() const {
    return [this] { return mIsStartBattlePreparation; };
  }

 private:
  bool mIsStartBattlePreparation = false;
};

class BattleTutorialPreparationBattle : public PreparationLesson {
  void OnInit() override {
    DropBattleHint();
    AddAction<BattleActionPreparationPhase1>(StepsBeforeLesson, *mGuide, CameraHasArrived());
    AddAction<BattleActionPreparationStartBattle>(StepsBeforeLesson, *mGuide, AtOnce);
  }
  // FirstMove and SecondMove in placement_steps.h start from cells 26 and 27, so a change here
  // must be made there too. Baren on 22 is not moved by the lesson.
  void OnStartInitBattle() override { ChangeHeroSlot({{26, HERO_THEO}, {27, HERO_ULEULE}, {22, HERO_BAREN}}); }
  void OnStartBattlePreparationEndCamera() override {
    PreparationLesson::OnStartBattlePreparationEndCamera();
    // The field has no handler of its own now: the lesson moves the troops itself when its boxes
    // are tapped.
    SetFieldInput(EInputOperatorHandlerKind::None);
  }
  // The flag is ignored, so the mission is reported whichever way the battle ends.
  void EndBattle(bool) override { app::AnalyticsMgr::MissionDone(app::AnalyticsMissionType::Formation); }
};

class BattleTutorialPreparationEmpty : public battlefield::BattleTutorial {
  void OnStartBattlePreparationBeginCamera() override { PreparationHud().btnReturnHome->Show(false); }
};

// The lesson waits for the troops and not for the camera, so the two events may come in either
// order.
class BattleTutorialDragPathBattle : public GuidedBattle {
  void OnInit() override {
    DropBattleHint();
    AddAction<BattleActionPreparationDragPath>(StepsBeforeLesson, *mGuide, [this] { return mTroopsStand; });
  }
  void OnStartInitBattle() override {
    // Riders beat the shooters to whom the path leads.
    ChangeHeroSlot({{22, HERO_BAREN}, {27, HERO_ULEULE}, {28, HERO_THEO}, {26, HERO_NICK}});
  }
  void OnAfterLoadWave() override { mTroopsStand = true; }
  // On a slow device the lesson may be ahead of the camera.
  void OnStartBattlePreparationEndCamera() override {
    // If the lesson has already put in its own handler, that one must stay: the drawn path is
    // reported through it, and without it the lesson could not end. A null handler fails the cast
    // too, and then None is set.
    const auto* input = ui::PlayerInputHandler::Instance().handler.get();
    if (!dynamic_cast<const battlefield::BattlePreparationTutorialHandler*>(input))
      SetFieldInput(EInputOperatorHandlerKind::None);
  }

  bool mTroopsStand = false;
};

class BattleTutorialLimitedPosition : public GuidedBattle {
  void OnStartInitBattle() override { CatchAllTaps(true); }
  void OnStartBattlePreparationEndCamera() override {
    // Both count from the camera's arrival. The dialogue opens after 30 steps and the lock lasts
    // 70, so for 40 steps, or 1.6 seconds, no tap can close the text.
    mToDialog = 30;
    mLock.Hold(70);
  }
  void OnUpdate() override {
    mLock.Tick();
    if (mToDialog.Tick())
      mGuide->ShowDialog(TUTORIAL_DIALOG_DISPOSAL_2, {}, {}, {this, [this] { CatchAllTaps(false); }});
  }

  Countdown mToDialog;
  TimedInputLock mLock;
};

class BattleTutorialSwapHero : public PreparationLesson {
  static bool IsNarrowFieldNew() {
    constexpr int AllCells = 15;
    // Counts the open cells: with 14 the field is narrow, with 15 it is not. The game data is
    // asked about the tutorial only once it is loaded.
    const auto& cells = battle::BattleRun::Data().battlePrepareGrid.Cells;
    return std::ranges::count(cells, false, &battle::BattlePrepareGrid::Cell::disabled) < AllCells &&
           state::GameData::IsLoaded() && !state::GameData::IsTutorialShowed(TUTORIAL_LIMITED_POSITION_BATTLE);
  }
  void OnInit() override {
    if (IsNarrowFieldNew())
      AddAction<BattleActionWarningPositionLimitedPhase>(StepsBeforeLesson, *mGuide, CameraHasArrived());
    AddAction<BattleActionSwapHeroPhase1>(StepsBeforeLesson, *mGuide, CameraHasArrived());
    AddAction<BattleActionSwapHeroPhase2>(5, *mGuide, AtOnce);
  }
};

class BattleTutorialGainNewCharacter : public PreparationLesson {
  void OnInit() override {
    AddAction<BattleActionGainNewCharacterPhase1>(StepsBeforeLesson, *mGuide, CameraHasArrived());
  }
};

class BattleTutorialShowBattleHintTips : public GuidedBattle {
  void OnInit() override { CatchAllTaps(true); }
  void OnStartBattlePreparationEndCamera() override {
    SetFieldInput(EInputOperatorHandlerKind::None);
    mToDialog = StepsBeforeLesson;
  }
  void OnUpdate() override {
    if (!mToDialog.Tick()) return;
    mGuide->ShowDialog(TUTORIAL_DIALOG_AUTOMATIC_DISPOSAL, {}, {},
                       {this, &BattleTutorialShowBattleHintTips::OnDialogEnd});
  }
  // Two locks have to be undone here, the caught taps and the missing field handler, before the
  // player can place his troops.
  void OnDialogEnd() {
    CatchAllTaps(false);
    SetFieldInput(EInputOperatorHandlerKind::BattlePreparation);
  }

  Countdown mToDialog;
};

// A chain without lesson steps: the camera's arrival opens the first dialogue, its end calls
// Action2, the second dialogue opens five steps later, and 30 steps after that one ends the taps,
// the view and the HUD are given back.
class BattleTutorialBattleDialogBossDragon : public GuidedBattle {
  void OnInit() override { DropBattleHint(); }
  void OnStartBattlePreparationBeginCamera() override {
    CatchAllTaps(true);
    PreparationHud().Show(false);
  }
  void OnStartBattlePreparationEndCamera() override {
    mGuide->ShowDialog(TUTORIAL_DIALOG_BOSS_DRAGON_1, {}, {}, {this, &BattleTutorialBattleDialogBossDragon::Action2});
    for (const battle::BattleGroup* group : battle::BattleGroupManager::Find(battle::Side::Ai))
      if (group->IsBossGroup) mGuide->Focus(mGuide->SpotOf(group->MapPos()));
  }
  void Action2() {
    mGuide->SetChatPadRight();
    mToAdvice = 5;
  }
  void OnUpdate() override {
    // Both countdowns are ticked long before they are set, so this relies on Tick() being false
    // for one that is not running.
    if (mToAdvice.Tick()) mGuide->ShowDialog(TUTORIAL_DIALOG_BOSS_DRAGON_2, {}, {}, {this, [this] { mToEnd = 30; }});
    if (!mToEnd.Tick()) return;
    CatchAllTaps(false);
    mGuide->Unfocus();
    PreparationHud().Show(true);
  }

  Countdown mToAdvice, mToEnd;
};

// Filled during static initialisation, so that the scripts are known before a battle looks for
// them. The chain stops at the first false, which would leave the levels after it without a
// script.
[[maybe_unused]] const bool levelScriptsKnown =
    ProvideBattleTutorial<BattleTutorialPreparationBattle>({TUTORIAL_BATTLE_LEVEL_1}) &&
    ProvideBattleTutorial<BattleTutorialPreparationEmpty>({TUTORIAL_BATTLE_LEVEL_2}) &&
    ProvideBattleTutorial<BattleTutorialDragPathBattle>({TUTORIAL_BATTLE_LEARN_DRAG_BATTLE_LINE}) &&
    ProvideBattleTutorial<BattleTutorialLimitedPosition>({TUTORIAL_LIMITED_POSITION_BATTLE}) &&
    ProvideBattleTutorial<BattleTutorialSwapHero>({TUTORIAL_SWAP_HERO_BATTLE}) &&
    ProvideBattleTutorial<BattleTutorialGainNewCharacter>({TUTORIAL_GAIN_NEW_CHARACTER_BATTLE}) &&
    ProvideBattleTutorial<BattleTutorialShowBattleHintTips>({TUTORIAL_BATTLE_SHOW_BATTLE_HINT_TIPS}) &&
    ProvideBattleTutorial<BattleTutorialBattleDialogBossDragon>({TUTORIAL_BATTLE_DIALOG_DRAGON_BOSS});

}  // namespace
}  // namespace tutorial
