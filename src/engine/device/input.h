// Touches, mouse, keys and typed text. Everything arrives as an InputEvent, from SDL or from a test or script, and
// is applied once a frame, at its start, in order.
#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/maths.h"

union SDL_Event;

namespace engine {

// Keys by their place on the keyboard (USB usage numbers); mouse buttons count as keys too.
enum class Key : int {
  None = 0,
  A = 4,
  B,
  C,
  D,
  E,
  F,
  G,
  H,
  I,
  J,
  K,
  L,
  M,
  N,
  O,
  P,
  Q,
  R,
  S,
  T,
  U,
  V,
  W,
  X,
  Y,
  Z,
  N1 = 30,
  N2,
  N3,
  N4,
  N5,
  N6,
  N7,
  N8,
  N9,
  N0,
  Return = 40,
  Escape,
  Backspace,
  Tab,
  Space,
  F1 = 58,
  F2,
  F3,
  F4,
  F5,
  F6,
  F7,
  F8,
  F9,
  F10,
  F11,
  F12,
  Home = 74,
  PageUp,
  Delete,
  End,
  PageDown,
  Right,
  Left,
  Down,
  Up,
  Control = 224,
  Shift,
  Alt,
  Back = 270,  // of phones
  MouseLeft = 512,
  MouseRight,
  Count
};

// One finger or mouse button that is down.
struct Touch {
  static constexpr int MouseLeft = -1, MouseRight = -2, Controller = -100;  // fingers count from 0

  int id = 0;
  Vec2 position{0};     // screen points from the bottom left
  Vec2 delta{0};        // moved since its reader last set this to zero, through Input::Find
  Vec2 start{0};        // where it was pressed
  bool cutOff = false;  // on its release: something else than the finger has ended it
};

struct InputEvent {
  enum class Kind { Press, Move, Release, Hover, Wheel, KeyDown, KeyUp, Text, Composing };
  Kind kind;
  int touch = Touch::MouseLeft;  // Press, Move, Release
  Vec2 position{0};              // Press, Move, Release, Hover
  float wheel = 0;               // steps, away from the user is positive
  Key key = Key::None;
  std::string text;
};

struct Input {
  // Touches that are down, in the order they were pressed. While `released` runs its touch still counts.
  static std::span<const Touch> Touches();
  static Touch* Find(int id);  // null when it is not down
  static Vec2 Pointer();       // the mouse, or where the last finger was

  // `moved` comes once a frame and finger, however often the system reports it, and always before a press or release.
  static inline Event<const Touch&> pressed, moved, released;
  static inline Event<float> wheel;
  static inline Event<Key> keyPressed;                // repeats while the key is held
  static inline Event<const std::string&> typed;      // finished text, UTF-8
  static inline Event<const std::string&> composing;  // what an input method shows but has not finished

  // Keys and mouse buttons. Each press and each release is reported once to fixed steps and once to frames, as the two
  // have different rates.
  enum class By { Frame, FixedStep };
  static bool Held(Key key);
  static bool WentDown(Key key, By reader = By::Frame);
  static bool WentUp(Key key, By reader = By::Frame);

  // Typing, with the system's keyboard or input method at `field` (screen points).
  static void StartTyping(Rect field);
  static void PlaceTyping(Rect field);  // the field has moved, as when the window changes its size
  static void StopTyping();
  static bool IsTyping();  // still true for handlers of the key press that ends typing

  // Adds synthetic input; it takes effect at the start of the next frame.
  static void Send(InputEvent event);
  static void Tap(Vec2 position);  // press and release of the left button
  // Ends all touches: the window has lost the focus, or changed its size under the finger. They count for nothing.
  static void CutOffTouches();
  static void ReleaseAll();  // cuts off the touches, and lets go of all keys

  // Takes in everything that waits: the system's events, then synthetic ones. Engine::Step begins with it.
  static void Pump();
  // Receives each system event first, and returns true to keep it from the game. Developer panels set it.
  static inline std::function<bool(const SDL_Event&)> filter;
};

}  // namespace engine
