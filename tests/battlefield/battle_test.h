// The battle screen without a window, with the local server behind it.
//
//   TEST_F(BattleTest, Example) {
//     OpenOffline("Map/BattleMap/110");   // or LogIn(), then Enter({.LevelId = 101})
//     StartFight();
//     Steps(100);
//     Picture("dragon");                  // battle_dragon.png in the folder for temporary files
//   }
#pragma once
#include "app/loading/scene_loading.h"
#include "battle/core/battle_data.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/flow/battle_scene_initializer.h"
#include "engine/device/input.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "features/battle/enter_battle.h"
#include "tests/features/feature_test.h"
#include "ui/view_manager.h"

namespace battlefield {

class BattleTest : public features::FeatureTest {
 protected:
  using EBattleState = battle::EBattleState;
  static constexpr int Seed = 7;  // of every fight

  BattleTest() {
    data::CsvManager::Init();
    state::GameData::Init();
    battle::startByHomeData = {};
    engine::Input::ReleaseAll();
  }
  ~BattleTest() override {
    engine::Engine::Reset();
    state::GameData::Init();
    battle::startByHomeData = {};
    if (!mHasWindow) return;
    engine::Renderer::Stop();
    engine::Window::Close();
    engine::Templates::Forget();  // their textures have gone with the window
    engine::Renderer::everyFrame = true;
  }

  static BattleManager& Manager() { return BattleManager::Instance(); }
  static EBattleState State() { return battle::BattleData::BattleState; }
  static battle::BattleInitData Offline(const std::string& map = "Map/BattleMap/201",
                                        const std::string& player = "Map/PlayerData/tutorialSwapHeroPlayerData") {
    return {.BattleMapFile = battle::BattleFile::Load(map), .PlayerDataFile = battle::BattleFile::Load(player)};
  }

  // The scene with its scripts and interface, but no battle yet.
  BattleManager& OpenScene(const std::string& scene = "battle_Field") {
    engine::Engine::Run(engine::Scenes::Load(scene));
    Step();
    BattleManager& manager = engine::Scenes::FindFirst<BattleSceneInitializer>()->MakeManager();
    manager.seed = Seed;
    return manager;
  }
  // These three end when the player may arrange his troops, or else when the countdown has begun.
  void Open(battle::BattleInitData input, const std::string& scene = "battle_Field") {
    OpenScene(scene).initData = std::move(input);
    Manager().StartInit();
    AwaitField();
  }
  template <class... Paths>
  void OpenOffline(const Paths&... mapAndPlayer) {
    Open(Offline(mapAndPlayer...));
  }
  // From home, through the loading overlay. It sends no start call.
  void Enter(const battle::StartByHomeData& start) {
    features::EnterBattle(start);
    ASSERT_TRUE(Until([] { return !app::GameLoadingManager::IsLoading(); }));
    Manager().seed = Seed;
    AwaitField();
  }
  void AwaitField() {
    const auto ready = [] { return ui::PlayerInputHandler::Instance().isActive && State() != EBattleState::None; };
    ASSERT_TRUE(Until([&] { return ready() || State() > EBattleState::Preparation; }));
  }

  // A new player who has all tutorials behind him.
  void LogIn() {
    server->game.newPlayersAreHome = true;
    GoHome();
  }
  bool ComesHome() {
    return Until([] { return engine::Scenes::Current() == "Home" && !app::GameLoadingManager::IsLoading(); });
  }

  // From the preparation to the end of the countdown.
  void StartFight() {
    Manager().StartBattle();
    ASSERT_TRUE(Until([] { return State() == EBattleState::Battle; }));
  }
  void Steps(int beats) {
    for (int i = 0; i < beats; ++i) Step(0.04f);
  }
  // False when the fight is still open after five minutes.
  bool FightToDecision() {
    for (int frame = 0; frame < 1500 && State() == EBattleState::Battle; ++frame) Step(0.2f);
    return State() > EBattleState::Battle;
  }
  // Waits for a view of that class; null when none comes.
  template <class View>
  View* Shown() {
    Until([] { return ui::ViewManager::GetView<View>() != nullptr; });
    return ui::ViewManager::GetView<View>();
  }
  // A finger at a screen point, counted from the lower left.
  void Touch(engine::Vec2 at) {
    using Kind = engine::InputEvent::Kind;
    for (const Kind kind : {Kind::Press, Kind::Release}) {
      engine::Input::Send({.kind = kind, .touch = engine::Touch::MouseLeft, .position = at});
      Step();
    }
  }

  // The first one opens a window in memory. Each takes a frame.
  void Picture(const std::string& name) {
    if (!std::exchange(mHasWindow, true)) {
      ASSERT_TRUE(engine::Window::Open({.headless = true}));
      engine::Renderer::Start();
      engine::Renderer::everyFrame = false;
    }
    Step();
    EXPECT_TRUE(engine::Renderer::Screenshot(testing::TempDir() + "battle_" + name + ".png")) << name;
  }

 private:
  bool mHasWindow = false;
};

}  // namespace battlefield
