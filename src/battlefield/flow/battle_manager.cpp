/*
 * Opens and closes the simulation for a scene and drives it from FixedUpdate(). StartInit() sets
 * up the run, the subscriptions and the list of parts, then InitBattle() begins a fight;
 * DeinitBattle() undoes the fight alone, which lets Restart() keep the rest, while StartDeinit()
 * undoes both. Signals from the simulation are passed to the parts through Tell(). Longer stages
 * run through Proceed(), so that a failing one ends in GiveUp().
 */
#include "battlefield/flow/battle_manager.h"

#include "app/game_mgr.h"
#include "app/loading/scene_loading.h"
#include "app/services/reports.h"
#include "battle/core/battle_data.h"
#include "battle/run/skill_time.h"
#include "battle/units/hero.h"
#include "battlefield/stage.h"
#include "battlefield/tutorial/battle_tutorial.h"
#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "features/battle/enter_battle.h"
#include "net/game_client.h"
#include "state/game_data.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ports/home_port.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"
#include "ui/widgets/screen_fade.h"

namespace battlefield {

using battle::BattleData;
using battle::BattleRun;
using battle::SkillTime;
using data::Loc;
using ui::PlayerInputHandler;

COMPONENT(battlefield::BattleManager, engine::Component)

namespace {

// The manager whose battle the simulation holds.
const BattleManager* sSimulationOwner = nullptr;

class WayHomeFromBattle : public ui::HomePort {
  // Only a story battle returns to the world map, which then introduces the elite levels. After others, home does.
  void GoHome(bool eliteLevels) override {
    const bool toMap = battle::startByHomeData.LevelType() == battle::ELevelType::Story;
    features::endBattleData.ShowEliteLevels = eliteLevels && toMap;
    BattleManager::Instance().LeaveAfterResult();
  }
};

// A battle without a login has no clock of the server.
void EnsureClock() {
  using namespace engine;
  // The device's clock stands in, converted to whole seconds since the Unix epoch.
  if (!core::TimeClock::IsSync())
    core::TimeClock::SyncTime((Time::DeviceTicks() - Time::UnixEpochTicks) / Time::TicksPerSecond, 0);
}

// Runs during static initialisation and hands the app its callbacks. They look the manager up when
// called, as there may be none by then.
[[maybe_unused]] const bool appKnowsOfBattles = [] {
  app::GameMgr::isInBattle = [] { return BattleManager::Find() != nullptr; };
  app::FatalErrorMgr::battleStatus = [] { return battle::startByHomeData.ToString(); };
  app::GameLoadingManager::leavingBattle.Add([] {
    if (BattleManager* manager = BattleManager::Find()) manager->StartDeinit();
  });
  return true;
}();

}  // namespace

void BattleManager::Created() { ui::HomePort::instance = std::make_unique<WayHomeFromBattle>(); }

void BattleManager::Destroyed() {
  // Restores the default port only if ours is still installed; one set by someone else in the
  // meantime stays.
  if (dynamic_cast<WayHomeFromBattle*>(ui::HomePort::instance.get()))
    ui::HomePort::instance = std::make_unique<ui::HomePort>();
  // After StartDeinit() the flag is false and there is nothing left to undo.
  if (!mIsInit) return;
  // The scene goes under a running battle, as when the game restarts.
  StopListening();
  if (auto* input = PlayerInputHandler::Find()) {
    input->handler.reset();
    input->isActive = true;
  }
  if (auto* sounds = ui::SFXManager::Find()) sounds->ClearQueue();
}

// The battle is torn down here and not in Destroyed(): the views of a dying scene may read their units until they are
// gone.
BattleManager::~BattleManager() {
  // Without this test, a manager that dies late would tear down the simulation that a newer one
  // has set up.
  if (sSimulationOwner != this) return;
  sSimulationOwner = nullptr;
  BattleRun::Deinit();
}

void BattleManager::StartInit() {
  EnsureClock();
  ui::SFXManager::Instance().Init();
  if (replay)
    BattleRun::Init(replay->Replay.MapWidth, replay->Replay.MapHeight);
  else
    BattleRun::Init(initData);
  // Ownership is claimed after Init() has returned. If that throws, mIsInit stays false and the
  // destructor leaves the simulation alone.
  sSimulationOwner = this;
  mIsInit = true;
  DisablePlayerCastSkill = mAutomaticBattle = false;
  PlayerInputHandler::Instance().Init();
  Listen();

  // The list is built once per set-up and survives Restart(). It holds references that Call()
  // tests, so a part destroyed since is skipped.
  mParts.clear();
  for (Component* component : engine::Scenes::FindAll<Component>(true))
    if (dynamic_cast<BattlePart*>(component)) mParts.emplace_back(component);
  Tell(&BattlePart::OnInitMap);
  InitBattle();
}

void BattleManager::InitBattle() {
  features::endBattleData = {};
  BattleData::Init();
  // Taps stay off during the set-up; OnStartFight() turns them on.
  PlayerInputHandler::Instance().isActive = false;
  Tell(&BattlePart::OnInitBattle);
  Proceed(StartInitBattle());
}

void BattleManager::DeinitBattle() {
  // Routines and delayed calls end first, so that none of them goes on with a battle that is being
  // taken apart.
  StopRoutines();
  CancelCalls();
  SetPauses(false, false);
  mIsPlayingCutscene = mStartAsked = mLeaving = false;
  PlayerInputHandler::Instance().Deinit();
  // The member is emptied before Deinit() runs, while the local pointer keeps the script alive
  // until it returns.
  if (const auto script = std::exchange(tutorial, {})) engine::Guard("battle tutorial", [&] { script->Deinit(); });
  TellBackwards(&BattlePart::OnDeinitBattle);
  BattleRun::Restart();
  ui::SFXManager::Instance().ClearQueue();
  if (std::exchange(mFadingToStart, false)) ui::ScreenFadeInOut::Current().FadeClearDo({});
}

void BattleManager::StartDeinit() {
  // Clearing the flag first makes a second call return at once and stops FixedUpdate() from
  // stepping.
  if (!std::exchange(mIsInit, false)) return;
  StopListening();
  DeinitBattle();
  TellBackwards(&BattlePart::OnDeinitMap);
  BattleRun::Deinit();
  sSimulationOwner = nullptr;
  PlayerInputHandler::Instance().isActive = true;
}

void BattleManager::Restart() {
  // The fade of RestartLevel() calls this later, when the battle may already be gone.
  if (!mIsInit) return;
  DeinitBattle();
  InitBattle();
}

void BattleManager::RestartLevel() { ui::ScreenFadeInOut::Current().FadeInOutDo({this, &BattleManager::Restart}, {}); }

void BattleManager::TellBackwards(void (BattlePart::*hook)()) {
  // Parts are taken down in the reverse order of their set-up, from a copy, so a hook may change
  // the list.
  for (const auto& part : std::vector(mParts.rbegin(), mParts.rend())) Call(part, hook);
}

void BattleManager::Listen() {
  BattleRun::OnBattleStart.Listen(this, &BattleManager::OnStartFight);
  BattleRun::OnBattleEnd.Listen(this, &BattleManager::OnDecided);
  BattleRun::OnPlayerCastSkill.Listen(this, [this](battle::Unit& hero) { Tell(&BattlePart::OnPlayerCastSkill, hero); });
  SkillTime::OnStart.Listen(this, &BattleManager::OnStartSkillTime);
  SkillTime::OnJoin.Listen(this, [this](battle::Unit& hero) { Tell(&BattlePart::OnJoinSkillTime, hero); });
  SkillTime::OnEnd.Listen(this, &BattleManager::OnEndSkillTime);
}

void BattleManager::StopListening() {
  // Mirrors Listen(): a signal added there needs its line here.
  BattleRun::OnBattleStart.Remove(this);
  BattleRun::OnBattleEnd.Remove(this);
  BattleRun::OnPlayerCastSkill.Remove(this);
  SkillTime::OnStart.Remove(this);
  SkillTime::OnJoin.Remove(this);
  SkillTime::OnEnd.Remove(this);
}

// The inner Run() starts the stage; the outer one runs a second routine that waits for it and
// checks whether it failed.
void BattleManager::Proceed(engine::Routine<> stage) { Run(Watch(Run(std::move(stage)))); }

engine::Routine<> BattleManager::Watch(engine::RoutineRef stage) {
  co_await stage;
  if (stage.Failed()) GiveUp();
}

void BattleManager::GiveUp() {
  PauseGame();
  ui::SystemMsgBox::Force(Loc::Str(data::ERId::LOC_DATA_ABNORMAL), Loc::Str(data::ERId::LOC_OK), [] {
    if (state::GameData::IsLoaded()) GoHome();
  });
}

void BattleManager::GoHome() {
  if (!app::GameLoadingManager::IsLoading()) app::GameLoadingManager::LoadHomeAtBattle();
}

void BattleManager::FixedUpdate() {
  // The player's pause stops the tutorial too; the tutorial's own pause is tested after its
  // update, or it could never lift it.
  if (!mIsInit || mIsPauseGame) return;
  // A step of the tutorial may set up another battle, with another tutorial.
  if (const auto script = tutorial) engine::Guard("battle tutorial", [&] { script->Update(); });
  // The script may have torn the battle down or paused it, so the state is tested again.
  if (!mIsInit || IsPaused() || mIsPlayingCutscene) return;

  // One call may run no step or several. If the counter goes from 100 to 103, the sounds advance
  // three times and the parts hear OnStepped(3) once.
  const int before = BattleData::TotalFrameCount;
  BattleRun::FixedUpdate();
  const int steps = BattleData::TotalFrameCount - before;
  if (steps <= 0) return;
  for (int i = 0; i < steps; ++i) ui::SFXManager::Instance().GameUpdate();
  Tell(&BattlePart::OnStepped, steps);
  CheckConnectionState();
}

// A fight in the arena does not go on without a connection. One that is decided is still reported.
void BattleManager::CheckConnectionState() {
  // Relies on the order of the enum: states after Battle count as decided.
  if (!initData.UseServerPlayerData || BattleData::BattleState > battle::EBattleState::Battle) return;
  if (battle::startByHomeData.LevelType() != battle::ELevelType::Arena) return;
  if (net::GameClient::Instance().IsConnected()) return;
  StopRoutines();
  PauseGame();
  ui::BGMManager::Instance().Pause();
  if (std::exchange(mFadingToStart, false)) ui::ScreenFadeInOut::Current().FadeClearDo({});
  ui::ViewManager::ShowMsgBox(Loc::Str(data::ERId::LOC_ARENA_BATTLE_MISSING), GoHome).HideButtonClose();
}

void BattleManager::SetPauses(bool game, bool ai) {
  const bool wasPaused = IsPaused();
  mIsPauseGame = game;
  mIsPauseAi = ai;
  // Parts hear of a change in the combined state alone. Lifting the player's pause while the
  // tutorial's holds tells them nothing.
  if (IsPaused() != wasPaused) Tell(&BattlePart::OnPause, IsPaused());
}

void BattleManager::SetInput(ui::EInputOperatorHandlerKind kind) {
  engine::Guard("battle input", [&] { PlayerInputHandler::Instance().ChangeHandler(kind); });
}

void BattleManager::OnStartFight() {
  PlayerInputHandler::Instance().isActive = true;
  SetInput(ui::EInputOperatorHandlerKind::Battle);
  Tell(&BattlePart::OnStartFight);
  if (tutorial) tutorial->OnBattleStart();
}

void BattleManager::OnStartSkillTime() {
  // A skill time may start within 0.3 seconds of the last one's end; the resume still pending from
  // that would switch input on in the middle of it.
  Cancel({this, &BattleManager::ResumeInput});
  PlayerInputHandler::Instance().isActive = false;
  Tell(&BattlePart::OnStartSkillTime);
}

void BattleManager::OnEndSkillTime() {
  Tell(&BattlePart::OnEndSkillTime);
  After(SkillZoomSeconds, {this, &BattleManager::ResumeInput});
}

void BattleManager::ResumeInput() { PlayerInputHandler::Instance().isActive = true; }

void BattleManager::SetAutomaticBattle(bool automatic) {
  // While the battle runs by itself, TapField() ignores taps. Setting DisablePlayerCastSkill
  // separately is overwritten here.
  DisablePlayerCastSkill = mAutomaticBattle = automatic;
  BattleRun::SetAutomaticBattle(automatic);
}

void BattleManager::TapField(engine::Vec2 screenPos) {
  if (DisablePlayerCastSkill) return;
  if (const battle::Hero* hero = Stage::GetClickHero(screenPos)) BattleRun::OrderCast(*hero);
}

}  // namespace battlefield
