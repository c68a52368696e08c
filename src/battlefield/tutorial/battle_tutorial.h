// The script of a battle that teaches. The BattleManager makes it for each start of the level, calls its hooks, and
// steps it 25 times a second, also while a cut-scene or the script's own pause holds the simulation.
//
// A script does its one-off work in the hooks, and queues the rest in OnInit():
//
//   AddAction<BattleActionGeneric>(50, [this] { return mCameraHasArrived; });
//
// Only the first action of the queue is asked whether it starts. It is entered in one step, updated from the next on
// until it is finished, and then leaves; its successor is asked in the step after.
#pragma once
#include <deque>
#include <functional>
#include <memory>

#include "engine/scene/routine.h"

namespace battlefield {

class BattleAction : public engine::Referable {
 public:
  using Condition = std::function<bool()>;  // an action without one never starts
  explicit BattleAction(Condition isToStart) : mIsToStart(std::move(isToStart)) {}

  virtual bool IsToStart() { return mIsToStart && mIsToStart(); }
  virtual void Enter() {}
  virtual void Update() {}
  virtual bool IsFinish() const = 0;
  virtual void Exit() {}  // not called at a tear-down

 private:
  Condition mIsToStart;
};

class BattleTutorial : public engine::Referable {
 public:
  void Init();
  void Update();

  template <class Action, class... A>
  Action& AddAction(A&&... arguments) {
    return static_cast<Action&>(*mActionQueue.emplace_back(std::make_unique<Action>(std::forward<A>(arguments)...)));
  }
  BattleAction* CurrentAction() const { return mIsRunning ? mActionQueue.front().get() : nullptr; }

  // The hooks, in the order in which they come.
  virtual void OnInit() {}                            // map and troop data are loaded, nobody is placed
  virtual engine::Routine<> Prelude() { co_return; }  // the battle waits for it; for example, a chapter's title
  virtual void OnStartInitBattle() {}
  virtual void OnAfterLoadWave() {}
  virtual void OnStartBattlePreparationBeginCamera() {}
  virtual void OnStartBattlePreparationEndCamera() {}
  virtual void OnStartPlayCutScene() {}
  virtual void OnStartBattleInner() {}  // the countdown begins
  virtual void OnBattleStart() {}       // the countdown is over; input that is set here is kept
  virtual void OnUpdate() {}            // each step, before the queue
  // Called after the end delay. When the result is reported, it is called only once the server has accepted the report,
  // and before the answer is applied.
  virtual void EndBattle(bool /*win*/) {}
  virtual void Deinit() {}

  virtual bool IsSpeaking() const { return false; }  // or leads the player: nobody else gives advice meanwhile

 private:
  std::deque<std::unique_ptr<BattleAction>> mActionQueue;
  bool mIsInit = false;
  bool mIsRunning = false;  // the first action of the queue has been entered
};

}  // namespace battlefield
