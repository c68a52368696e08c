// Actions of a battle tutorial that wait for `delayTick` steps and then do one thing.
#pragma once
#include "battlefield/tutorial/battle_tutorial.h"

namespace battlefield {

// Only waits. It finishes in update number delayTick + 1.
class BattleActionGeneric : public BattleAction {
 public:
  BattleActionGeneric(int delayTick, Condition isToStart) : BattleAction(std::move(isToStart)), mDelayTick(delayTick) {}
  void Update() final {
    if (mDelayTick-- == 0) OnDue();
  }
  bool IsFinish() const final { return mFinished; }

 protected:
  virtual void OnDue() { Finish(); }
  void Finish() { mFinished = true; }

 private:
  int mDelayTick;
  bool mFinished = false;
};

// Plays a story dialogue over the field, without telling the server.
class BattleActionDialog : public BattleActionGeneric {
 public:
  BattleActionDialog(int dialogId, int delayTick, Condition isToStart)
      : BattleActionGeneric(delayTick, std::move(isToStart)), mDialogId(dialogId) {}
  void Exit() override;

 private:
  void OnDue() override;
  int mDialogId;
};

// Goes on with the second battle of the prologue, in the same scene.
class BattleActionChangeLevel : public BattleActionGeneric {
 public:
  using BattleActionGeneric::BattleActionGeneric;

 private:
  void OnDue() override;
};

}  // namespace battlefield
