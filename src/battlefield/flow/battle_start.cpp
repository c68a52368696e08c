// The BattleManager from the start dialogue to the countdown.
#include "battle/core/battle_data.h"
#include "battle/run/battle_preparation.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/tutorial/battle_tutorial_helper.h"
#include "data/tables/BGM.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Sfx.h"
#include "data/tables/Tutorial.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/draw/camera.h"
#include "engine/widgets/input_lock.h"
#include "state/game_data.h"
#include "ui/ports/guide_port.h"
#include "ui/ports/hero_port.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"
#include "ui/widgets/screen_fade.h"

namespace battlefield {

using battle::BattleRun;
using engine::Await;
using engine::Callback;
using engine::Routine;
using ui::BGMManager;
using ui::EInputOperatorHandlerKind;
using ui::PlayerInputHandler;
using ui::ScreenFadeInOut;

namespace {

constexpr float StartHornDelay = 0.7f;  // seconds of battle steps
constexpr float StartFadeSpeed = 6;     // under a second each way, so that the countdown is seen

// While it lives, the main camera draws nothing.
class HiddenWorld {
 public:
  // mLayers takes its value through mCamera, so the members must stay in this order. Without a
  // main camera nothing is hidden or restored.
  HiddenWorld() : mCamera(engine::Camera::Main()), mLayers(mCamera ? std::exchange(mCamera->layers, 0) : 0) {}
  HiddenWorld(const HiddenWorld&) = delete;
  ~HiddenWorld() {
    if (mCamera) mCamera->layers = mLayers;
  }

 private:
  engine::Ref<engine::Camera> mCamera;
  std::uint32_t mLayers;
};

int MillisecondOfDevice() {
  // Yields 0 to 999, the seed when none is set. If a second had 10,000,000 ticks, 12,345,678 ticks
  // would give 1234 and then 234.
  return static_cast<int>(engine::Time::DeviceTicks() / (engine::Time::TicksPerSecond / 1000) % 1000);
}

bool IsUndecided() { return BattleRun::Outcome() == battle::EBattleOutcome::None; }

}  // namespace

Routine<> BattleManager::StartInitBattle() {
  // A replay goes straight to the countdown, without tutorial, dialogue, preparation or cut-scene.
  if (replay) {
    ScreenFadeInOut::Current().FadeOutDo(StartFadeSpeed, {}, {});
    co_return OnStartBattleInner();
  }
  tutorial = BattleTutorialHelper::CreateTutorial(initData.TutorialId);
  if (const auto script = tutorial) {
    co_await script->Prelude();
    script->OnStartInitBattle();
  }
  // Without a preparation the troops are loaded here, before the dialogue; otherwise
  // StartBattlePreparation() brings them in after it.
  if (initData.SkipBattlePreparation) {
    battle::BattlePreparation::LoadBattleWaveTroops();
    OnAfterLoadWave();
  }
  co_await PlayDialog(initData.StartBattleDialogId);
  if (initData.SkipBattlePreparation)
    co_await StartBattleInner();
  else
    co_await StartBattlePreparation();
}

Routine<> BattleManager::PlayDialog(int dialogId) {
  ui::GuidePort& guide = *ui::GuidePort::instance;
  if (dialogId < 1 || !guide.HasDialog(dialogId)) co_return;
  // Lives to the end of the routine, so the world stays hidden behind the hero's window too and
  // returns after StopDialog().
  const HiddenWorld hidden;
  PlayerInputHandler::Instance().isActive = false;
  const bool tellServer = state::GameData::IsLoaded() &&
                          (!tutorial || data::TutorialCsvData::IsSyncBattleDialogToServer(initData.TutorialId));
  // The callback shares the pair, so it can still write if it is called after this routine has
  // gone. The pair starts as {0, 0}, and hero 0 means that nobody joined.
  const auto joined = std::make_shared<std::pair<int, int>>();
  const Callback<int, int> note = engine::Unowned([joined](int hero, int pennants) { *joined = {hero, pennants}; });
  co_await Await<>([&](Callback<> finished) {
    guide.PlayDialog({.id = dialogId, .tellServer = tellServer, .startBlack = true, .heroJoined = note}, finished);
  });
  if (joined->first != 0)
    co_await Await<>(
        [&](Callback<> closed) { ui::HeroPort::instance->ShowNewHero(joined->first, joined->second, closed); });
  // The dialogue is stopped once the screen is black, so that its disappearance is not seen.
  co_await Await<>([](Callback<> black) { ScreenFadeInOut::Current().FadeInOutDo(black, {}); });
  guide.StopDialog();
}

void BattleManager::OnAfterLoadWave() {
  Tell(&BattlePart::OnAfterLoadWave);
  if (tutorial) tutorial->OnAfterLoadWave();
}

Routine<> BattleManager::StartBattlePreparation() {
  battle::BattlePreparation::Start();
  OnAfterLoadWave();
  SetInput(EInputOperatorHandlerKind::BattlePreparation);
  Tell(&BattlePart::OnBattlePreparationStart);
  if (tutorial) tutorial->OnStartBattlePreparationBeginCamera();

  co_await engine::Seconds(PreparationFlightDelay + PreparationFlightSeconds);
  // The start may have been asked for during the flight; going on would then unlock the input and
  // change the music in the middle of the fade.
  if (mStartAsked || !IsUndecided()) co_return;
  BGMManager::Instance().Play(data::ERId::BGM_BATTLE_PREPARATION);
  PlayerInputHandler::Instance().isActive = true;
  if (tutorial) tutorial->OnStartBattlePreparationEndCamera();
  Tell(&BattlePart::OnBattlePreparationStartEndCamera);
}

void BattleManager::StartBattle() {
  const battle::EBattleState state = battle::BattleData::BattleState;
  // The exchange stands last, so a refused call leaves mStartAsked alone, while a repeated one
  // finds it true and returns. The comparison relies on the order of EBattleState.
  if (!mIsInit || state > battle::EBattleState::Preparation || std::exchange(mStartAsked, true)) return;
  Proceed(LeavePreparation());
}

Routine<> BattleManager::LeavePreparation() {
  const engine::InputLock lock;
  // Read before the wait, so that the two hooks below come both or not at all; StartBattle() also
  // lets earlier states through.
  const bool prepared = battle::BattleData::BattleState == battle::EBattleState::Preparation;
  SetInput(EInputOperatorHandlerKind::None);  // ends a drag that is under way
  if (prepared) Tell(&BattlePart::OnBattlePreparationEnd);

  ScreenFadeInOut& fade = ScreenFadeInOut::Current();
  fade.fadeSpeed = StartFadeSpeed;
  mFadingToStart = true;
  co_await Await<>([&](Callback<> black) { fade.FadeBackDo(black); });
  mFadingToStart = false;
  if (prepared) Tell(&BattlePart::OnBattlePreparationHidden);
  // The battle may be decided while the screen darkens. The start is not awaited, and the screen
  // is cleared in either case.
  if (IsUndecided()) Proceed(StartBattleInner());
  fade.FadeClearDo({});
}

void BattleManager::StartPreWarmBattle() {
  if (!mIsInit || battle::BattleData::BattleState != battle::EBattleState::Preparation || mStartAsked)
    return engine::Log::Warning("Only a preparation can be warmed up");
  engine::Log::Info("Start PreWarm Battle");
  // Must come before Proceed(), or the start that it launches would be stopped as well.
  StopRoutines();
  SetInput(EInputOperatorHandlerKind::None);
  Tell(&BattlePart::OnBattlePreparationEnd);
  Tell(&BattlePart::OnBattlePreparationHidden);
  Proceed(StartBattleInner());
  BattleRun::speedX = 10;
  After(2, {this, [this] {
              Restart();
              engine::Log::Info("End PreWarm Battle");
            }});
}

void BattleManager::YieldToCutscene() {
  Tell(&BattlePart::OnStartPlayCutScene);
  SetInput(EInputOperatorHandlerKind::None);
  mIsPlayingCutscene = true;
}

Routine<> BattleManager::StartBattleInner() {
  // Set here as well, because a skipped preparation and a warm-up do not pass through
  // StartBattle().
  mStartAsked = true;
  // The first part with a cut-scene wins. A reference that has become empty is passed over before
  // the cast.
  const auto cinema = std::ranges::find_if(
      mParts, [](const auto& part) { return part && dynamic_cast<BattlePart&>(*part).HasCutscene(); });
  if (cinema != mParts.end()) {
    const engine::Ref<Component> player = *cinema;
    if (tutorial) tutorial->OnStartPlayCutScene();
    YieldToCutscene();
    BGMManager::Instance().Stop(0, -1);
    // The routine sleeps until the part calls `ended`; a part that never does so would keep the
    // fight from starting.
    co_await Await<>([&](Callback<> ended) { Call(player, &BattlePart::PlayCutscene, ended); });
    ScreenFadeInOut::Current().FadeOutDo({}, {});
    mIsPlayingCutscene = false;
    Tell(&BattlePart::OnEndPlayCutScene);
  }
  if (IsUndecided()) OnStartBattleInner();
}

void BattleManager::OnStartBattleInner() {
  battle::StartPaths paths;
  // The paths are gathered while the preparation's units still stand, before OnClearField() makes
  // the parts let go of them. A replay does not use them.
  Tell(&BattlePart::AddStartPaths, paths);
  Tell(&BattlePart::OnClearField);
  if (replay)
    BattleRun::StartReplay(replay->Replay);
  else
    BattleRun::StartBattle(seed.value_or(MillisecondOfDevice()), paths);
  DisablePlayerCastSkill = mAutomaticBattle = BattleRun::IsAutomaticBattle();

  ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_START, StartHornDelay);
  PlayBattleMusic();
  Tell(&BattlePart::OnStartBattle);
  if (tutorial) tutorial->OnStartBattleInner();
}

void BattleManager::PlayBattleMusic() {
  const int level = battle::startByHomeData.LevelId;
  const bool prologueBoss = tutorial && (initData.TutorialId == data::ERId::TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG ||
                                         initData.TutorialId == data::ERId::TUTORIAL_PROLOGUE_BOSS_BATTLE);
  // A level above 0 takes its music from the table, even for a prologue boss.
  BGMManager::Instance().Play(level > 0 ? data::MapLevelCsvData::BGM(level)
                                        : (prologueBoss ? data::ERId::BGM_PRO_BATTLE : data::ERId::BGM_BATTLE));
}

}  // namespace battlefield
