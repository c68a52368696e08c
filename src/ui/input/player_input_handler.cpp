/*
 * Touches that miss the widgets arrive at WorldTouches, which the singleton installs behind the
 * interface, and go on to the current handler while input is active. ChangeHandler() looks up the
 * maker that Provide() stored for a kind and swaps the handler, with Leave() on the old one and
 * Enter() on the new. In each frame Update() runs the handler, or makes it forget its gesture
 * while input is off.
 */
#include "ui/input/player_input_handler.h"

#include <boost/describe/enum_to_string.hpp>

#include "engine/widgets/interface.h"

namespace ui {

BOOST_DESCRIBE_ENUM(EInputOperatorHandlerKind, None, Battle, BattlePreparation, AiPlayground, Home, EffectEditor,
                    TutorialBattlePreparation, TutorialBattle)

namespace {

// Receives the touches that hit no widget and forwards them to the current handler.
class WorldTouches : public engine::Touchable {
  using Press = engine::Press;

 public:
  void OnPress(const Press& p) override { Tell(&IInputOperatorHandler::OnPressDown, p.touch, p.screen, p.held); }
  void OnRelease(const Press& p) override { Tell(&IInputOperatorHandler::OnPressUp, p.touch, p.screen, p.held); }
  void OnClick(const Press& p) override { Tell(&IInputOperatorHandler::OnClick, p.touch, p.screen, p.held); }
  bool TakesDrag(const Press&) override { return true; }
  void OnDragStart(const Press& p) override {
    const auto& input = PlayerInputHandler::Instance();
    // The start of a drag does not go through Tell(), which would hold back a controller's touch
    // while input is off.
    const bool passes = input.isActive || p.touch == PlayerInputHandler::ControllerTouch;
    if (const auto handler = input.handler; handler && passes) handler->OnDragStart(p.touch, p.screen, p.held);
  }
  void OnDrag(const Press& p) override {
    Tell(&IInputOperatorHandler::OnDrag, p.touch, p.screen, p.screenDelta, p.held);
  }
  bool OnScroll(float steps) override {
    Tell(&IInputOperatorHandler::OnScroll, steps);
    return true;
  }

 private:
  // The member pointer alone decides A; the values then convert to its parameter types.
  template <class... A>
  void Tell(void (IInputOperatorHandler::*event)(A...), std::type_identity_t<A>... values) {
    const auto& input = PlayerInputHandler::Instance();
    const auto handler = input.handler;  // this copy keeps it alive if it calls ChangeHandler()
    if (input.isActive && handler) (handler.get()->*event)(values...);
  }
};

}  // namespace

COMPONENT(ui::PlayerInputHandler, engine::Component, (), (OnEmptyClick))
COMPONENT(ui::WorldTouches, engine::Touchable)

std::map<int, PlayerInputHandler::Maker>& PlayerInputHandler::Makers() {
  // Provide() is called from static initialisers in other files, whose order is not fixed, so the
  // map is made at its first use.
  static std::map<int, Maker> makers;
  return makers;
}

void PlayerInputHandler::Created() { engine::Interface::worldBehind = &GetObject().Add<WorldTouches>(); }

void PlayerInputHandler::Update() {
  if (const auto current = handler) isActive ? current->Update() : current->Forget();
}

void PlayerInputHandler::Init() { handler = std::make_shared<EmptyMapOperatorTranslator>(); }

void PlayerInputHandler::Deinit() {
  if (handler) handler->Leave();
  handler.reset();
}

void PlayerInputHandler::ChangeHandler(EInputOperatorHandlerKind kind) {
  if (handler) handler->Leave();
  if (kind == EInputOperatorHandlerKind::None) {
    Init();
  } else if (const auto maker = Makers().find(int(kind)); maker != Makers().end()) {
    handler = maker->second();
  } else {
    // enum_to_string() falls back to this text for a value that the described list lacks: 9 is
    // reported as "9".
    const std::string number = std::to_string(int(kind));
    throw std::runtime_error(std::string("Unknow handler kind ") +
                             boost::describe::enum_to_string(kind, number.c_str()));
  }
  // The new handler is already installed here, so its Enter() finds itself in `handler`.
  handler->Enter();
}

void PlayerInputHandler::OnEmptyClick() {
  if (handler) handler->Leave();
}

}  // namespace ui
