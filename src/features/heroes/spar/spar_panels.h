// The panels that open over the spar page, other than a spar's detail.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/heroes/spar/spar_rules.h"
#include "ui/widgets/widget_play_tween.h"

namespace data {
struct SparSuitRecord;
}

namespace features {

// Opens the panel with tween group 101, and closes it with 201.
void OpenOverView(ui::WidgetPlayTween& panel);

// A help text, all of which stands in its template. Other pages use it too: see Widget/Spar/Rules.
class WidgetSparRules : public ui::WidgetPlayTween {
 public:
  using WidgetPlayTween::SetInfo;
  void SetInfo();
};

class WidgetSparSuitUnit : public engine::Component {
 public:
  PART(engine::Label, labelQuality, labelCount, labelHP, labelATK, labelDEF, labelINT, labelRES);
  PART(engine::Sprite, spriteQuality);
  PART(engine::Object, normal, mark);

  void SetInfo(bool isMark, const data::SparSuitRecord& suitRecord);
};

// The bonuses for spars of one quality; the one that the hero has is marked.
class WidgetSparSuit : public ui::WidgetPlayTween {
 public:
  using WidgetPlayTween::SetInfo;
  PART(engine::List, sparSuitUnits);

  void SetInfo(const SparList& worn);
};

// One kind of spar in the quick break-down.
class WidgetSparQuickChoice : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Label, labelNum);
};

// Breaks whole kinds of spars down in one go.
class WidgetHeroSparBreakDownQuick : public ui::WidgetPlayTween {
 public:
  using WidgetPlayTween::SetInfo;
  std::vector<engine::Ref<WidgetSparQuickChoice>> FIELD(choices);  // in the order of spar::QuickLists
  PART(engine::Label, labelGranileNum);
  PART(engine::Button, buttonBreakDown);

  void SetInfo(spar::QuickLists lists, engine::Callback<SparList> breakDown);
  void UpdateInfo();
  void OnTapBreakDown();

 private:
  SparList Chosen() const;

  spar::QuickLists mLists;
  engine::Callback<SparList> mBreakDown;
};

}  // namespace features
