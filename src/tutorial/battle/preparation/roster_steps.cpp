/*
 * Explains by dialogue and arrows which heroes can stand on the field. A DelayedAction counts down
 * in Update and then calls Begin, which opens a dialogue or a menu; what follows runs in callbacks
 * that lead to Finish or to the end of a report. The taps caught at entry stay caught until a step
 * frees them, and BattleActionSwapHeroPhase1 leaves that to the phase after it.
 */
#include "tutorial/battle/preparation/roster_steps.h"

#include "battle/groups/unit_group.h"
#include "battle/setup/map_data.h"
#include "battle/units/hero.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "data/tables/Heroes.h"
#include "data/tables/Tutorial.h"
#include "data/tables/TutorialText.h"
#include "tutorial/script/completion.h"
#include "ui/camera/camera_handler.h"

namespace tutorial {

using namespace data::ERId;

void DelayedAction::Update() {
  mLock.Tick();
  if (mToBegin.Tick()) Begin();
}

void DelayedAction::SayUnhurried(int dialogId, engine::Callback<> onFinished) {
  mLock.Hold(40);
  mGuide->ShowDialog(dialogId, {}, {}, std::move(onFinished));
}

void BattleActionWarningPositionLimitedPhase::Begin() {
  const auto report = [this] {
    // This step does not call Finish: IsFinish() turns true when the report has started and is no
    // longer running.
    mReport = mGuide->Run(ReportTutorial({.tutorialId = TUTORIAL_LIMITED_POSITION_BATTLE}));
  };
  mGuide->ShowDialog(TUTORIAL_DIALOG_DISPOSAL_2, {}, {}, {this, report});
}

void BattleActionSwapHeroPhase1::Begin() {
  SayUnhurried(TUTORIAL_DIALOG_DISPOSAL_3, {this, &BattleActionSwapHeroPhase1::OnDialogFinish});
}

void BattleActionSwapHeroPhase1::OnDialogFinish() {
  engine::Object& button = PreparationHud().btnChangeHero->GetObject();
  // A hidden button first grows to its full size, and the tap is asked for only after that.
  if (button.ActiveSelf()) return WaitClickOnButton();
  button.SetActive(true);
  engine::ScaleTo(button, 1, 0.5f)
      .From(engine::Vec3(0))
      .Eased(engine::Ease::OutBack)
      .OnDone({this, &BattleActionSwapHeroPhase1::WaitClickOnButton});
}

void BattleActionSwapHeroPhase1::WaitClickOnButton() {
  const engine::Button& button = *PreparationHud().btnChangeHero;
  mGuide->ShowArrow(button, ArrowDir::Down);
  mGuide->WaitClick(button, {150, 150}, {this, [this] {
                                           mGuide->HideArrow();
                                           Finish();
                                         }});
}

void BattleActionSwapHeroPhase2::Begin() {
  battlefield::BattleGUIManager::Instance().OpenChangeHeroMenu();
  CatchAllTaps(false);
  Finish();
}

void BattleActionGainNewCharacterPhase1::Update() {
  // Ticked before Begin can set it, so the 20 steps count from the next step on. They run out
  // within SayUnhurried's 40, before a tap can close the text.
  if (mToShowArrow.Tick()) FindNick();
  DelayedAction::Update();
}

void BattleActionGainNewCharacterPhase1::Begin() {
  mToShowArrow = 20;
  SayUnhurried(TUTORIAL_DIALOG_NEW_TYPE_CHARACTER, {this, &BattleActionGainNewCharacterPhase1::OnDialogFinish});
}

void BattleActionGainNewCharacterPhase1::FindNick() {
  const auto holdsNick = [](int cell) {
    const battle::UnitGroup* group = battle::BattleRun::Data().battlePrepareGrid.Cells.at(cell).group;
    return group && group->Data().HeroType == HERO_NICK;
  };
  constexpr int CellsAtScreenEdge[] = {29, 33, 34};
  // Unless Nick stands on one of these cells, the camera stays where it is and the arrow comes at
  // once.
  if (std::ranges::none_of(CellsAtScreenEdge, holdsNick)) return ShowArrowAtNick();
  ui::CameraHandler& camera = *ui::CameraHandler::Current;
  camera.Glide({.target = camera.TargetPosition + engine::Vec3(20, 0, 0)}, 1, engine::Ease::OutSine)
      .OnDone({this, &BattleActionGainNewCharacterPhase1::ShowArrowAtNick});
}

// Shows no arrow if a quick player has closed the text before the camera arrives.
void BattleActionGainNewCharacterPhase1::ShowArrowAtNick() {
  const battle::Hero* nick = LivingPlayerHero(HERO_NICK);
  if (nick && mGuide->HasDialog()) mGuide->ShowArrow(mGuide->SpotOf(nick->Group->GroupCenter()), 180);
}

// Ends the step whether or not an arrow was shown, so the lesson does not depend on finding Nick.
void BattleActionGainNewCharacterPhase1::OnDialogFinish() {
  mGuide->HideArrow();
  CatchAllTaps(false);
  Finish();
}

}  // namespace tutorial
