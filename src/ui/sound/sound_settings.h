#pragma once

#include <string_view>

#include "engine/base/event.h"

namespace ui {

// The player's switches for music and sound effects, stored on the device. Both are on at first.
struct SoundSettings {
  static constexpr std::string_view BGM_SAVE_KEY = "BGM_ENABLE_KEY";
  static constexpr std::string_view SFX_SAVE_KEY = "SFX_ENABLE_KEY";

  static bool BGMEnable();
  static bool SFXEnable();
  static void SetBGMOpenState(bool isOpen);
  static void SetSFXOpenState(bool isOpen);
  static void ResetSound();  // both on

  // Raised when a switch changes. Whatever plays sounds reads the switches when it starts, and again on this event.
  static inline engine::Event<> changed;
  static void Init() { changed.Raise(); }  // for scenes that start
};

}  // namespace ui
