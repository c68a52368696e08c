// Music, sounds, language, news, and the way back to the title.
#pragma once
#include "data/localisation.h"
#include "ui/view.h"

namespace app {

class ViewSystemSettings : public ui::View {
 public:
  engine::Ref<engine::Toggle> toggleBGM, toggleSFX;
  engine::Ref<engine::Button> buttonReLogin, buttonAnnouncement;
  std::vector<engine::Ref<engine::Toggle>> languages;  // in the order of data::Language
  engine::Ref<engine::Label> credits;                  // names and licences, the same in every language

  void OnStart() override;

 private:
  void OnTapLanguage(data::Language::Type language);
  void OnTapAnnouncement();
};

}  // namespace app
