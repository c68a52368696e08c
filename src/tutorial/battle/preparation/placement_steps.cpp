/*
 * Leads the player through troop moves and the start of the battle by dialogue lines and tap
 * boxes. A request for a tap hands a callback to the guide and returns; when the box is tapped,
 * the callback changes the formation and may ask for the next tap, so a move is a chain of
 * callbacks and not a loop. StartingAction holds what the steps that end with the start button
 * share, from the disabled buttons to the final tap.
 */
#include "tutorial/battle/preparation/placement_steps.h"

#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "data/tables/Sfx.h"
#include "data/tables/TutorialText.h"
#include "ui/sound/sfx_manager.h"

namespace tutorial {

using battlefield::BattlePrepareManager;
using engine::Callback;
using engine::Vec3;

bool BattleActionPreparationPhase1::Move::IsPossible() const {
  // A hero whom the player lacks leaves no group on his cell, and the lesson passes over his move.
  return BattlePrepareManager::CellOf(from).group && !BattlePrepareManager::CellOf(to).disabled;
}

void BattleActionPreparationPhase1::Update() {
  using Self = BattleActionPreparationPhase1;
  // The lock must tick before the early return, which is taken in nearly every step.
  mLock.Tick();
  if (!mToDialog.Tick()) return;
  mGuide->ShowDialog(data::ERId::TUTORIAL_DIALOG_DISPOSAL_1, {this, &Self::OnLineStart}, {}, {this, &Self::Finish});
}

// A line comes with the hand that shows what it asks for, and that tap leads on to the next line.
void BattleActionPreparationPhase1::OnLineStart(int index) {
  constexpr int Wheel = 1, FirstTroop = 4, SecondTroop = 6;
  if (index == Wheel) PointAtTypeTips();
  if (index == Wheel + 1) {
    mGuide->HideArrow();
    mGuide->Unfocus();
  }
  if (index == FirstTroop && FirstMove.IsPossible()) MakeFirstMove();
  if (index == SecondTroop && !FirstMove.IsPossible()) MakeSecondMove();
}

void BattleActionPreparationPhase1::MakeFirstMove() {
  // The callbacks are built from the last one back: the taps come on cell 26, then on 24, and then
  // MakeSecondMove asks for 27 and 20.
  const Callback<> moved{this, &BattleActionPreparationPhase1::MakeSecondMove};
  WaitClickOnTroop(FirstMove, {this, [this, moved] { WaitClickOnEmptyGrid(FirstMove, moved); }});
}

// One line asks for both taps of this move.
void BattleActionPreparationPhase1::MakeSecondMove() {
  // This must come before PauseDialog is set, because only the tap on the troop clears it again.
  if (!SecondMove.IsPossible()) return;
  mGuide->PauseDialog = true;
  WaitClickOnTroop(SecondMove, {this, [this] {
                                  // The tap on the troop must not lead on to the next line, but
                                  // the one on the empty cell may.
                                  mGuide->PauseDialog = false;
                                  WaitClickOnEmptyGrid(SecondMove, {});
                                }});
}

void BattleActionPreparationPhase1::PointAtTypeTips() {
  mLock.Hold(20);
  const engine::Object& tips = PreparationHud().typeTips->GetObject();
  mGuide->ShowArrow({tips, {0, tips.Size().y / 2}}, ArrowDir::Down);  // below it lies the start button
  mGuide->Focus(tips);
}

void BattleActionPreparationPhase1::WaitClickOnTroop(Move move, Callback<> selected) {
  WaitClickOnCell(move.from, {this, [move, selected] {
                                BattlePrepareManager::Instance().Select(move.from);
                                ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_PREPARE_CHOOSE_CORPS);
                                selected();
                              }});
}

void BattleActionPreparationPhase1::WaitClickOnEmptyGrid(Move move, Callback<> moved) {
  BattlePrepareManager::Instance().battlePrepareGrid->HightLightTutorial(move.to);
  WaitClickOnCell(move.to, {this, [move, moved] {
                              BattlePrepareManager::Instance().SwapSlot(move.from, move.to);
                              ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_PREPARE_PUT_CORPS);
                              moved();
                            }});
}

// The box is a square of four fifths of the cell's width on the screen.
void BattleActionPreparationPhase1::WaitClickOnCell(int cell, Callback<> tapped) {
  const battle::CellRange& range = BattlePrepareManager::CellOf(cell).range;
  const Spot centre = mGuide->SpotOf(range.CenterPosition());
  const Vec3 next = mGuide->PointOf(range.CenterPosition() + core::FVector2(range.Width, 0));
  // Dividing by the length of the matrix's first column, the guide's scale in x, turns the
  // distance into the guide's own units. With 100 between the two points and a scale of 0.5, the
  // side is 0.8 * 100 / 0.5 = 160.
  const float side = 0.8f * glm::distance(mGuide->PointOf(range.CenterPosition()), next) /
                     glm::length(Vec3(mGuide->GetObject().World()[0]));
  mGuide->ShowHand(centre);
  mGuide->WaitClick(centre, {side, side}, {this, [this, tapped] {
                                             // The hand is hidden first, because `tapped` may show
                                             // it again at the next cell.
                                             mGuide->HideHand();
                                             tapped();
                                           }});
}

// A wait below 1 is raised to 1, because the subclasses open their dialogue only when this
// countdown runs out.
StartingAction::StartingAction(int waitTickToStart, TutorialBattleGuide& guide, Condition isToStart)
    : GuidedAction(guide, std::move(isToStart)), mToDialog(std::max(1, waitTickToStart)) {
  battlefield::BattlePreparationHud& hud = PreparationHud();
  for (const auto& button : {hud.btnStartBattle, hud.btnChangeHero, hud.btnAutoArrange}) button->SetEnabled(false);
  hud.btnReturnHome->Show(false);
}

void StartingAction::WaitClickOnStart() {
  engine::Button& button = *PreparationHud().btnStartBattle;
  // Of the buttons that the constructor disabled, only this one is enabled again here.
  button.SetEnabled(true);
  mGuide->ShowHand(button, ArrowDir::RightDown);
  mGuide->WaitClick(button, {128, 128}, {this, [this] {
                                           battlefield::BattleManager::Instance().StartBattle();
                                           mGuide->HideHand();
                                           Finish();
                                         }});
}

void StartingAction::SayReadyAndWaitClickOnStart() {
  mGuide->ShowDialog(data::ERId::TUTORIAL_DIALOG_DISPOSAL_FINISH, {}, {this, [this](int line) {
                                                                         if (line == 0) WaitClickOnStart();
                                                                       }});
}

void BattleActionPreparationStartBattle::Update() {
  mLock.Tick();
  if (!mToDialog.Tick()) return;
  // For the first 10 steps, or 0.4 seconds, no tap can close the text.
  mLock.Hold(10);
  SayReadyAndWaitClickOnStart();
}

}  // namespace tutorial
