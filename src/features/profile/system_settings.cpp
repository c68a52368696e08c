/*
 * Connects the settings' toggles and buttons to the parts of the game they control. The sound
 * toggles write straight into SoundSettings, while a language has to be confirmed and then
 * restarts the game. News and gift codes open in place of this view.
 */
#include "features/profile/system_settings.h"

#include "app/game_mgr.h"
#include "app/landing/announcements.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"
#include "features/profile/cd_key.h"
#include "ui/sound/sound_settings.h"
#include "ui/view_manager.h"
#include "ui/widgets/local.h"

namespace features {

using app::GameMgr;
using data::LocalizationMgr;
using ui::SoundSettings;
using ui::ViewManager;

VIEW(features::ViewSystemSettings, ui::View, "View/ViewSystemSettings")

void ViewSystemSettings::OnStart() {
  credits->text = "Game Icons, CC BY 3.0 · Noto CJK, OFL";
  // The stored states go in before the handlers are attached, so setting them here cannot call the
  // setters.
  toggleBGM->SetOn(SoundSettings::BGMEnable());
  toggleSFX->SetOn(SoundSettings::SFXEnable());
  toggleBGM->changed.Set(SoundSettings::SetBGMOpenState);
  toggleSFX->changed.Set(SoundSettings::SetSFXOpenState);
  buttonReLogin->click.Set(GameMgr::RestartGame);
  buttonAnnouncement->click.Set(this, &ViewSystemSettings::OnTapAnnouncement);
  buttonCDKey->click.Set(this, &ViewSystemSettings::OnTapCDKey);
  for (size_t i = 0; i < languages.size(); ++i) {
    // The index itself is taken as the language, so the order of the toggles must match the enum,
    // and LanguageNameDic needs an entry for each toggle.
    const auto language = data::Language::Type(i);
    languages[i]->GetObject().GetBelow<engine::Label>()->text = LocalizationMgr::LanguageNameDic.at(i);
    languages[i]->SetOn(language == LocalizationMgr::CurrentLanguage());
    languages[i]->changed.Set(this, [this, language](bool on) {
      // A change of language also switches a toggle off; only the one that goes on may start the
      // routine.
      if (on) Run(OnTapLanguage(language));
    });
  }
}

// Fixed texts change at once. The restart renews the texts that code has built or a server has sent.
engine::Routine<> ViewSystemSettings::OnTapLanguage(data::Language::Type language) {
  // This also ends the call that may come from switching the current language's toggle back on
  // below, so that a refusal cannot ask again.
  if (language == LocalizationMgr::CurrentLanguage()) co_return;
  const std::string name(LocalizationMgr::LanguageNameDic.at(language));
  if (!co_await ui::Confirm(data::Loc::Str(data::ERId::LOC_PAN_SYSTEM_SETTINGS_LANGUAGE_CHANGING, name)))
    co_return languages.at(LocalizationMgr::CurrentLanguage())->SetOn(true);
  ui::ChangeLanguage(language);
  // Lives until the routine ends, so no tap gets in between the change of language and the
  // restart.
  const engine::InputLock lock;
  co_await engine::Seconds(0.5f);
  GameMgr::RestartGame();
}

void ViewSystemSettings::OnTapAnnouncement() {
  Close();
  ViewManager::Show<app::ViewAnnouncement>().SetInfo(app::GameServerData::GetActiveAllAnnounments());
}

void ViewSystemSettings::OnTapCDKey() {
  Close();
  ViewManager::Show<ViewCDKey>();
}

}  // namespace features
