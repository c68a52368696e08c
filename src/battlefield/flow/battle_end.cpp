// The BattleManager from the decision to the way home.
#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/run/skill_time.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/results/end_calls.h"
#include "battlefield/tutorial/battle_tutorial.h"
#include "engine/base/log.h"
#include "state/game_data.h"
#include "ui/ports/guide_port.h"
#include "ui/sound/bgm_manager.h"
#include "ui/view_manager.h"

namespace battlefield {

using battle::BattleRun;
using battle::EBattleEnd;
using battle::EBattleOutcome;
using engine::Routine;
using engine::Seconds;

namespace {

// Seconds for which the units go on before the battle is rated.
constexpr float AfterDecision = 2.5f, AfterEndFromOutside = 0.1f, AfterEndDialog = 1;

}  // namespace

void BattleManager::DebugEndBattle(bool win, bool isQuit) {
  BattleRun::EndBattle(win ? EBattleOutcome::Won : EBattleOutcome::Lost,
                       isQuit ? EBattleEnd::Quit : EBattleEnd::FromOutside);
}

// An undecided battle goes to the error message and has no result; the others continue in
// EndBattle() as a watched routine.
void BattleManager::OnDecided(EBattleOutcome outcome, EBattleEnd how) {
  ui::BGMManager::Instance().Stop();
  SetInput(ui::EInputOperatorHandlerKind::None);
  Tell(&BattlePart::OnEndBattle, outcome);
  if (outcome == EBattleOutcome::Undecided) return GiveUp();
  const float wait = how == EBattleEnd::OnField ? AfterDecision : AfterEndFromOutside;
  Proceed(EndBattle(outcome == EBattleOutcome::Won, wait, how == EBattleEnd::Quit));
}

Routine<> BattleManager::EndBattle(bool win, float waitTime, bool isQuit) {
  const int dialog = win ? initData.BeforeWinDialogId : initData.BeforeLoseDialogId;
  // The dialogue replaces the caller's wait: 2.5 seconds pass before it and 1 second after it,
  // however the battle ended.
  if (dialog > 0 && ui::GuidePort::instance->HasDialog(dialog)) {
    co_await Seconds(AfterDecision);
    PauseGame();
    co_await PlayDialog(dialog);
    UnPauseGame();
    ResumeInput();
    waitTime = AfterEndDialog;
  }
  co_await Seconds(waitTime);
  // Standing still in a skill time would leave the field dark behind the result. But a simulation that its errors
  // have stopped never ends its skill time.
  const auto hasStopped = [] { return battle::BattleData::BattleState == battle::EBattleState::EndBattle; };
  // A pause also ends this wait, because FixedUpdate() does not step the simulation while paused
  // and the skill time could not run out.
  co_await engine::Until([&] { return !battle::SkillTime::IsRunning() || IsPaused() || hasStopped(); });
  BattleRun::Finish();
  Tell(&BattlePart::OnFinishBattle);
  // A replay that was quit has played fewer steps than were recorded and would be logged as a
  // difference.
  if (replay && !isQuit) CheckReplayHashes();

  const BattleSummary summary = BattleSummary::OfField(win, isQuit);
  // Reporting takes over the rest of the ending: neither the tutorial nor the result call below
  // runs after it.
  if (initData.UploadBattleResult && !replay) co_return co_await ReportBattle(summary);
  // Read before the script runs, since setting up the next battle may change initData.
  const bool skipScreens = initData.SkipBattleEndGUI;
  // The local copy keeps the script alive even if its EndBattle() replaces the manager's tutorial.
  if (const auto script = tutorial)
    script->EndBattle(win);  // it may set up the next battle
  else if (skipScreens && state::GameData::IsLoaded())
    GoHome();
  if (!skipScreens) ShowUnreportedResult(summary);
}

void BattleManager::CheckReplayHashes() const {
  const std::vector<std::uint64_t> played = BattleRun::Recording().StepHashes;
  // The comparison stops at the shorter list. With 3 hashes recorded and 2 equal ones played, it
  // stops at index 2 and reports that step; steps played beyond the recording are not compared.
  const auto [recorded, _] = std::ranges::mismatch(replay->StepHashes, played);
  if (recorded != replay->StepHashes.end())
    engine::Log::Error("{}", replay->DescribeDifference(int(recorded - replay->StepHashes.begin())));
  else if (!replay->StepHashes.empty())
    engine::Log::Info("The replay repeats all {} steps of its original", replay->StepHashes.size());
}

void BattleManager::LeaveAfterResult() {
  // Closing views or repeated taps may ask again; the flag lets one request through until
  // DeinitBattle() resets it.
  if (std::exchange(mLeaving, true)) return;
  for (ui::View* view : ui::ViewManager::GetAllViews()) view->Close();
  if (!state::GameData::IsLoaded()) return RestartLevel();
  // Every outcome other than Won takes the dialogue for a defeat.
  const bool won = BattleRun::Outcome() == EBattleOutcome::Won;
  Proceed(LeaveAfterDialog(won ? initData.AfterWinDialogId : initData.AfterLoseDialogId));
}

Routine<> BattleManager::LeaveAfterDialog(int dialogId) {
  co_await PlayDialog(dialogId);
  GoHome();
}

}  // namespace battlefield
