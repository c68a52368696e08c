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

  // Whoever plays sounds obeys the switches from its start on, and looks again whenever this is raised.
  static inline engine::Event<> changed;
  static void Init() { changed.Raise(); }  // for scenes that start
};

}  // namespace ui
