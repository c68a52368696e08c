// Small presentations of a hero, whom the player need not own. The room below reaches them through ui::HeroPort.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "state/heroes/player_hero_data.h"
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
  PART(engine::ProgressBar, progressSTR, progressCMD, progressINT);  // dark covers: they hide what he lacks

  void SetInfo(int heroId);
};

class WidgetHeroTooltip : public ui::Tooltip {
 public:
  PART(engine::Label, labelName, labelLevel, labelCharcter, labelDesc);

  void SetInfo(int heroId, int level, int character);
};

// A hero in a list to choose from. Widget/Hero/SelectIcon is a ready one; its owner shows the tick and the mask.
class WidgetSelectHeroIcon2 : public engine::Component {
 public:
  OPTIONAL_PART(engine::Label, labelLevel, labelCharacterName, labelCharacterJob, labelBattlePower, labelBadgeLevel);
  OPTIONAL_PART(engine::Sprite, spriteHeroIcon, spriteHeroIconColor, spriteRank, spriteStar, spriteCheckBoxBg,
                spriteCheckBox);
  OPTIONAL_PART(engine::Object, mask);
  PART(engine::Button, buttonClick);

  void SetInfo(const state::PlayerHeroData& data, engine::Callback<WidgetSelectHeroIcon2&> clickCB);
  int HeroId() const { return mHeroId; }

 private:
  int mHeroId = 0;
};

}  // namespace features
