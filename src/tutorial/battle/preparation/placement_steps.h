// The steps of the first level: two troops are moved to the wings, and the battle is started.
#pragma once
#include "tutorial/battle/guided_battle.h"

namespace tutorial {

// A move whose troop or cell is missing is left out.
class BattleActionPreparationPhase1 : public GuidedAction {
 public:
  BattleActionPreparationPhase1(int waitTickToStart, TutorialBattleGuide& guide, Condition isToStart)
      : GuidedAction(guide, std::move(isToStart)), mToDialog(waitTickToStart) {}

  void Enter() override { CatchAllTaps(true); }
  void Update() override;

 private:
  struct Move {
    int from, to;  // cells
    bool IsPossible() const;
  };
  static constexpr Move FirstMove{26, 24}, SecondMove{27, 20};

  void OnLineStart(int index);
  void PointAtTypeTips();
  void MakeFirstMove();
  void MakeSecondMove();
  void WaitClickOnTroop(Move move, engine::Callback<> selected);
  void WaitClickOnEmptyGrid(Move move, engine::Callback<> moved);
  void WaitClickOnCell(int cell, engine::Callback<> tapped);

  Countdown mToDialog;
  TimedInputLock mLock;
};

// A step that ends with the tap on the start button. From its construction on, the buttons of the preparation are grey
// and do nothing, until the hand points at that one. There is no way back.
class StartingAction : public GuidedAction {
 public:
  StartingAction(int waitTickToStart, TutorialBattleGuide& guide, Condition isToStart);

  void Enter() override { CatchAllTaps(true); }
  void Exit() override { CatchAllTaps(false); }

 protected:
  void WaitClickOnStart();
  void SayReadyAndWaitClickOnStart();

  Countdown mToDialog;
};

class BattleActionPreparationStartBattle : public StartingAction {
 public:
  using StartingAction::StartingAction;
  void Update() override;

 private:
  TimedInputLock mLock;
};

}  // namespace tutorial
