#include "features/profile/system_settings.h"

#include "app/game_mgr.h"
#include "app/landing/announcements.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"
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
  toggleBGM->SetOn(SoundSettings::BGMEnable());
  toggleSFX->SetOn(SoundSettings::SFXEnable());
  toggleBGM->changed.Set(SoundSettings::SetBGMOpenState);
  toggleSFX->changed.Set(SoundSettings::SetSFXOpenState);
  buttonReLogin->click.Set(GameMgr::RestartGame);
  buttonAnnouncement->click.Set(this, &ViewSystemSettings::OnTapAnnouncement);
  for (size_t i = 0; i < languages.size(); ++i) {
    const auto language = data::Language::Type(i);
    languages[i]->GetObject().GetBelow<engine::Label>()->text = LocalizationMgr::LanguageNameDic.at(i);
    languages[i]->SetOn(language == LocalizationMgr::CurrentLanguage());
    languages[i]->changed.Set(this, [this, language](bool on) {
      if (on) Run(OnTapLanguage(language));
    });
  }
}

// What is shown changes at once; the game starts again for what code has written and the servers have sent.
engine::Routine<> ViewSystemSettings::OnTapLanguage(data::Language::Type language) {
  if (language == LocalizationMgr::CurrentLanguage()) co_return;
  const std::string name(LocalizationMgr::LanguageNameDic.at(language));
  if (!co_await ui::Confirm(data::Loc::Str(data::ERId::LOC_PAN_SYSTEM_SETTINGS_LANGUAGE_CHANGING, name)))
    co_return languages.at(LocalizationMgr::CurrentLanguage())->SetOn(true);
  ui::ChangeLanguage(language);
  const engine::InputLock lock;
  co_await engine::Seconds(0.5f);
  GameMgr::RestartGame();
}

void ViewSystemSettings::OnTapAnnouncement() {
  Close();
  ViewManager::Show<app::ViewAnnouncement>().SetInfo(app::GameServerData::GetActiveAllAnnounments());
}

}  // namespace features
