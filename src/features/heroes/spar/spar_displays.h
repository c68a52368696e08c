// Two ways to show a spar, for any screen.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "features/heroes/spar/spar_rules.h"

namespace features {

struct SparAttribute {
  std::string name, icon;
  int value = 0, nextValue = 0;  // the next is 0 at the full level
};
std::vector<SparAttribute> AttributesOf(const state::SparData& spar);  // none, one or two

// The spar in its frame, with the icons of its attributes. Widget/Spar/SparItemInfo is a ready one of 92 x 92 units.
class WidgetSparItemInfo : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteColor);
  OPTIONAL_PART(engine::Label, labelLevel, labelNum, labelName);
  OPTIONAL_PART(engine::Object, level);  // the background of the level; hidden for spars of the type COLOR
  OPTIONAL_PART(engine::Sprite, spriteProperty1, spriteProperty2);
  OPTIONAL_PART(engine::Button, buttonClick);

  void SetInfo(const state::SparData& spar, bool isCircle);
  void SetClickableInfo(SparPtr spar, engine::Callback<SparPtr> onClick);  // in the square frame
};

// Quality, level, name and attributes as texts. Its template is the owner's.
class WidgetSparInfomation : public engine::Component {
 public:
  PART(engine::Label, sparLevel, sparName, sparQuality);
  PART(engine::Label, sparAttribute1Name, sparAttribute1Num, sparAttribute2Name, sparAttribute2Num);

  void SetInfo(const state::SparData& data);
};

}  // namespace features
