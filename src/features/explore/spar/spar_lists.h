// The lists of the spar draw: what has just been drawn, what was drawn before, and all that there is.
#pragma once
#include <deque>

#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list.h"
#include "features/heroes/spar/spar_displays.h"
#include "state/heroes/spar_data.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

// The four latest draws in a strip, the oldest at the left. New ones come one at a time and push it out.
class WidgetExploreSparRecent : public engine::Component {
 public:
  static constexpr int MAX_COUNT = 5;  // when there are so many entries, the oldest is removed

  PART(engine::Grid, tableRecent);
  engine::Template FIELD(WidgetRecent);  // a label

  void ShowHistory();
  void Add(const std::vector<state::SparData>& spars);
  void Hidden() override;

 private:
  void Append(const state::SparData& spar);
  engine::Routine<> ShowWaiting();

  std::deque<state::SparData> mWaiting;
  engine::RoutineRef mShowing;
};

class WidgetExploreSparHistory : public ui::WidgetPlayTween {
 public:
  PART(engine::List, gridHistory);
  PART(engine::Label, labelEmpty);

  void Open();
};

// One kind of spar: the slots that it fits, its attributes at level 1 and what the next level adds to them.
class WidgetExploreSparDropListDes : public engine::Component {
 public:
  struct AttributeLine {
    engine::Ref<engine::Label> name, value, growth;
  };

  PART(WidgetSparItemInfo, sparInfo);
  PART(engine::Label, labelName, labelAttributeDes);
  PART(engine::Object, slots);
  PART(engine::Sprite, spriteFirstSlot, spriteSecondSlot);
  AttributeLine FIELD(AttributeLineUp), FIELD(AttributeLineDown);

  void SetInfo(const state::SparData& spar);

 private:
  void CheckSlot(state::HeroSparType type);
};
RECORD(WidgetExploreSparDropListDes::AttributeLine, (name, value, growth))

// Every stone, by colour. It keeps filter and choice from one opening to the next.
class WidgetExploreSparDropList : public ui::WidgetPlayTween {
 public:
  PART(engine::Toggle, buttonAll, buttonRed, buttonYellow, buttonBlue, buttonGreen, buttonPurple, buttonOrange);
  PART(engine::List, sparGrid, sparBgGrid);
  PART(WidgetExploreSparDropListDes, dropListDes);

  void Open();

 private:
  void TapTag(state::HeroSparType type);

  state::HeroSparType mCurrentSparType = state::HeroSparType::Unknown;
};

}  // namespace features
