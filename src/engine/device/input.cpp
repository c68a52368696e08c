#include "engine/device/input.h"

#include <SDL.h>

#include <bitset>

#include "engine/base/clock.h"
#include "engine/device/app.h"
#include "engine/device/window.h"
#include "engine/scene/engine.h"

namespace engine {

namespace {

// A key or button that went down or up.
struct Edge {
  Key key;
  bool down;
  int64_t step;       // the fixed step that sees it: the first one after it happened
  bool fresh = true;  // happened at the start of this frame
};

struct State {
  std::vector<Touch> touches;
  std::vector<int> moved;                            // the touches whose movement nobody has been told of
  std::vector<std::optional<SDL_FingerID>> fingers;  // the system's name of finger 0, 1, ...
  Vec2 pointer{0};
  std::bitset<size_t(Key::Count)> held;
  std::vector<Edge> edges;
  std::vector<InputEvent> waiting;
  enum class Typing { Off, On, Stopping } typing = Typing::Off;
  SDL_Rect typingPlace{};  // as the system was told
  // What SDL knows of the left button after its press was cut off. Lost: it is up, and SDL takes it for held. See
  // FindUntoldPress().
  enum class Button { Known, CutOff, Lost } left = Button::Known;
};
State state;

Key ButtonOf(int touch) {
  return touch == Touch::MouseLeft ? Key::MouseLeft : touch == Touch::MouseRight ? Key::MouseRight : Key::None;
}

void SetHeld(Key key, bool down) {
  if (key <= Key::None || key >= Key::Count || state.held[size_t(key)] == down) return;
  state.held[size_t(key)] = down;
  state.edges.push_back({key, down, Time::step + 1});
}

void TellMoves() {
  for (const int id : std::exchange(state.moved, {}))
    if (const Touch* touch = Input::Find(id)) Input::moved.Raise(Touch(*touch));
}

void Press(const InputEvent& event) {
  if (Input::Find(event.touch)) return;
  TellMoves();
  const Touch touch{event.touch, event.position, Vec2(0), event.position};
  state.touches.push_back(touch);
  Input::pressed.Raise(touch);
}

void Move(const InputEvent& event) {
  Touch* touch = Input::Find(event.touch);
  if (!touch || touch->position == event.position) return;
  touch->delta += event.position - touch->position;
  touch->position = event.position;
  if (std::ranges::find(state.moved, touch->id) == state.moved.end()) state.moved.push_back(touch->id);
}

void Release(const InputEvent& event) {
  Move(event);
  TellMoves();
  if (Touch* touch = Input::Find(event.touch)) Input::released.Raise(Touch(*touch));
  std::erase_if(state.touches, [&](const Touch& touch) { return touch.id == event.touch; });
}

void Apply(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  switch (event.kind) {
    case Kind::Press:
      state.pointer = event.position;
      SetHeld(ButtonOf(event.touch), true);
      return Press(event);
    case Kind::Move:
      state.pointer = event.position;
      return Move(event);
    case Kind::Release:
      state.pointer = event.position;
      SetHeld(ButtonOf(event.touch), false);
      return Release(event);
    case Kind::Hover:
      state.pointer = event.position;
      for (int button : {Touch::MouseLeft, Touch::MouseRight}) Move({.touch = button, .position = event.position});
      return;
    case Kind::Wheel:
      return Input::wheel.Raise(event.wheel);
    case Kind::KeyDown:
      SetHeld(event.key, true);
      return Input::keyPressed.Raise(event.key);
    case Kind::KeyUp:
      return SetHeld(event.key, false);
    case Kind::Text:
      return Input::typed.Raise(event.text);
    case Kind::Composing:
      return Input::composing.Raise(event.text);
  }
}

Vec2 FromTopLeft(float x, float y) { return {x, Window::Size().y - y}; }

// A finger keeps the lowest number that was free when it came down.
int NumberOf(SDL_FingerID finger) {
  auto place = std::ranges::find(state.fingers, finger);
  if (place == state.fingers.end()) place = std::ranges::find_if(state.fingers, [](auto& f) { return !f; });
  if (place == state.fingers.end()) place = state.fingers.insert(place, finger);
  *place = finger;
  return int(place - state.fingers.begin());
}

void ApplyFinger(InputEvent::Kind kind, const SDL_TouchFingerEvent& finger) {
  const Vec2 size = Window::Size();
  const int number = NumberOf(finger.fingerId);
  if (kind == InputEvent::Kind::Release) state.fingers[size_t(number)].reset();
  Apply({.kind = kind, .touch = number, .position = FromTopLeft(finger.x * size.x, finger.y * size.y)});
}

// SDL hears nothing of a button that is let go outside the window while another one has the focus. It goes on taking it
// for held, so it does not tell of the next press, only of its release. That press is found here. One that brings the
// focus back counts for nothing, as ever.
void FindUntoldPress() {
  if (state.left == State::Button::Known) return;
  const auto isDown = [](uint32_t buttons) { return (buttons & SDL_BUTTON_LMASK) != 0; };
  const bool hasFocus = SDL_GetKeyboardFocus() != nullptr;
  if (!hasFocus || !isDown(SDL_GetGlobalMouseState(nullptr, nullptr))) {
    SDL_PumpEvents();  // the release may have come just now
    const bool isLost = isDown(SDL_GetMouseState(nullptr, nullptr));
    state.left = !isLost ? State::Button::Known : hasFocus ? State::Button::Lost : State::Button::CutOff;
  } else if (state.left == State::Button::Lost && SDL_GetMouseFocus()) {
    int x, y;
    SDL_GetMouseState(&x, &y);
    state.left = State::Button::Known;
    Apply({.kind = InputEvent::Kind::Press, .touch = Touch::MouseLeft, .position = FromTopLeft(float(x), float(y))});
  }
}

void ApplyButton(InputEvent::Kind kind, const SDL_MouseButtonEvent& button) {
  const Vec2 position = FromTopLeft(float(button.x), float(button.y));
  if (button.button == SDL_BUTTON_LEFT) {
    const auto before = std::exchange(state.left, State::Button::Known);
    if (before == State::Button::Lost && kind == InputEvent::Kind::Release)
      Apply({.kind = InputEvent::Kind::Press, .touch = Touch::MouseLeft, .position = position});
    Apply({.kind = kind, .touch = Touch::MouseLeft, .position = position});
  }
  if (button.button == SDL_BUTTON_RIGHT) Apply({.kind = kind, .touch = Touch::MouseRight, .position = position});
}

Key KeyOf(const SDL_KeyboardEvent& event) {
  int code = event.keysym.scancode;
  if (code >= SDL_SCANCODE_RCTRL && code <= SDL_SCANCODE_RALT) code += SDL_SCANCODE_LCTRL - SDL_SCANCODE_RCTRL;
  return code == SDL_SCANCODE_KP_ENTER ? Key::Return : Key(code);
}

void Take(const SDL_Event& event) {
  using Kind = InputEvent::Kind;
  switch (event.type) {
    case SDL_FINGERDOWN:
      return ApplyFinger(Kind::Press, event.tfinger);
    case SDL_FINGERMOTION:
      return ApplyFinger(Kind::Move, event.tfinger);
    case SDL_FINGERUP:
      return ApplyFinger(Kind::Release, event.tfinger);
    case SDL_MOUSEBUTTONDOWN:
      return ApplyButton(Kind::Press, event.button);
    case SDL_MOUSEBUTTONUP:
      return ApplyButton(Kind::Release, event.button);
    case SDL_MOUSEMOTION:
      return Apply({.kind = Kind::Hover, .position = FromTopLeft(float(event.motion.x), float(event.motion.y))});
    case SDL_MOUSEWHEEL:
      return Apply({.kind = Kind::Wheel, .wheel = event.wheel.preciseY});
    case SDL_KEYDOWN:
      return Apply({.kind = Kind::KeyDown, .key = KeyOf(event.key)});
    case SDL_KEYUP:
      return Apply({.kind = Kind::KeyUp, .key = KeyOf(event.key)});
    case SDL_TEXTINPUT:
      return Apply({.kind = Kind::Text, .text = event.text.text});
    case SDL_TEXTEDITING:
      return Apply({.kind = Kind::Composing, .text = event.edit.text});
    case SDL_TEXTEDITING_EXT:  // more than ten Chinese characters
      Apply({.kind = Kind::Composing, .text = event.editExt.text});
      return SDL_free(event.editExt.text);
  }
}

// Every frame begins with the input, in tests too.
const bool pumpRegistered = [] {
  Engine::input.Add(&Input::Pump);
  return true;
}();

}  // namespace

std::span<const Touch> Input::Touches() { return state.touches; }

Touch* Input::Find(int id) {
  const auto touch = std::ranges::find(state.touches, id, &Touch::id);
  return touch == state.touches.end() ? nullptr : &*touch;
}

Vec2 Input::Pointer() { return state.pointer; }
bool Input::Held(Key key) { return state.held[size_t(key)]; }

static bool HasEdge(Key key, bool down, Input::By reader) {
  return std::ranges::any_of(state.edges, [&](const Edge& edge) {
    return edge.key == key && edge.down == down && (reader == Input::By::Frame ? edge.fresh : edge.step == Time::step);
  });
}
bool Input::WentDown(Key key, By reader) { return HasEdge(key, true, reader); }
bool Input::WentUp(Key key, By reader) { return HasEdge(key, false, reader); }

void Input::StartTyping(Rect field) {
  const bool followsAnother = std::exchange(state.typing, State::Typing::On) == State::Typing::Stopping;
  if (!Window::IsOpen()) return;
  if (followsAnother) SDL_ClearComposition();
  PlaceTyping(field);
  SDL_StartTextInput();
}

void Input::PlaceTyping(Rect field) {
  const Vec2 corner = FromTopLeft(field.left, field.top);
  const SDL_Rect place{int(corner.x), int(corner.y), int(field.Width()), int(field.Height())};
  if (!Window::IsOpen() || SDL_RectEquals(&place, &state.typingPlace)) return;
  state.typingPlace = place;
  SDL_SetTextInputRect(&place);
}

// SDL throws away the text that waits in its queue when typing stops. So it stops only after the queue is empty, and
// the letters that follow a Tab within the same frame reach the next field.
void Input::StopTyping() { state.typing = State::Typing::Stopping; }

bool Input::IsTyping() { return state.typing != State::Typing::Off; }

void Input::Send(InputEvent event) { state.waiting.push_back(std::move(event)); }

void Input::Tap(Vec2 position) {
  Send({.kind = InputEvent::Kind::Press, .position = position});
  Send({.kind = InputEvent::Kind::Release, .position = position});
}

void Input::CutOffTouches() {
  while (!state.touches.empty()) {
    Touch& touch = state.touches.back();
    touch.cutOff = true;
    if (touch.id == Touch::MouseLeft && Window::IsOpen()) state.left = State::Button::CutOff;
    Apply({.kind = InputEvent::Kind::Release, .touch = touch.id, .position = touch.position});
  }
}

void Input::ReleaseAll() {
  CutOffTouches();
  for (int key = 1; key < int(Key::Count); ++key) SetHeld(Key(key), false);
}

void Input::Pump() {
  for (Edge& edge : state.edges) edge.fresh = false;
  std::erase_if(state.edges, [](const Edge& edge) { return edge.step != Time::step + 1; });
  SDL_Event event;
  while (SDL_WasInit(SDL_INIT_EVENTS) && SDL_PollEvent(&event)) {
    if (filter && filter(event)) continue;
    Window::Take(event);
    App::Take(event);
    Take(event);
  }
  FindUntoldPress();
  for (const InputEvent& sent : std::exchange(state.waiting, {})) Apply(sent);
  TellMoves();
  if (state.typing != State::Typing::Stopping) return;
  state.typing = State::Typing::Off;
  if (Window::IsOpen()) SDL_StopTextInput();
}

}  // namespace engine
