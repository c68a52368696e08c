// The home base by itself: blank views stand in for the screens that it opens, and a test plays the story's part.
#pragma once
#include "app/loading/scene_loading.h"
#include "features/battle/enter_battle.h"
#include "features/home/home_manager.h"
#include "features/home/hud/home_hud.h"
#include "proto/player.sproto.h"
#include "tests/features/feature_test.h"
#include "tests/state/snapshot.h"
#include "ui/input/player_input_handler.h"
#include "ui/ports/guide_port.h"

namespace features {

class ScriptedGuide : public ui::GuidePort {
 public:
  std::vector<std::string> started;  // classes of tutorials
  bool showing = false;
  std::function<void(Dialog, engine::Callback<>)> play;  // without it there are no dialogues

  bool HasTutorial(int) override { return true; }
  engine::Object* MakeTutorial(std::string_view className) override {
    started.emplace_back(className);
    return &engine::Object::Make("Tutorial");
  }
  bool IsTutorialShowing() override { return showing; }
  bool HasDialog(int) override { return bool(play); }
  void PlayDialog(Dialog dialog, engine::Callback<> finished) override { play(dialog, finished); }
};

class HomeTest : public FeatureTest {
 protected:
  HomeTest() { guide = &Replace<ScriptedGuide>(ui::GuidePort::instance); }
  ~HomeTest() override {
    for (const auto& undo : mUndo) undo();
    battle::startByHomeData = {};
  }

  static HomeHUD& Hud() { return HomeHUD::Instance(); }
  static Building& BuildingOf(Building::Type kind) { return *HomeManager::Instance().GetBuilding(kind); }
  static bool BaseIsLive() { return ui::PlayerInputHandler::Instance().isActive && Hud().sceneHUDRoot->Active(); }

  template <class Own, class Port>
  Own& Replace(std::unique_ptr<Port>& port) {
    mUndo.push_back([&port, real = port.release()] { port.reset(real); });
    port = std::make_unique<Own>();
    return static_cast<Own&>(*port);
  }

  // A blank view opens instead of that screen, and `opened` notes the name. The result holds what it was asked last.
  template <class Asked>
  std::shared_ptr<Asked> Blank(const std::string& name) {
    mUndo.push_back([real = Screens::ProviderOf<Asked>()] { Screens::Provide<Asked>(real); });
    const auto last = std::make_shared<Asked>();
    Screens::Provide<Asked>([=, this](const Asked& asked) {
      *last = asked;
      opened.push_back(name);
      engine::Object& object = engine::Object::Make(name);
      object.Add<engine::Widget>();
      object.Add<engine::PlayTween>();
      return &object.Add<ui::View>();
    });
    return last;
  }
  std::vector<std::string> TakeOpened() {
    Pass(0.5f);
    return std::exchange(opened, {});
  }

  // The client forgets the player and knows only this of him; the server is not told. The record stays the state's own.
  static state::wire::RecordInfo& Become(int level, const std::vector<int>& levelsWon = {}) {
    state::wire::Player player = state::Snapshot();
    player.level = level;
    player.seqNum = state::GameData::SeqNum();
    player.recordInfo->showedChapter = state::GameData::MAX_CHAPTER;
    for (const int id : levelsWon) player.levels.push_back(proto::Make(state::wire::Level{.id = id, .str = 3}));
    state::GameData::Update(player, core::TimeUtility::ToServerTime(core::TimeClock::Now()), 0, {}, false);
    return *player.recordInfo;
  }

  // Loads the scene anew, as the end of a battle does.
  void ComeHome(const battle::StartByHomeData& from = {}) {
    battle::startByHomeData = from;
    const engine::Ref<HomeHUD> before = HomeHUD::Find();
    engine::Engine::Run(engine::Scenes::Load("Home"));
    ASSERT_TRUE(Until([&] { return !before && HomeHUD::Find(); }));
    Pass(1);
  }

  ScriptedGuide* guide = nullptr;
  std::vector<std::string> opened;

 private:
  std::vector<std::function<void()>> mUndo;
};

}  // namespace features
