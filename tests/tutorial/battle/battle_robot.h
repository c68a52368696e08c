// A player who does what the lessons of a battle ask for, by touches. With the variable TUTORIAL_PICTURES set to a
// folder, a picture goes there before each touch, at the size that TUTORIAL_SHAPE names, as "1024x768".
#pragma once
#include <fstream>
#include <nlohmann/json.hpp>

#include "battle/core/battle_object_manager.h"
#include "battle/units/hero.h"
#include "core/save_store.h"
#include "data/tables/Tutorial.h"
#include "engine/run/places.h"
#include "engine/run/script.h"
#include "engine/widgets/interface.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "proto/tutorial.sproto.h"
#include "tests/battlefield/battle_test.h"
#include "tests/tutorial/shapes.h"
#include "tutorial/battle/guided_battle.h"
#include "tutorial/dialogue/dialog_system.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/roots.h"

namespace tutorial {

class BattleRobot : public battlefield::BattleTest {
 protected:
  using Vec2 = engine::Vec2;
  enum class Mishap { None, Refused, Dropped };

  BattleRobot() {
    core::VellSave::ClearAllSave({});
    if (!mPictures) return;
    engine::WindowOptions window{.headless = true};
    if (const char* shape = std::getenv("TUTORIAL_SHAPE")) std::sscanf(shape, "%dx%d", &window.width, &window.height);
    engine::Window::Open(window);
    engine::Renderer::Start();
    engine::Renderer::everyFrame = false;
  }
  ~BattleRobot() override {
    if (!mPictures) return;
    engine::Engine::Reset();
    engine::Renderer::Stop();
    engine::Window::Close();
    engine::Templates::Forget();
    engine::Renderer::everyFrame = true;
  }

  // Opens the battle of a tutorial without a login.
  void SetUpLesson(int id, int startDialog = -1) {
    const bool bossField = id <= data::ERId::TUTORIAL_PROLOGUE_BOSS_BATTLE;
    OpenScene(bossField ? "battle_Boss" : "battle_Field").initData =
        battlefield::BattleTutorialHelper::CreateBattleInitData(id);
    if (startDialog >= 0) Manager().initData.StartBattleDialogId = startDialog;
    Manager().StartInit();
  }
  // A veteran who has seen all tutorials but these; one of the guided start means all from there on.
  void LogInWithout(std::vector<int> unseen) {
    auto player = nlohmann::ordered_json::parse(std::ifstream("tests/scripts/players/veteran.json"));
    const bool guided = unseen.front() < data::ERId::TUTORIAL_END_POINT;
    player["tutorialsDone"] = nlohmann::ordered_json::array();
    for (const auto& [id, row] : data::TutorialCsvData::Data)
      if (guided ? id < unseen.front() : std::ranges::count(unseen, id) == 0) player["tutorialsDone"].push_back(id);
    std::ofstream(folder / "robot.json") << player;
    const std::string account = server->AddPlayer(folder / "robot.json");
    GoToForm();
    Type("inputAccountId", account);
    Tap("ViewLogin/card/buttonLogin");
    ASSERT_TRUE(Until(app::GameLoadingManager::IsLoading));
    ASSERT_TRUE(Until([] { return !app::GameLoadingManager::IsLoading(); }));
  }
  void EnterLevel(int level) {
    engine::Script::PlayText(fmt::format("enter level {}", level), "robot");
    ASSERT_TRUE(Until([] { return battlefield::BattleManager::IsExist() && !app::GameLoadingManager::IsLoading(); }));
  }

  // What happens to the next so many completions.
  void Spoil(Mishap mishap, int completions) {
    mSpoiled = mishap == Mishap::None ? 0 : completions;
    net::GameClient::Instance().OnSendEvent.Add(&mListener, [this, mishap](uint32_t, proto::RecordRef request) {
      if (&request.type != &state::wire::CompleteTutorial::request::Type || mSpoiled-- <= 0) return;
      if (mishap == Mishap::Refused) server->game.faults.error = net::SERVER_ERROR;
      if (mishap == Mishap::Dropped) server->game.faults.in = 0;
      mFaultEnds = engine::Time::now + 1;
    });
  }

  // False when `done` does not hold after that many seconds.
  bool PlayUntil(const std::function<bool()>& done, float seconds = 40) {
    for (const double end = engine::Time::now + seconds; !done() && engine::Time::now < end; Step(0.08f)) {
      if (engine::Time::now > mFaultEnds) server->game.faults = {};
      Act();
    }
    return done();
  }
  static bool IsAtHome() { return engine::Scenes::Current() == "Home"; }
  static bool IsFighting() { return State() == EBattleState::Battle; }
  static bool IsInSecondBattle() { return Manager().initData.TutorialId == 2; }

  void Stroke(const std::vector<Vec2>& points) {
    using Kind = engine::InputEvent::Kind;
    engine::Input::Send({.kind = Kind::Press, .position = points.front()});
    for (size_t i = 1; i < points.size(); ++i) {
      Step();
      engine::Input::Send({.kind = Kind::Move, .position = points[i]});
    }
    engine::Input::Send({.kind = Kind::Release, .position = points.back()});
    Step();
  }

  int touches = 0, boxes = 0;  // touches that the lessons asked for; boxes of the system that were closed

 private:
  std::vector<Vec2> WantedTouch() const {
    const Tutorial* overlay = Tutorial::Find();
    const auto wish = overlay ? overlay->Wanted() : std::nullopt;
    if (!wish || engine::Interface::RepeatsClick(wish->at)) return TouchWantedOnField();
    return {(wish->at / ui::Roots::Scene().Size() + 0.5f) * engine::Window::Size()};
  }
  void Act() {
    if (engine::InputLock::Locked()) return;
    if (ui::SystemMsgBox::IsExist()) {
      boxes += CloseBox() != "no box";
      Until([] { return !ui::SystemMsgBox::IsExist(); });
    } else if (Dialogs::IsExist()) {
      const auto skip = engine::Places::Touchable("skipButton");
      if (skip && Dialogs::Instance().WaitsForTap()) Stroke({*skip});
    } else if (!WantedTouch().empty()) {
      if (!mPictures) ChangeShape();
      Photograph();
      const std::vector<Vec2> touch = WantedTouch();
      const engine::Vec2 window = engine::Window::Size();
      for (const Vec2 at : touch)
        EXPECT_TRUE((engine::Rect{0, 0, window.x, window.y}.Contains(at))) << "nobody can touch beside the window";
      if (!touch.empty()) Stroke(touch);
      ++touches;
    }
  }
  void ChangeShape() {
    mShapes.Next();
    for (int frame = 0; frame < 3; ++frame) Step();
  }
  void Photograph() {
    if (!mPictures || !battlefield::BattleManager::IsExist()) return;
    Pass(2.2f);
    engine::Renderer::Screenshot(fmt::format("{}/{:03}-{:02}.png", mPictures, Manager().initData.TutorialId, touches));
  }

  const char* const mPictures = std::getenv("TUTORIAL_PICTURES");
  engine::Referable mListener;
  Shapes mShapes;
  int mSpoiled = 0;
  double mFaultEnds = 0;
};

}  // namespace tutorial
