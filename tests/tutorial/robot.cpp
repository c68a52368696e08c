/*
 * A robot that plays a tutorial as a person would: it asks the overlay what it wants and answers
 * with touches, holds and drags. Begin writes a player file, logs that player in and waits for the
 * lesson's script; Obey then acts until the overlay is gone, a stop condition holds or nothing
 * changes for too long. During Obey a listener counts the client's calls and can refuse or lose
 * chosen ones, and Frame mends a lost connection after its time. ScriptTest builds on this and
 * ends with ExpectGameGoesOn, which compares the client's state with that of a new login.
 */
#include "tests/tutorial/robot.h"

#include <fstream>

#include "app/loading/scene_loading.h"
#include "engine/base/reach.h"
#include "engine/device/input.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/widgets/interface.h"
#include "features/heroes/models/view_new_hero.h"
#include "net/game_client.h"
#include "tutorial/dialogue/dialogs.h"
#include "tutorial/script/tutorial_script.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/roots.h"

namespace tutorial {

using engine::InputLock;
using engine::Scenes;
using engine::Vec2;
using state::GameData;
using Finger = engine::InputEvent::Kind;
using Json = nlohmann::ordered_json;

namespace {

// All three are in seconds, so Patience amounts to 200 frames of 0.05.
constexpr float FrameSeconds = 0.05f, Patience = 10, HoldSeconds = 1;

void SendFinger(Finger kind, Vec2 at) {
  // Turns units around the middle into a share of the screen and then into window pixels. On a
  // scene 1136 wide, 284 gives 0.25 + 0.5 = 0.75 of the window's width, whatever size the window
  // has.
  engine::Input::Send({.kind = kind, .position = (at / ui::Roots::Scene().Size() + 0.5f) * engine::Window::Size()});
}

Json PlayerFor(const Lesson& lesson, bool emptyPurse) {
  Json player = Json::parse(std::ifstream("tests/scripts/players/" + lesson.player + ".json"));
  const int own = Registry::IdOf(lesson.script);
  // Tutorials below the end point form a chain, so a player who is at one of them has done just
  // those with lower ids. For the others everything counts as done except the lesson's own and
  // alsoUnseen. An id of 0 falls into the second group.
  const bool guided = own != 0 && own < data::ERId::TUTORIAL_END_POINT;
  player["tutorialsDone"] = Json::array();
  for (const auto& [id, row] : data::TutorialCsvData::Data)
    if (guided ? id < own : id != own && std::ranges::count(lesson.alsoUnseen, id) == 0)
      player["tutorialsDone"].push_back(id);
  // The lesson's changes come after the list, so they can overrule it, and the empty purse comes
  // last, so no change can fill it again.
  player.merge_patch(Json::parse(lesson.changes));
  if (emptyPurse)
    for (const char* item : {"ITEM_GOLD", "ITEM_CRYSTAL", "ITEM_BATTLE_SOUL"}) player["items"][item] = 0;
  return player;
}

bool ScriptRuns(const std::string& script) {
  const Tutorial* overlay = Tutorial::Find();
  const TutorialScript* running = overlay ? overlay->Get<TutorialScript>() : nullptr;
  // The script sits as a component on the overlay and is known by the name of its class. Without
  // an overlay or a component the answer is false.
  return running && engine::ClassName(typeid(*running)) == script;
}

// All that tells a person that the tutorial has moved on.
std::string Progress(const Tutorial& overlay) {
  const Tutorial::Wish wish = overlay.Wanted().value_or(Tutorial::Wish{});
  // The hand's place is divided by 20 and rounded, so a small sway doesn't pass for progress: 101
  // and 109 both give 5.
  return fmt::format("hand at {:.0f},{:.0f}; {} views; {} soul; {} / {}", wish.at.x / 20, wish.at.y / 20,
                     ui::ViewManager::GetAllViews().size(), GameData::Player.BattleSoul,
                     overlay.dialog->labelDialog->text, overlay.dialog2->labelDialog->text);
}

}  // namespace

RobotTest::RobotTest() {
  // Without this variable no window is opened, and mDraws keeps Photograph and the destructor from
  // using one.
  if (!std::getenv("TUTORIAL_PICTURES")) return;
  const char* size = std::getenv("TUTORIAL_SIZE");
  int width = 1136, height = 640;
  if (size) std::sscanf(size, "%dx%d", &width, &height);
  mDraws = engine::Window::Open({.width = width, .height = height, .headless = true});
  if (mDraws) engine::Renderer::Start();
  engine::Renderer::everyFrame = false;
}

RobotTest::~RobotTest() {
  if (!mDraws) return;
  // The engine lets go of its objects while the renderer still runs, and the window closes last.
  engine::Engine::Reset();
  engine::Renderer::Stop();
  engine::Window::Close();
}

void RobotTest::Begin(const Lesson& lesson, bool emptyPurse) {
  if (mAccounts == 0) localserver::MoveClockTo(std::chrono::hours(12));  // the guild's teams rest at night
  // The form is opened only for the first account; EnterAgain brings the later ones back to it.
  // The clock is set before that, so the first login already sees noon.
  if (mAccounts == 0) GoToForm();                                        // which loads the tables too
  if (data::TutorialCsvData::Data.empty()) data::CsvManager::Init();
  Json player = PlayerFor(lesson, emptyPurse);
  // Each Begin takes a new number, so a lesson that is played several times in one test never
  // meets the traces of its earlier player.
  player["account"] = fmt::format("robot{}", ++mAccounts);
  if (player.contains("name")) player["name"] = fmt::format("Robot{}", mAccounts);
  const std::filesystem::path file = folder / "robot.json";
  std::ofstream(file) << player;
  account = server->AddPlayer(file);
  mScript = lesson.script;
  EnterAgain();
  if (lesson.reach) Pass(4);
  if (lesson.reach) lesson.reach(*this);
  // A script that has been passed over also ends the wait, because it may have failed before this
  // loop could see it run.
  const bool started = Until([&] { return ScriptRuns(mScript) || Registry::IsPassedOver(mScript); });
  ASSERT_TRUE(started || emptyPurse) << "it does not start";  // some tutorials are due only for a player who can pay
}

void RobotTest::EnterAgain() {
  if (!Scenes::Find("inputAccountId")) {
    app::GameMgr::RestartGame();
    GoOnToForm();
  }
  Type("inputAccountId", account);
  Tap("ViewLogin/card/buttonLogin");
  ASSERT_TRUE(Until([] { return Scenes::Current() == "Home" && !Scenes::Find("LoadingWorker"); }));
  // Zero means that no chapter is waiting to be told. Otherwise its dialogue is skipped here, or
  // it would stand between the robot and the tutorial.
  if (GameData::GetShouldShowChapter() == 0) return;
  ASSERT_TRUE(Until([] { return Dialogs::IsExist() && Dialogs::Instance().WaitsForTap(); }));
  Tap("skipButton");
  ASSERT_TRUE(Until([] { return !Dialogs::IsExist(); }));
}

void RobotTest::Frame() {
  Step(FrameSeconds);
  // Counts only while a loss is running and lifts the faults once, after 1 / 0.05 = 20 frames or
  // so. At zero it does nothing, so faults that a test has set itself stay in force.
  if (mBrokenFor > 0 && (mBrokenFor -= FrameSeconds) <= 0) server->game.faults = {};
}

void RobotTest::Touch(Vec2 at) {
  SendFinger(Finger::Press, at);
  SendFinger(Finger::Release, at);
  Frame();
}

void RobotTest::Drag(Vec2 from, Vec2 to) {
  constexpr int Moves = 6;
  SendFinger(Finger::Press, from);
  // The finger moves a sixth of the way at a time with a frame before each move, so the drag is
  // seen as a movement and not as a jump.
  for (int move = 1; move <= Moves; ++move) {
    Frame();
    SendFinger(Finger::Move, engine::Lerp(from, to, float(move) / Moves));
  }
  SendFinger(Finger::Release, to);
  Frame();
}

void RobotTest::Photograph() {
  // Runs with a mishap would repeat the same pictures, so only the undisturbed ones are kept.
  if (!mDraws || mMishap.kind != Mishap::None) return;
  Pass(0.5f);  // the pad has made way by then
  engine::Renderer::Screenshot(fmt::format("{}/{}-{:02}.png", std::getenv("TUTORIAL_PICTURES"), mScript, ++mPictures));
}

// Does one thing that the screen asks for and tells whether it did. False means that the caller
// should let a frame pass and try again. A system message goes first, since it covers the guide,
// and then a new hero, who is tapped away with an empty wish at the middle of the screen.
bool RobotTest::Act() {
  if (InputLock::Locked()) return false;
  if (ui::SystemMsgBox::IsExist()) return CloseBox() != "no box";
  const bool greets = Shown<features::ViewNewHero>() != nullptr;
  if (greets) Pass(4);  // a new hero can be tapped away only after his entrance
  std::optional<Tutorial::Wish> wish = greets ? Tutorial::Wish{} : Tutorial::Instance().Wanted();
  if (!wish || engine::Interface::RepeatsClick(wish->at)) return false;
  if (!mDraws && !greets) {
    mShapes.Next();
    for (int frame = 0; frame < 3; ++frame) Frame();
    // After the shape has changed and three frames have passed, the old place may no longer hold,
    // and the overlay itself may have ended. The wish is therefore asked for again before the
    // touch.
    wish = Tutorial::IsExist() ? Tutorial::Instance().Wanted() : std::nullopt;
    if (!wish) return false;
  }
  Photograph();
  if (wish->kind == Tutorial::Wish::Drag) {
    Drag(wish->at, wish->to);
  } else if (wish->kind == Tutorial::Wish::Hold) {
    SendFinger(Finger::Press, wish->at);
    Pass(HoldSeconds);
    SendFinger(Finger::Release, wish->at);
  } else {
    Touch(wish->at);
  }
  Frame();
  return true;
}

bool RobotTest::ObeyOnce() {
  // The reference turns empty when the overlay is destroyed, which ends the loop without a
  // failure. Only an overlay that is still there after ten seconds fails the test.
  const engine::Ref<Tutorial> overlay = Tutorial::Find();
  for (float waited = 0; overlay && waited < Patience; waited += FrameSeconds) {
    if (Act()) return true;
    Frame();
  }
  EXPECT_FALSE(overlay) << "the guide asks for nothing";
  return false;
}

// Follows the guide and returns how many calls the client has sent meanwhile. Without an overlay
// it returns at once. The stop condition is tested before each action, so one that holds from the
// start means no touch at all.
int RobotTest::Obey(Mishap mishap, const std::function<bool()>& stop) {
  mMishap = mishap;
  mCalls = 0;
  const engine::Referable listener;
  net::GameClient::Instance().OnSendEvent.Add(&listener, [this](uint32_t, proto::RecordRef) {
    // Lets through the calls before mMishap.call and those after the chosen run. With call 2 and
    // calls 1 only the second is hit; with call 1 and calls 3 it is the first three.
    if (++mCalls < mMishap.call || mCalls >= mMishap.call + mMishap.calls) return;
    if (mMishap.kind == Mishap::Refusal) server->game.faults.error = net::SERVER_ERROR;
    if (mMishap.kind != Mishap::Loss) return;
    server->game.faults.in = 0;
    mBrokenFor = 1;
  });
  const engine::Ref<Tutorial> overlay = Tutorial::Find();
  // The client gives a lost call up only after its time-out.
  const float patience = Patience + (mishap.kind == Mishap::Loss ? net::GameClient::TIMEOUT : 0);
  std::string progress;
  double changed = engine::Time::now;
  while (overlay && !(stop && stop())) {
    // The time is taken anew whenever the progress text differs from the last one, so patience
    // measures standstill and not the length of the tutorial.
    if (const std::string now = Progress(*overlay); std::exchange(progress, now) != now) changed = engine::Time::now;
    if (engine::Time::now > changed + patience) {
      ADD_FAILURE() << mScript << " is stuck: " << progress;
      break;
    }
    if (!Act()) Frame();
  }
  while (mBrokenFor > 0) Frame();
  // Also lifts faults that the test set before the call, so they last for one Obey at most.
  server->game.faults = {};
  return mCalls;
}

// Whatever has happened, the player can go on, and the client holds nothing that the server does not.
void RobotTest::ExpectGameGoesOn() {
  Pass(1);
  if (ui::SystemMsgBox::IsExist()) CloseBox();
  ExpectInput();
  EXPECT_FALSE(ScriptRuns(mScript));
  // After a restart to the landing scene the player logs in again, and the script must not come
  // back. At home the state before a new login is compared with the state after it, so a change
  // that the client made without the server shows up as a difference.
  if (Scenes::Current() == "landing") {
    GoOnToForm();
    EnterAgain();
    Pass(4);
    EXPECT_FALSE(ScriptRuns(mScript)) << "it is not passed over";
  } else if (Scenes::Current() == "Home" && !app::GameLoadingManager::IsLoading()) {
    const std::set<std::string> before = state::ClientState();
    EnterAgain();
    Pass(2);
    EXPECT_THAT(state::Differences(before, state::ClientState()), testing::IsEmpty());
  }
}

// The first round plays the lesson undisturbed to learn how many calls it makes, then begins it
// again with a new player for the first mishap. With three calls the lesson is played four times.
// A failure ends the loop, since the later rounds would only repeat it.
void RobotTest::PlayWithEachCall(const Lesson& lesson, Mishap::Kind kind) {
  for (int call = 1, calls = 1; call <= calls && !HasFailure(); ++call) {
    SCOPED_TRACE(fmt::format("call {}", call));
    ASSERT_NO_FATAL_FAILURE(Begin(lesson));
    if (call == 1) {
      calls = Obey();
      ASSERT_FALSE(Registry::IsPassedOver(lesson.script)) << "it fails with good answers";
      ASSERT_NO_FATAL_FAILURE(Begin(lesson));
    }
    Obey({kind, call});
    ExpectGameGoesOn();
  }
}

TEST_P(ScriptTest, WithGoodAnswers) {
  const Lesson& lesson = GetParam();
  ASSERT_NO_FATAL_FAILURE(Begin(lesson));
  // Only Obey() counts for scripts/reach, because it does nothing but touch the screen. The steps before and after it
  // do more.
  if (const char* notes = std::getenv("REACH_FOLDER"))
    engine::Reach::Start(fmt::format("{}/{}.txt", notes, lesson.script));
  Obey();
  engine::Reach::Stop();
  ASSERT_FALSE(Registry::IsPassedOver(lesson.script));
  const int id = Registry::IdOf(lesson.script);
  // Chained tutorials are recorded as a position that must have moved past the id; the others have
  // a mark of their own.
  const bool recorded =
      id < data::ERId::TUTORIAL_END_POINT ? GameData::GetCurrentTutorial() > id : GameData::IsTutorialShowed(id);
  EXPECT_TRUE(recorded || !lesson.reports);
  if (lesson.check) lesson.check(*this);
  Photograph();
  if (lesson.reports) ExpectGameGoesOn();
}

TEST_P(ScriptTest, WithEachCallRefused) { PlayWithEachCall(GetParam(), Mishap::Refusal); }
TEST_P(ScriptTest, WithEachCallLost) { PlayWithEachCall(GetParam(), Mishap::Loss); }

TEST_P(ScriptTest, WithAnEmptyPurse) {
  // With an empty purse Begin accepts that the script doesn't start. Obey then finds no overlay
  // and returns at once, and the game must still go on.
  ASSERT_NO_FATAL_FAILURE(Begin(GetParam(), true));
  Obey();
  if (GetParam().reports) ExpectGameGoesOn();
}

// GoogleTest otherwise reports a parameterized suite without instances as a failure, which would
// hit a program that links this robot but brings no lessons.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(ScriptTest);

}  // namespace tutorial
