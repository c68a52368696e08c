// A battle scene without a login, from its set-up to its result.
#include "battle/battle_memory.h"
#include "battle/core/battle_object_manager.h"
#include "battle/presentation.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/skill_time.h"
#include "battle/units/hero.h"
#include "battlefield/flow/replay_file.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_pause.h"
#include "battlefield/results/view_battle_victory.h"
#include "data/tables/PlayModeAttackOn.h"
#include "engine/draw/camera.h"
#include "tests/battlefield/battle_test.h"
#include "ui/ports/guide_port.h"
#include "ui/ports/home_port.h"

namespace battlefield {
namespace {

using battle::BattleData;
using battle::BattleRun;
using testing::ElementsAre;
using ui::ViewManager;

// Writes down which stages of the battle screen it is told of.
struct StageDiary : engine::Component, BattlePart {
  // Hands out the lines and empties the diary, so each check sees only what came since the last
  // one.
  std::vector<std::string> Take() { return std::exchange(lines, {}); }
  void OnInitMap() override { lines.push_back("map"); }
  void OnInitBattle() override { lines.push_back("init"); }
  void OnAfterLoadWave() override { lines.push_back("troops"); }
  void OnBattlePreparationStart() override { lines.push_back("flight"); }
  void OnBattlePreparationStartEndCamera() override { lines.push_back("arrange"); }
  void OnBattlePreparationEnd() override { lines.push_back("fade"); }
  void OnBattlePreparationHidden() override { lines.push_back("black"); }
  void OnStartBattle() override { lines.push_back("countdown"); }
  void OnStartFight() override { lines.push_back("fight"); }
  void OnPause(bool paused) override { lines.push_back(paused ? "pause" : "go on"); }
  void OnEndBattle(battle::EBattleOutcome) override { lines.push_back("decided"); }
  void OnFinishBattle() override { lines.push_back("finished"); }
  void OnDeinitBattle() override { lines.push_back("deinit"); }
  std::vector<std::string> lines;
};

// Dialogues that end only when the test ends them.
struct HeldDialogs : ui::GuidePort {
  // Numbers from 100 upwards count as unknown dialogues.
  bool HasDialog(int id) override { return id < 100; }
  void PlayDialog(Dialog dialog, engine::Callback<> done) override {
    playing = dialog.id;
    finish = done;
  }
  // Only this sets playing back to 0; finishing a dialogue does not. A 0 after the end therefore
  // shows that the battle itself stopped it.
  void StopDialog() override { playing = 0; }
  int playing = 0;
  engine::Callback<> finish;
};

// Opens battles with a diary or with held dialogues, and waits for moments such as a hero being
// ready to cast.
class BattleFlow : public BattleTest {
 protected:
  // The guide port is global. It is given back only if HoldDialogs took it, since otherwise
  // mRealGuide is empty.
  ~BattleFlow() override {
    if (mRealGuide) ui::GuidePort::instance = std::move(mRealGuide);
  }
  // The diary is made after the scene is opened and before StartInit, so that it hears the first
  // stage as well. It belongs to the scene, so the reference is of no use once another scene is
  // loaded.
  StageDiary& OpenWithDiary(battle::BattleInitData input) {
    OpenScene().initData = std::move(input);
    StageDiary& diary = engine::Object::Make("diary").Add<StageDiary>();
    Manager().StartInit();
    return diary;
  }
  HeldDialogs& HoldDialogs() {
    mRealGuide = std::exchange(ui::GuidePort::instance, std::make_unique<HeldDialogs>());
    return static_cast<HeldDialogs&>(*ui::GuidePort::instance);
  }
  // Returns null while nobody can cast, which lets Until wait for it.
  static battle::Hero* ReadyHero() {
    for (battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::Side::Player))
      if (!hero->IsDead() && BattleRun::CanCastSkill(*hero)) return hero;
    return nullptr;
  }
  void CastWhenReady() {
    ASSERT_TRUE(Until(ReadyHero));
    // Asked for a second time without a step in between, so the hero found by Until is still
    // ready.
    BattleRun::OrderCast(*ReadyHero());
    ASSERT_TRUE(Until(battle::SkillTime::IsRunning));
  }
  static battle::BattleInitData SmallBattle() {
    return Offline("Map/BattleMap/101", "Map/PlayerData/tutorialPreparationPlayerData");
  }

 private:
  std::unique_ptr<ui::GuidePort> mRealGuide;
};

TEST_F(BattleFlow, TheSceneAloneFightsItsOfflineBattleAndBeginsAgain) {
  engine::Engine::Run(engine::Scenes::Load("battle_Field"));
  ASSERT_TRUE(Until(BattleManager::IsExist));
  // Set before the field is ready, so that the battle runs the same way every time.
  Manager().seed = Seed;
  AwaitField();
  // The initializer has done its work and must not stay in the scene.
  EXPECT_FALSE(engine::Scenes::Find("SceneInitializer"));
  StartFight();
  Manager().SetAutomaticBattle(true);
  ASSERT_TRUE(FightToDecision());
  ASSERT_TRUE(Shown<ViewBattleVictory>());
  Tap("buttonOK");
  EXPECT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
}

TEST_F(BattleFlow, EachStageComesOnceHoweverOftenItIsAskedFor) {
  StageDiary& diary = OpenWithDiary(SmallBattle());
  AwaitField();
  EXPECT_THAT(diary.Take(), ElementsAre("map", "init", "troops", "flight", "arrange"));
  // Asks for the start before StartFight does; the diary must still show each stage once.
  Manager().StartBattle();
  EXPECT_TRUE(engine::InputLock::Locked()) << "nobody is taken off while the screen fades";
  StartFight();
  EXPECT_THAT(diary.Take(), ElementsAre("fade", "black", "countdown", "fight"));

  // Two opposite decisions in a row. Only the first, a victory, may count, so the diary holds a
  // single "decided".
  Manager().DebugEndBattle(true, false);
  Manager().DebugEndBattle(false, true);
  ASSERT_TRUE(Shown<ViewBattleVictory>()) << "the first result stands";
  EXPECT_FALSE(ViewManager::GetView<ViewBattleLose>());
  EXPECT_THAT(diary.Take(), ElementsAre("decided", "finished"));
}

TEST_F(BattleFlow, AfterAWarmUpTheLevelBeginsAnew) {
  StageDiary& diary = OpenWithDiary(SmallBattle());
  AwaitField();
  // Throws away the stages of the opening, which another test checks.
  diary.Take();
  Manager().StartPreWarmBattle();
  // All three stages come within the call itself, without a step in between. The warm-up then runs
  // at ten times the speed and leads back to the preparation, where the speed must be 1 again.
  EXPECT_THAT(diary.Take(), ElementsAre("fade", "black", "countdown"));
  EXPECT_EQ(BattleRun::speedX, 10);
  ASSERT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
  AwaitField();
  EXPECT_EQ(BattleRun::speedX, 1);
  StartFight();
}

TEST_F(BattleFlow, DialoguesHideTheWorldAndHoldTheBattle) {
  HeldDialogs& dialogs = HoldDialogs();
  battle::BattleInitData input = SmallBattle();
  // Leaves out the flight and the arranging, so the first dialogue comes right after the troops.
  input.SkipBattlePreparation = true;
  input.StartBattleDialogId = 1;
  input.BeforeLoseDialogId = 2;
  StageDiary& diary = OpenWithDiary(input);
  Pass(3);
  EXPECT_THAT(diary.Take(), ElementsAre("map", "init", "troops"));
  // With no layer left the camera draws nothing of the world while the dialogue is open.
  EXPECT_EQ(engine::Camera::Main()->layers, 0u);
  dialogs.finish();
  ASSERT_TRUE(Until([] { return State() == EBattleState::Battle; }));
  EXPECT_NE(engine::Camera::Main()->layers, 0u);

  Manager().DebugEndBattle(false, false);
  // The defeat is decided, but the result waits: the game is paused for dialogue 2, and only its
  // end brings up the losing screen.
  ASSERT_TRUE(Until([&] { return dialogs.playing == 2; }));
  EXPECT_TRUE(Manager().IsPauseGame());
  dialogs.finish();
  EXPECT_TRUE(Shown<ViewBattleLose>());
  EXPECT_EQ(dialogs.playing, 0);

  // HasDialog refuses 999, so the restart goes straight on to PreBattle without waiting for
  // finish.
  Manager().initData.StartBattleDialogId = 999;
  Manager().Restart();
  EXPECT_EQ(State(), EBattleState::PreBattle) << "an unknown dialogue holds nothing up";
}

// The map introduces them to whoever returns to it. After a drill, that is left to the home base.
TEST_F(BattleFlow, OnlyAStoryBattleReturnsToTheNewEliteLevels) {
  OpenWithDiary(SmallBattle());
  // Taken from the table, so that the test follows the data when the drill gets other levels.
  const int drill = data::PlayModeAttackOnCsvData::At(data::ERId::ATTACKON_GOLD).MapLevel1.at(0);
  for (const auto& [level, isStory] : {std::pair{101, true}, {drill, false}}) {
    battle::startByHomeData.LevelId = level;
    ui::HomePort::instance->GoHome(true);
    EXPECT_EQ(features::endBattleData.ShowEliteLevels, isStory) << level;
  }
}

TEST_F(BattleFlow, ThePauseScreenStopsTheClockAndCanQuit) {
  StageDiary& diary = OpenWithDiary(SmallBattle());
  StartFight();
  diary.Take();
  // Two pauses lie on top of each other, that of the tutorial and that of the screen. Closing the
  // screen lifts only its own, so the frame count stays the same over ten steps.
  Manager().PauseGameAi();
  ViewManager::Show<ViewBattlePause>();
  Step();
  const int frame = BattleData::BattleFrameCount;
  Tap("ViewBattlePause/card/grid/buttonClose");
  Steps(10);
  EXPECT_EQ(BattleData::BattleFrameCount, frame) << "the tutorial's pause outlasts the player's";
  Manager().UnPauseGameAi();
  // The stages hear of one pause and one resumption, although two pauses overlapped.
  EXPECT_THAT(diary.Take(), ElementsAre("pause", "go on"));

  ViewManager::Show<ViewBattlePause>();
  Step();
  // Quitting counts as a defeat, and from there the battle can be begun again.
  Tap("btnQuit");
  ASSERT_TRUE(Shown<ViewBattleLose>());
  Tap("buttonBattleAgain");
  EXPECT_TRUE(Until([] { return State() == EBattleState::Preparation; }));
}

TEST_F(BattleFlow, ATapOnAReadyHeroCastsUnlessTheBattleIsAutomatic) {
  OpenOffline();
  StartFight();
  ASSERT_TRUE(Until(ReadyHero));
  Pass(1);  // the camera comes to rest
  // Looks the hero up at each tap, because he moves and another may be ready by then. The tap aims
  // 2 above the ground, at his body.
  const auto tapHero = [&] {
    const battle::FVector2 at = ReadyHero()->MapPos();
    Touch(engine::Camera::Main()->WorldToScreen({at.X.ToFloat(), 2, at.Y.ToFloat()}));
    Steps(1);
  };
  Manager().DisablePlayerCastSkill = true;
  tapHero();
  EXPECT_FALSE(battle::SkillTime::IsRunning());
  // Taking the battle off automatic also lets the player cast again, which the flag above had
  // forbidden.
  Manager().SetAutomaticBattle(false);
  tapHero();
  ASSERT_TRUE(battle::SkillTime::IsRunning());
  // Input is off for the length of the cut-in and comes back when it ends.
  EXPECT_FALSE(ui::PlayerInputHandler::Instance().isActive);
  EXPECT_TRUE(Until([] { return ui::PlayerInputHandler::Instance().isActive; }));
  EXPECT_FALSE(battle::SkillTime::IsRunning());
}

// Fights a battle on the full screen, then repeats its recording without any views. Equal hashes
// show that neither the views nor the speed of play changes the outcome of a step.
TEST_F(BattleFlow, ViewsAndSpeedLeaveTheHashesAlone) {
  for (const int speed : {1, 2}) {
    OpenOffline();
    StartFight();
    BattleRun::speedX = speed;
    CastWhenReady();
    Manager().SetAutomaticBattle(true);
    ASSERT_TRUE(FightToDecision());
    const battle::BattleRecording seen = BattleRun::Recording();
    // A battle that ended after a few steps would prove little.
    ASSERT_GT(seen.StepHashes.size(), 300u);

    // Takes the whole screen away, so that the repetition runs the bare battle.
    engine::Engine::Reset();
    ASSERT_FALSE(battle::Presentation::current);
    BattleRun::Init(Offline());
    const auto difference = battle::CheckReplay(seen);
    // The message is built only when the check fails, so difference is set wherever it is read.
    EXPECT_FALSE(difference) << "speed " << speed << ", step " << difference->Step;
    BattleRun::Deinit();
  }
}

// A replay that differs from its file logs an error.
TEST_F(BattleFlow, ASavedBattleIsReplayedOnItsOwnMapAndNeverReported) {
  battle::startByHomeData = {.LevelId = 101};
  Open(SmallBattle());
  StartFight();
  CastWhenReady();
  ASSERT_TRUE(FightToDecision());
  const int steps = BattleData::BattleFrameCount;
  SaveReplay(folder / "replay.json");

  // The level is cleared, so the replay must find its map in the file and not in what is left from
  // the battle before.
  battle::startByHomeData = {};
  BattleSceneInitializer::Replay = LoadReplay(folder / "replay.json");
  engine::Engine::Run(engine::Scenes::Load("battle_Field"));
  ASSERT_TRUE(Until([] { return State() == EBattleState::Battle; }));
  EXPECT_FALSE(BattleGUIManager::Instance().battleHud->ButtonAutoBattle->Running()) << "the fight is decided";
  auto& pause = ui::ViewManager::Show<ViewBattlePause>();
  Pass(1);
  // A replay can be paused but not quit.
  EXPECT_FALSE(pause.btnQuit->Running());
  pause.Close();
  ASSERT_TRUE(FightToDecision());
  // The same number of steps to the decision shows that the replay ran the same battle.
  EXPECT_EQ(BattleData::BattleFrameCount, steps);
  EXPECT_TRUE(Shown<ViewBattleVictory>());
}

// Breaks battles off at seven stages in four ways. Seven and four have no common divisor, so each
// pairing comes up within 28 rounds, and fifty cover them all.
TEST_F(BattleFlow, FiftyBattlesBrokenOffAtEveryStageLeaveNothingBehind) {
  const std::function<void()> stages[] = {
      [&] { Steps(3); },
      [&] { AwaitField(); },
      [&] { Manager().StartBattle(); },
      [&] {
        Manager().StartBattle();
        Until([] { return State() == EBattleState::PreBattle; });
      },
      [&] {
        StartFight();
        CastWhenReady();
      },
      [&] {
        StartFight();
        Steps(120);
        Manager().PauseGame();
      },
      [&] {
        Manager().DebugEndBattle(true, false);
        Shown<ViewBattleVictory>();
        ViewManager::CloseAll();
      },
  };
  const std::function<void()> endings[] = {
      [&] { Manager().Restart(); },
      [&] {
        Manager().StartDeinit();
        Manager().StartInit();
      },
      [&] {
        Manager().StartDeinit();
        OpenWithDiary(SmallBattle());
      },
      [&] { OpenWithDiary(SmallBattle()); },  // a restart of the game replaces the scene at once
  };
  // Leaves for a scene without a battle and counts the objects that are still there, hidden ones
  // included.
  const auto leave = [&] {
    engine::Engine::Run(engine::Scenes::Load("Loading"));
    Steps(2);
    int objects = 0;
    for (const engine::Object* root : engine::Scenes::Roots()) root->Visit([&](auto&) { ++objects; }, true);
    return objects;
  };

  OpenWithDiary(SmallBattle());
  StartFight();
  // Measured after one battle and not before it, so that whatever the first battle leaves loaded
  // for good does not count as a leak.
  const int keptObjects = leave();
  OpenWithDiary(SmallBattle());
  for (int i = 0; i < 50; ++i) {
    SCOPED_TRACE(i);
    stages[i % std::size(stages)]();
    endings[i % std::size(endings)]();
    Step();
    // Whatever the stage and the ending were, one step later a new preparation has begun and no
    // earlier pause is left.
    ASSERT_EQ(State(), EBattleState::Preparation);
    ASSERT_FALSE(Manager().IsPaused());
    // The next round starts only when input is free again; a lock that is never released fails
    // here.
    ASSERT_TRUE(Until([] { return !engine::InputLock::Locked(); }));
  }
  EXPECT_EQ(leave(), keptObjects);
  EXPECT_FALSE(BattleRun::IsInit());
  EXPECT_FALSE(battle::Presentation::current);
  // All memory of the battle must be given back, not merely be ready for the next battle.
  EXPECT_EQ(battle::BattleMemory::BytesInUse(), 0u);
  EXPECT_TRUE(ui::PlayerInputHandler::Instance().isActive);

  // These events are static and outlive the scene. A listener left behind would be called in the
  // next battle although its owner is gone.
  EXPECT_TRUE(BattleRun::OnBattleStart.Empty());
  EXPECT_TRUE(BattleRun::OnBattleEnd.Empty());
  EXPECT_TRUE(BattleRun::OnHeroKill.Empty());
  EXPECT_TRUE(BattleRun::OnPlayerCastSkill.Empty());
  EXPECT_TRUE(battle::SkillTime::OnStart.Empty());
  EXPECT_TRUE(battle::SkillTime::OnJoin.Empty());
  EXPECT_TRUE(battle::SkillTime::OnEnd.Empty());
  EXPECT_TRUE(battle::BattlePreparation::OnGroupAdded.Empty());
  EXPECT_TRUE(battle::BattlePreparation::OnGroupRemoved.Empty());
  EXPECT_TRUE(battle::BattleObjectManager::OnCreateUnitEvent.Empty());
  EXPECT_TRUE(battle::BattleObjectManager::OnBatlteObjectDeadEvent.Empty());
  EXPECT_TRUE(battle::BattleObjectManager::OnBattleObjectMadeDamageEvent.Empty());
}

}  // namespace
}  // namespace battlefield
