// A monkey plays the whole game: it taps, drags and holds whatever is shown, while the server refuses, delays or drops
// one call in twenty. Nothing may crash, log an error or keep input locked, and the client must hold what a new login
// brings. MONKEY_SEED and MONKEY_ACTIONS in the environment choose the run; `./check monkey` plays many long ones.
#include <random>

#include "app/loading/scene_loading.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/device/window.h"
#include "engine/draw/collider.h"
#include "engine/run/places.h"
#include "engine/widgets/interface.h"
#include "tests/features/feature_test.h"
#include "ui/ports/guide_port.h"

namespace tools {
namespace {

using engine::Input;
using engine::Object;
using engine::Scenes;
using engine::Vec2;
using state::GameData;
using EventKind = engine::InputEvent::Kind;

int FromEnvironment(const char* name, int otherwise) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : otherwise;
}

// The parameter is a file of tests/scripts/players.
class Monkey : public features::FeatureTest, public testing::WithParamInterface<const char*>, public engine::Referable {
 protected:
  static constexpr float Frame = 0.1f;        // seconds
  static constexpr float LongestLock = 60;    // seconds; a lost call and its resume take half of that
  static constexpr int ActionsOfRound = 700;  // between two comparisons with a new login

  Monkey() {
    engine::Random::Seed(seed);
    engine::Log::written.Add({this, [this](const engine::LogEntry& entry) {
                                if (entry.level >= engine::LogLevel::Error) ADD_FAILURE() << entry.text << Trail();
                              }});
  }
  ~Monkey() override { Input::ReleaseAll(); }

  void Enter() {
    GoOnToForm();
    Type("inputAccountId", account);
    Tap("ViewLogin/card/buttonLogin");
    ASSERT_TRUE(Until([] { return GameData::IsLoaded() && Scenes::Current() != "landing"; })) << Trail();
  }
  void EnterAgain() {
    HealServer();
    app::GameMgr::RestartGame();
    Pass(1);  // a title that is open already must go first, or it takes the tap
    Enter();
  }

  void Act() {
    WaitForInput();
    if (Scenes::Current() == "landing") return EnterAgain();
    const Vec2 place = ChoosePlace();
    const int kind = Below(100);
    if (kind < 88)
      Input::Tap(place);
    else if (kind < 91)
      TapTwice(place);
    else if (kind < 97)
      Drag(place, Below(2) ? ChoosePlace() : Anywhere());
    else
      Hold(place);
    Wait(Below(8) == 0 ? 1.5f : 0.3f);
    if (engine::TextInput::Focused()) Input::Send({.kind = EventKind::Text, .text = Words[Below(std::size(Words))]});
  }

  // Only at home and outside tutorials, which change the client's state before they tell the server.
  bool CompareWithNewLogin() {
    HealServer();
    Pass(3);
    const bool isSettled = Scenes::Current() == "Home" && !app::GameLoadingManager::IsLoading() &&
                           !engine::InputLock::Locked() && !ui::GuidePort::instance->IsTutorialShowing();
    if (!isSettled || Scenes::Find("LAB_Content")) return false;
    const std::set<std::string> before = state::ClientState();
    const int energy = GameData::Player.Energy();
    EnterAgain();
    EXPECT_THAT(state::Differences(before, state::ClientState()), testing::IsEmpty()) << Trail();
    EXPECT_NEAR(GameData::Player.Energy(), energy, 1) << Trail();  // one may grow back meanwhile
    return true;
  }

  std::string Trail() const {
    return fmt::format("\nMONKEY_SEED={}, player {}, after action {}:\n  {}", seed, GetParam(), actions,
                       fmt::join(mTrail, "\n  "));
  }
  size_t PlacesTried() const { return mVisits.size(); }

  const int seed = FromEnvironment("MONKEY_SEED", 1);
  int actions = 0;

 private:
  static constexpr const char* Words[] = {"Anna", "PURSE", "[e10802]red[-]", "河边的船夫", "{0} %s", " "};

  int Below(size_t end) { return int(mChance() % end); }
  Vec2 Anywhere() {
    const float x = float(Below(1000)) / 1000;
    const float y = float(Below(1000)) / 1000;
    return Vec2(x, y) * engine::Window::Size();
  }

  // What it has seldom tried attracts it most, so it gets past the close buttons into the depths.
  Vec2 ChoosePlace() {
    std::vector<std::pair<Object*, Vec2>> places;
    std::vector<double> weights;
    const auto offer = [&](const auto& components) {
      for (const engine::Component* component : components) {
        const std::optional<Vec2> point = engine::Places::Touchable(component->GetObject());
        if (!point) continue;
        places.emplace_back(&component->GetObject(), *point);
        const auto visits = mVisits.find(KindOf(component->GetObject()));
        weights.push_back(1.0 / (1 + (visits == mVisits.end() ? 0 : visits->second)));
      }
    };
    offer(Scenes::FindAll<engine::Touchable>());
    offer(Scenes::FindAll<engine::Collider>());
    if (places.empty() || Below(20) == 0) return Note("anywhere", Anywhere());
    const auto [object, point] = places[std::discrete_distribution<size_t>(weights.begin(), weights.end())(mChance)];
    ++mVisits[KindOf(*object)];
    return Note(object->Path(), point);
  }
  // The rows of a list are one kind of thing.
  static std::string KindOf(const Object& object) {
    std::string path = object.Path();
    std::erase_if(path, [](unsigned char letter) { return std::isdigit(letter); });
    return path;
  }
  Vec2 Note(const std::string& what, Vec2 point) {
    mTrail.push_back(what);
    if (mTrail.size() > 12) mTrail.pop_front();
    return point;
  }

  void TapTwice(Vec2 place) {
    Input::Tap(place);
    Wait(Frame);
    Input::Tap(place);
  }
  void Drag(Vec2 from, Vec2 to) {
    Input::Send({.kind = EventKind::Press, .position = from});
    for (const float share : {0.1f, 0.4f, 0.7f, 1.0f}) {
      Wait(Frame);
      Input::Send({.kind = EventKind::Move, .position = glm::mix(from, to, share)});
    }
    Wait(Frame);
    Input::Send({.kind = EventKind::Release, .position = to});
  }
  void Hold(Vec2 place) {
    Input::Send({.kind = EventKind::Press, .position = place});
    Wait(1.2f);
    Input::Send({.kind = EventKind::Release, .position = place});
  }

  void WaitForInput() {
    for (float waited = 0; engine::InputLock::Locked(); waited += Frame) {
      ASSERT_LT(waited, LongestLock) << "input stays locked" << Trail();
      Wait(Frame);
    }
  }
  void Wait(float seconds) {
    for (float passed = 0; passed < seconds - Frame / 2; passed += Frame) {
      Step(Frame);
      HarassServer();
    }
  }

  // After each answered call, the dice decide about the next one.
  void HarassServer() {
    auto& faults = server->game.faults;
    if (mFramesOfOutage > 0 && engine::InputLock::Locked() && --mFramesOfOutage == 0) HealServer();
    if (std::exchange(mCallsSeen, GameData::SeqNum()) == GameData::SeqNum() || Below(20) != 0) return;
    const int kind = Below(4);
    if (kind == 0) faults.error = net::SERVER_ERROR;
    if (kind == 1) faults.lostAnswers = 1;
    if (kind == 2) faults.hold = true;
    if (kind == 3) faults.in = 0;
    if (kind >= 2) mFramesOfOutage = 20;
    Note(std::array{"(refuse a call)", "(drop an answer)", "(delay answers)", "(break the connection)"}[kind], {});
  }
  void HealServer() {
    server->game.faults = {};
    mFramesOfOutage = 0;
  }

  std::mt19937 mChance{uint32_t(seed)};
  std::map<std::string, int> mVisits;
  std::deque<std::string> mTrail;
  int mCallsSeen = 0, mFramesOfOutage = 0;
};

TEST_P(Monkey, BreaksNothing) {
  account = server->AddPlayer(fmt::format("tests/scripts/players/{}.json", GetParam()));
  OpenTitle();
  Enter();
  int comparisons = 0;
  for (const int end = FromEnvironment("MONKEY_ACTIONS", 1500); actions < end && !HasFailure(); ++actions) {
    Act();
    if (actions / ActionsOfRound > comparisons && actions % 50 == 0) comparisons += CompareWithNewLogin();
  }
  fmt::print("monkey {} seed {}: {} actions, {} kinds of places, {} comparisons, level {}\n", GetParam(), seed, actions,
             PlacesTried(), comparisons, GameData::Player.Level);
}

INSTANTIATE_TEST_SUITE_P(Players, Monkey, testing::Values("newcomer", "campaigner", "veteran"),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace tools
