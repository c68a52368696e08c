/*
 * Runs a script's hooks and its queue, moving the front action by one stage per step, and does
 * nothing until Init() has let OnInit() fill that queue.
 */
#include "battlefield/tutorial/battle_tutorial.h"

namespace battlefield {

void BattleTutorial::Init() {
  OnInit();
  mIsInit = true;
}

void BattleTutorial::Update() {
  if (!mIsInit) return;
  OnUpdate();
  if (mActionQueue.empty()) return;
  BattleAction& action = *mActionQueue.front();
  if (!mIsRunning) {
    mIsRunning = action.IsToStart();
    if (mIsRunning) action.Enter();
    return;
  }
  action.Update();
  if (!action.IsFinish()) return;
  action.Exit();
  mActionQueue.pop_front();
  mIsRunning = false;
}

}  // namespace battlefield
