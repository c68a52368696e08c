// One counted lock over all widgets, and over what lies behind them. Each hold belongs to an owner and ends with it,
// so a screen that goes in the middle of its tween never leaves the interface dead. Code can still Click() buttons,
// and Input keeps its touches.
#pragma once
#include "engine/base/ref.h"

namespace engine {

struct InputLock {
  static void Hold(const Referable& owner);     // one more
  static void Release(const Referable& owner);  // one less; nothing when it holds none
  // Holds without an owner, counted alone: they may go below 0, and only a count above 0 locks.
  static void Hold() { ++sCount; }
  static void Release() { --sCount; }

  static bool Locked();
  // Ends all holds; a later Release of one of them does nothing.
  static void Clear();

 private:
  static inline int sCount = 0;
};

}  // namespace engine
