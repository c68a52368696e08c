// A hero's equipment master: its level, the grade that all four pieces need for the next one, and what that brings.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/heroes/info/widget_hero_sub_info.h"
#include "ui/view.h"

namespace features {

// One piece; ticked when it is already past the grade that holds the master back.
class WidgetHeroEquipmentMaster : public engine::Component {
 public:
  PART(engine::Label, labelLevel, labelName);
  PART(engine::Sprite, spriteItemColor, spriteItem, spriteCheckBox);

  void SetInfo(const state::EquipmentData& data, int lowestEvolve);
};

class ViewEquipmentMaster : public ui::View {
 public:
  static constexpr int TopLevel = 10;

  PART(engine::Label, labelMasterPower, labelMasterLevel, labelDesc, labelMPBefore, labelMPAfter);
  PART(WidgetHeroEquipmentMaster, weapon, helmet, armor, boots);
  PART(engine::List, values);

  void SetInfo(const HeroPtr& hero);
  static std::string GetColorStr(int nextEvolve);  // colour markup
};

}  // namespace features
