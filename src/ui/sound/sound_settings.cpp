#include "ui/sound/sound_settings.h"

#include "engine/base/settings.h"

namespace ui {

using engine::Settings;

// 0 means on, so a switch that was never stored is on.
static void Store(std::string_view key, bool isOpen) {
  Settings::Set(key, isOpen ? 0 : 1);
  SoundSettings::changed.Raise();
}

bool SoundSettings::BGMEnable() { return Settings::Number(BGM_SAVE_KEY) == 0; }
bool SoundSettings::SFXEnable() { return Settings::Number(SFX_SAVE_KEY) == 0; }
void SoundSettings::SetBGMOpenState(bool isOpen) { Store(BGM_SAVE_KEY, isOpen); }
void SoundSettings::SetSFXOpenState(bool isOpen) { Store(SFX_SAVE_KEY, isOpen); }

void SoundSettings::ResetSound() {
  SetBGMOpenState(true);
  SetSFXOpenState(true);
}

}  // namespace ui
