// The life of the program: its main loop, and what the system or the user tells it.
#pragma once
#include "engine/base/event.h"

union SDL_Event;

namespace engine {

struct App {
  static inline Event<> paused;  // minimised, or sent to the background: save now, it may never come back
  static inline Event<> resumed;
  static inline Event<bool> focused;  // gained or lost the focus
  static inline Event<> soundLost;    // the sound card in use has gone, or the system's sound server has ended
  static inline Event<> quit;         // once, after the last frame and while all objects still stand

  // What the system calls the program, in its task bar and volume control. Set before the window and sound open.
  static void SetName(const std::string& name);

  // Runs frames until Quit() is called or the user closes the window. While paused it only waits. False after Fail(),
  // and when something could not be saved at the end.
  static bool Run();
  static void Quit() { mQuitting = true; }
  // For when the game cannot even show a box of its own: tells the reason on the console and in the system's message
  // box, then quits.
  static void Fail(const std::string& reason);

  static inline int frameRate = 30;
  // False for scripts and screenshots: every frame counts the same time, and none waits for the clock.
  static inline bool realTime = true;

  // The system's events call these, and tests do so directly. Calling one twice in a row has no further effect.
  static void Pause();
  static void Resume();
  static void Take(const SDL_Event& event);

 private:
  static inline bool mQuitting = false, mPaused = false, mFailed = false;
};

}  // namespace engine
