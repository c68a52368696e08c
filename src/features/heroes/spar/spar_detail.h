// One spar in full: its attributes now and at the next level, with the buttons that upgrade it and take it out of its
// slot. A spar of the type COLOR has only a description.
#pragma once
#include "engine/widgets/list.h"
#include "features/heroes/spar/spar_displays.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetHeroSpar;

// An attribute, or the level, before and after the next upgrade.
class WidgetSparDetailLine : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon);
  PART(engine::Label, labelTitle, labelCurrentValue, labelNextValue);
  PART(engine::Object, next);
};

class WidgetSparDetail : public ui::WidgetPlayTween {
 public:
  using WidgetPlayTween::SetInfo;
  PART(WidgetSparItemInfo, widgetSparItemInfo);
  PART(engine::Sprite, spriteGlow);
  PART(engine::Label, labelSparName, labelSparLevel, labelSparDes);
  PART(engine::List, attributes);
  PART(engine::Object, card, heading, levelFull, upgrade, specialConsume, unload);
  float FIELD(height, 0), FIELD(colorHeight, 0);  // of the card: with buttons; without them, for type COLOR
  PART(engine::Label, labelUpdateConsumePrice, labelSpecialConsumePrice, labelRemoveConsumePrice);
  PART(engine::Button, buttonUpdate, buttonRemove);
  PART(engine::PlayTween, levelUpTween);

  // `slotIndex` is 0 for a spar of the backpack.
  void SetInfo(WidgetHeroSpar& page, SparPtr spar, int slotIndex);
  void UpdateInfo();
  engine::Routine<> OnTapUpdate();
  engine::Routine<> OnTapUnload();
  // Raises the level on the client only. The dust counter shows the price as paid.
  void TutorialUpgrade();

 private:
  void ShowAttributes();
  void ShowPrices();
  void Celebrate();

  engine::Ref<WidgetHeroSpar> mPage;
  SparPtr mSpar;
  int mSlotIndex = 0;
};

// Asks the player, with `text`, whether he pays to take a spar out. False also when he lacks the gems, which he is
// told.
engine::Routine<bool> AgreesToRemovePrice(int gems, int text);

}  // namespace features
