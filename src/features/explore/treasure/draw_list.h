// Every hero who may turn up in a treasure, and one of them in detail.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "engine/widgets/list.h"
#include "ui/view.h"

namespace features {

class WidgetTreasureDrawListUnit : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteHeroRank);
  PART(engine::Label, labelCharacterType);
  PART(engine::Toggle, toggleHero);

  void SetInfo(int heroId, engine::Callback<> chosen);
};

class ViewExploreTreasureDrawList : public ui::View {
 public:
  PART(engine::List, drawGrid);
  PART(engine::Picture, textureHeroBody);
  PART(engine::Sprite, spriteHeroFace, spriteHeroRank, spriteCharacterIcon, spriteSkillIcon);
  PART(engine::Label, labelHeroName, labelHeroDes, labelCharacterName, labelSkillName, labelSkillDes);
  PART(engine::Label, labelQualification);
  // ProgressBar::Value() is here the covered share of the bar, from its right end.
  PART(engine::ProgressBar, progressSTR, progressCMD, progressINT);

  // Opens on the hero at `index`, and tells `chosen` the index of each that the player picks.
  void SetInfo(int index, engine::Callback<int> chosen);

 private:
  void ShowHero(int hero);

  int mHero = 0;
};

}  // namespace features
