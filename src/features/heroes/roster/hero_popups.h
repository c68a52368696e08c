// Small popups about any hero, whether the player has him or not. The folder ui/ reaches them through ui::HeroPort.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "ui/boxes/tooltip.h"
#include "ui/view.h"

namespace features {

class ViewHeroInfoPopup : public ui::View {
 public:
  PART(engine::Sprite, spriteHeroFace, spriteHeroRank, spriteHeroIcon, spriteCharacterIcon, spriteSkillIcon);
  PART(engine::Picture, textureHeroBody);
  PART(engine::Label, labelHeroName, labelHeroDes, labelCharacterName, labelSkillName, labelSkillDes,
       labelQualification);
  PART(engine::Button, buttonGoto);
  PART(engine::ProgressBar, progressSTR, progressCMD, progressINT);  // dark covers over the unfilled parts of the bars

  void SetInfo(int heroId);
};

class WidgetHeroTooltip : public ui::Tooltip {
 public:
  PART(engine::Label, labelName, labelLevel, labelCharcter, labelDesc);

  void SetInfo(int heroId, int level, int character);
};

}  // namespace features
