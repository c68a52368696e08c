// Steps that tell who can stand on the field: few places, a choice of heroes, a newcomer.
#pragma once
#include "tutorial/battle/guided_battle.h"

namespace tutorial {

// Takes all taps from its entry on, and begins after a wait.
class DelayedAction : public GuidedAction {
 public:
  DelayedAction(int waitTickToStart, TutorialBattleGuide& guide, Condition isToStart)
      : GuidedAction(guide, std::move(isToStart)), mToBegin(waitTickToStart) {}

  void Enter() override { CatchAllTaps(true); }
  void Update() override;

 protected:
  virtual void Begin() = 0;
  void SayUnhurried(int dialogId, engine::Callback<> onFinished);  // no tap counts in its first 1.6 seconds

 private:
  Countdown mToBegin;
  TimedInputLock mLock;
};

// Explains that the field has few places, and reports that tutorial to the server itself.
class BattleActionWarningPositionLimitedPhase : public DelayedAction {
 public:
  using DelayedAction::DelayedAction;
  bool IsFinish() const override { return mReport && !mReport.Running(); }

 private:
  void Begin() override;
  engine::RoutineRef mReport;
};

// Leads to the button that exchanges heroes.
class BattleActionSwapHeroPhase1 : public DelayedAction {
 public:
  using DelayedAction::DelayedAction;

 private:
  void Begin() override;
  void OnDialogFinish();
  void WaitClickOnButton();
};

// Opens the button's menu.
class BattleActionSwapHeroPhase2 : public DelayedAction {
 public:
  using DelayedAction::DelayedAction;

 private:
  void Begin() override;
};

// Introduces the hero who has just joined.
class BattleActionGainNewCharacterPhase1 : public DelayedAction {
 public:
  using DelayedAction::DelayedAction;
  void Update() override;

 private:
  void Begin() override;
  void FindNick();
  void ShowArrowAtNick();
  void OnDialogFinish();

  Countdown mToShowArrow;
};

}  // namespace tutorial
