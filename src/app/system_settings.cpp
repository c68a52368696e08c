/*
 * Shows the current settings and applies each change as soon as a toggle reports it. A new
 * language is the exception: OnTapLanguage asks first, and then either changes it and restarts the
 * game or puts the old toggle back on. The announcements replace this view.
 */
#include "app/system_settings.h"

#include "app/announcements.h"
#include "app/game_mgr.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"
#include "ui/sound/sound_settings.h"
#include "ui/view_manager.h"
#include "ui/widgets/local.h"

namespace app {

using data::LocalizationMgr;
using ui::SoundSettings;
using ui::ViewManager;

COMPONENT(app::ViewSystemSettings, ui::View,
          (toggleBGM, toggleSFX, buttonReLogin, buttonAnnouncement, languages, credits))
VIEW(app::ViewSystemSettings, "View/ViewSystemSettings")

void ViewSystemSettings::OnStart() {
  credits->text = "Game Icons, CC BY 3.0 · Noto CJK, OFL";
  // The toggles get their values before their handlers, so filling in the view does not count as a
  // change by the player.
  toggleBGM->SetOn(SoundSettings::BGMEnable());
  toggleSFX->SetOn(SoundSettings::SFXEnable());
  toggleBGM->changed.Set({this, [this] { SoundSettings::SetBGMOpenState(toggleBGM->On()); }});
  toggleSFX->changed.Set({this, [this] { SoundSettings::SetSFXOpenState(toggleSFX->On()); }});
  buttonReLogin->click.Set(GameMgr::RestartGame);
  buttonAnnouncement->click.Set({this, &ViewSystemSettings::OnTapAnnouncement});
  for (size_t i = 0; i < languages.size(); ++i) {
    // The index is the language, so toggles, names and enum values must keep the same order.
    const auto language = data::Language::Type(i);
    languages[i]->GetObject().GetBelow<engine::Label>()->text = LocalizationMgr::LanguageNameDic.at(i);
    languages[i]->SetOn(language == LocalizationMgr::CurrentLanguage());
    languages[i]->changed.Set({this, [this, i, language] {
                                 // Choosing another language also turns the old toggle off; only
                                 // the one that is now on counts.
                                 if (languages[i]->On()) OnTapLanguage(language);
                               }});
  }
}

// What is shown changes at once; the game starts again for what code has written and the servers have sent.
void ViewSystemSettings::OnTapLanguage(data::Language::Type language) {
  // Also ends the way back from keep: turning the old toggle on may call its handler, which would
  // otherwise open the box again.
  if (language == LocalizationMgr::CurrentLanguage()) return;
  const auto change = [this, language] {
    ui::ChangeLanguage(language);
    // Covers the half second between the change of language and the restart.
    engine::InputLock::Hold(*this);
    After(0.5f, GameMgr::RestartGame);
  };
  // The language is still the old one when the player declines, so this finds the toggle to
  // restore.
  const auto keep = [this] { languages.at(LocalizationMgr::CurrentLanguage())->SetOn(true); };
  const std::string name(LocalizationMgr::LanguageNameDic.at(language));
  ViewManager::ShowMsgBox(data::Loc::Str(data::ERId::LOC_PAN_SYSTEM_SETTINGS_LANGUAGE_CHANGING, name), {this, change},
                          {this, keep});
}

void ViewSystemSettings::OnTapAnnouncement() {
  Close();
  ViewManager::Show<ViewAnnouncement>().SetInfo(GameServerData::GetActiveAllAnnounments());
}

}  // namespace app
