// Music, sounds, language, news, gift codes, and the way back to the title.
#pragma once
#include "data/localisation.h"
#include "ui/view.h"

namespace features {

class ViewSystemSettings : public ui::View {
 public:
  PART(engine::Toggle, toggleBGM, toggleSFX);
  PART(engine::Button, buttonReLogin, buttonAnnouncement, buttonCDKey);
  std::vector<engine::Ref<engine::Toggle>> FIELD(languages);  // in the order of data::Language
  PART(engine::Label, credits);                               // names and licences, the same in every language

  void OnStart() override;

 private:
  engine::Routine<> OnTapLanguage(data::Language::Type language);
  void OnTapAnnouncement();
  void OnTapCDKey();
};

}  // namespace features
