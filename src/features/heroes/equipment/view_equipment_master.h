// A hero's equipment master: its level, the evolve level that all four pieces need for the next one, and the bonuses of
// both.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/heroes/info/widget_hero_sub_info.h"
#include "ui/view.h"

namespace features {

// One piece. It is ticked if its evolve level is above the lowest one, which holds the master back.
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
