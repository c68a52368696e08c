// Leads one battle scene from its set-up to the result: it owns the clock that steps the simulation
// (battle/run/battle_run.h), waits for dialogues and fades, and tells the parts of the screen (battle_part.h) of each
// stage. Who wants to know the stage reads battle::BattleData::BattleState.
//
//   StartInit()    set-up, start dialogue, preparation
//   StartBattle()  fade, cut-scene, countdown, fight
//   (decision)     end dialogue, report to the server, result screen
//   RestartLevel() or StartDeinit()
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "battle/run/battle_recording.h"
#include "battle/setup/battle_init_data.h"
#include "battlefield/flow/battle_part.h"
#include "data/tables/Tutorial.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"
#include "ui/input/player_input_handler.h"

namespace battlefield {

class BattleTutorial;

class BattleManager : public engine::SceneSingleton<BattleManager> {
 public:
  static constexpr int Version = 1;  // version of the battle rules, which is sent to the arena's server
  // The camera's flight into the preparation, and its zoom into and out of a skill time. Input waits for them.
  static constexpr float PreparationFlightDelay = 0.2f, PreparationFlightSeconds = 1.2f, SkillZoomSeconds = 0.3f;

  battle::BattleInitData initData;
  std::optional<battle::BattleRecording> replay;  // played instead of a preparation and a fight; never reported
  std::optional<int> seed;                        // seed of every fight in this scene; none: each fight draws its own
  std::shared_ptr<BattleTutorial> tutorial;       // null: none
  bool DisablePlayerCastSkill = false;            // taps on heroes do nothing

  // Sets up the battle of `initData`. Throws when one of its files is broken, and leaves nothing behind then.
  void StartInit();
  void StartDeinit();  // does no harm without a battle
  bool IsInit() const { return mIsInit; }
  void Restart();       // starts the same level again at once
  void RestartLevel();  // starts the same level again behind a fade

  void StartBattle();  // leaves the preparation; only the first call counts
  // For developers, from the preparation: fights at ten times the speed, and after two seconds starts the level anew.
  void StartPreWarmBattle();
  // Ends the battle from outside, as the pause screen does. Nothing happens once it is decided.
  void DebugEndBattle(bool win, bool isQuit);

  void SetAutomaticBattle(bool automatic);  // from OnStartBattle() on: each start switches it off, in the arena on
  bool IsAutomaticBattle() const { return mAutomaticBattle; }  // the player's choice, even if no step has applied it
  void TapField(engine::Vec2 screenPos);                       // the hero there casts, if he can

  // PauseGame() is the player's pause and stops everything; PauseGameAi() is a tutorial's and leaves the tutorial
  // running.
  void PauseGame() { SetPauses(true, mIsPauseAi); }
  void UnPauseGame() { SetPauses(false, mIsPauseAi); }
  void PauseGameAi() { SetPauses(mIsPauseGame, true); }
  void UnPauseGameAi() { SetPauses(mIsPauseGame, false); }
  bool IsPauseGame() const { return mIsPauseGame; }
  bool IsPaused() const { return mIsPauseGame || mIsPauseAi; }
  void YieldToCutscene();  // stops the simulation and hides interface and figures
  bool IsPlayingCutscene() const { return mIsPlayingCutscene; }
  bool PlayPrologue() const { return initData.TutorialId == data::ERId::TUTORIAL_LEARN_CASTING_HERO_SKILL; }

  // Plays a story dialogue with the world hidden, and ends when the screen is black after it. Ends at once if there is
  // no such dialogue.
  engine::Routine<> PlayDialog(int dialogId);
  // Leaves the result for whichever reason: closes the views, plays the closing dialogue and goes home. Without a login
  // the level begins again.
  void LeaveAfterResult();
  static void GoHome();  // does nothing if the scene is changing already

  void Created() override;
  void FixedUpdate() override;
  void Destroyed() override;
  ~BattleManager() override;

 private:
  // battle_manager.cpp: set-up, tear-down and the clock.
  void InitBattle();
  void DeinitBattle();
  void Listen();
  void StopListening();
  void SetPauses(bool game, bool ai);
  void CheckConnectionState();
  void OnStartFight();
  void OnStartSkillTime();
  void OnEndSkillTime();
  void ResumeInput();
  static void SetInput(ui::EInputOperatorHandlerKind kind);
  // Runs a stage as a routine, which a tear-down ends. When the stage fails, the player is told and led home.
  void Proceed(engine::Routine<> stage);
  engine::Routine<> Watch(engine::RoutineRef stage);
  void GiveUp();

  // battle_start.cpp
  engine::Routine<> StartInitBattle();
  engine::Routine<> StartBattlePreparation();
  engine::Routine<> LeavePreparation();
  engine::Routine<> StartBattleInner();
  void OnAfterLoadWave();
  void OnStartBattleInner();
  void PlayBattleMusic();

  // battle_end.cpp
  void OnDecided(battle::EBattleOutcome outcome, battle::EBattleEnd how);
  engine::Routine<> EndBattle(bool win, float waitTime, bool isQuit);
  engine::Routine<> LeaveAfterDialog(int dialogId);
  void CheckReplayHashes() const;

  template <class... P, class... A>
  void Tell(void (BattlePart::*hook)(P...), A&&... arguments) {
    for (const auto& part : std::vector(mParts)) Call(part, hook, arguments...);
  }
  template <class... P, class... A>
  static void Call(const engine::Ref<Component>& part, void (BattlePart::*hook)(P...), A&&... arguments) {
    if (part) engine::Guard("battle screen", [&] { (dynamic_cast<BattlePart&>(*part).*hook)(arguments...); });
  }
  void TellBackwards(void (BattlePart::*hook)());

  std::vector<engine::Ref<Component>> mParts;
  bool mIsInit = false;
  bool mIsPauseGame = false, mIsPauseAi = false, mIsPlayingCutscene = false;
  bool mAutomaticBattle = false;
  bool mStartAsked = false, mFadingToStart = false, mLeaving = false;
};

}  // namespace battlefield
