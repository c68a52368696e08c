// Touches that hit no widget.
#include "fixture.h"
#include "ui/input/player_input_handler.h"

namespace ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Kind = engine::InputEvent::Kind;

// Provide takes only the type Diary, so a handler cannot be handed the log and finds it through
// this pointer. It must be set before the first handler is made, and points into the running test.
std::vector<std::string>* heardInput;

struct Diary : IInputOperatorHandler {
  void OnClick(int, engine::Vec2 at, int) override { heardInput->push_back(fmt::format("click {} {}", at.x, at.y)); }
  void OnPressDown(int, engine::Vec2, int count) override { heardInput->push_back(fmt::format("press {}", count)); }
  void OnPressUp(int, engine::Vec2, int count) override { heardInput->push_back(fmt::format("release {}", count)); }
  void OnDragStart(int, engine::Vec2, int) override { heardInput->push_back("drag"); }
  void OnDrag(int, engine::Vec2, engine::Vec2 delta, int) override {
    heardInput->push_back(fmt::format("by {}", delta.x));
  }
  void OnScroll(float delta) override { heardInput->push_back(fmt::format("scroll {}", delta)); }
  void Enter() override { heardInput->push_back("enter"); }
  void Leave() override { heardInput->push_back("leave"); }
};

TEST_F(UiTest, TheInstalledHandlerHearsTheWorld) {
  heardInput = &log;
  PlayerInputHandler::Provide<Diary>(EInputOperatorHandlerKind::Battle);
  PlayerInputHandler& input = PlayerInputHandler::Instance();
  // A step after each event lets it be handled before the next one is sent.
  const auto send = [](Kind kind, engine::Vec2 at) {
    engine::Input::Send({.kind = kind, .touch = engine::Touch::MouseLeft, .position = at});
    Step();
  };
  const auto tap = [&] {
    send(Kind::Press, {40, 50});
    send(Kind::Release, {40, 50});
  };

  // No handler is installed yet. The list expected below starts with "enter", which shows that
  // this tap went nowhere.
  tap();
  input.ChangeHandler(EInputOperatorHandlerKind::Battle);
  input.ChangeHandler(EInputOperatorHandlerKind::Battle);
  EXPECT_THAT(Told(), ElementsAre("enter", "leave", "enter")) << "a new one each time";
  tap();
  EXPECT_THAT(Told(), ElementsAre("press 1", "release 1", "click 40 50"));
  send(Kind::Press, {40, 50});
  send(Kind::Move, {90, 50});
  send(Kind::Move, {100, 50});
  send(Kind::Release, {100, 50});
  // The movement is told from the last position, not from the press: 100 - 90 gives 10. Other
  // entries may stand between these, so only the two are looked for.
  EXPECT_THAT(Told(), testing::AllOf(testing::Contains("drag"), testing::Contains("by 10")));

  input.isActive = false;
  tap();
  EXPECT_THAT(Told(), IsEmpty());
  // Called directly, past the touch handling, to show that the switch itself stops touch 0 but
  // lets the controller's touch through.
  engine::Interface::worldBehind->OnDragStart({.touch = 0});
  engine::Interface::worldBehind->OnDragStart({.touch = PlayerInputHandler::ControllerTouch});
  EXPECT_THAT(Told(), ElementsAre("drag")) << "only the controller's";
  input.isActive = true;
  EXPECT_THROW(input.ChangeHandler(EInputOperatorHandlerKind(9)), std::runtime_error);
  // The running handler is told to leave before the unknown kind throws.
  EXPECT_THAT(Told(), ElementsAre("leave"));
  input.Deinit();
  input.Deinit();
  tap();
  // Two Deinits and a tap give a single entry, so a repeated Deinit does no harm and later touches
  // are not heard.
  EXPECT_THAT(Told(), ElementsAre("leave"));
}

}  // namespace
}  // namespace ui
