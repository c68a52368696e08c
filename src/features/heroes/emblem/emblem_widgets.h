// What the emblem screens are put together from. The templates lie in Widget/Emblem.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/label.h"
#include "features/heroes/emblem/emblem_rules.h"

namespace data {
struct BadgeRecord;
}

namespace features {

// The emblem itself, with its level as a Roman numeral. It shines the more, the higher it is.
class WidgetEmblem : public engine::Component {
 public:
  PART(engine::Sprite, spriteEmblemLevel, shine);

  void SetLevel(int level);
};

// What one level of an emblem gives.
class WidgetEmblemProperty : public engine::Component {
 public:
  PART(engine::Label, labelLevel, labelPropertyType, labelValues, labelTip);
  PART(engine::Object, activeProperty);
  PART(engine::Widget, content);

  static bool CanShow(const data::BadgeRecord& record);
  void SetInfo(int index, const data::BadgeRecord& record);
  void SetCheckState(bool isActive);
};

// The bar that fills while the smith works. It breaks off at 30 or 60 per cent unless he succeeds.
class WidgetEmblemRefiningProcess : public engine::Component {
 public:
  PART(engine::Label, labelPercent);
  PART(engine::ProgressBar, progressBar);

  engine::Routine<> Play(bool isSuccess);  // hides the bar at the end
};

// What a refining has brought or cost, in words.
class WidgetEmblemRefiningResult : public engine::Component {
 public:
  PART(engine::Label, labelResultTitle, labelFeatureValue);
  PART(engine::Sprite, spriteArrow);

  void SetInfo(int badgeId, emblem::RefiningResult result, int oldLevel, int currentLevel);  // a row of HeroBadge
};

}  // namespace features
