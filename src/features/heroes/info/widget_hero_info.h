// A hero at a glance, for any screen. Widget/Hero/Portrait is a ready one of 84 x 84 units.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "features/heroes/info/widget_hero_sub_info.h"

namespace features {

class WidgetHeroInfo : public engine::Component {
 public:
  PART(engine::Sprite, spriteHead, spriteColor);
  PART(engine::Label, labelLevel);
  OPTIONAL_PART(engine::Sprite, spriteType, spriteStars, spriteRank, spriteCharacter);
  OPTIONAL_PART(engine::Label, labelBreak, labelName);
  OPTIONAL_PART(engine::ProgressBar, sliderExp);
  OPTIONAL_PART(engine::Button, button);  // the owner of this widget sets its click handler

  const HeroPtr& Hero() const { return mHeroData; }
  void SetInfo(HeroPtr data, bool largePortrait = false);
  virtual void UpdateInfo();

 protected:
  HeroPtr mHeroData;
  bool mLargePortrait = false;
};

}  // namespace features
