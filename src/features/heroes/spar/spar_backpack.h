// The spars that no hero wears: pages of sixteen, a filter by colour, and the pieces that are dragged from there.
#pragma once
#include "engine/widgets/drag_item.h"
#include "engine/widgets/list.h"
#include "features/heroes/spar/spar_displays.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetHeroSpar;

class WidgetSparItem : public WidgetSparItemInfo {
 public:
  PART(engine::DragItem, dragItem);
  PART(engine::Sprite, checkBox);

  // While the page breaks spars down, the item has a tick box and cannot be dragged.
  void SetInfo(WidgetHeroSpar& page, SparPtr spar);
  const SparPtr& ItemSpar() const { return mSpar; }

  // For a tutorial that drags the item itself, by changing the `shift` of its widget. EventClone() draws the item above
  // everything. EventDragDropRelease() puts it back, and sets the spar on the client only; it returns false if
  // `surface` is not an open, empty slot that the spar fits.
  void EventClone();
  void EventDragDropStart();
  void EventDragDropEnd();
  bool EventDragDropRelease(engine::Object* surface);
  void TutorialClick();

  void Created() override;

 private:
  engine::Routine<> DragRelease(engine::Object* surface);

  engine::Ref<WidgetHeroSpar> mPage;
  SparPtr mSpar, mCarried;  // mCarried: the dragged one, even if another finger turns the page
};

class WidgetSparSelectType : public ui::WidgetPlayTween {
 public:
  using WidgetPlayTween::SetInfo;
  std::vector<engine::Ref<engine::Button>> FIELD(buttons);  // all, then the colours in the order of HeroSparType
  PART(engine::Object, selected);                           // lies on the button of the present filter

  void SetInfo(HeroSparType current, engine::Callback<HeroSparType> select);
};

class WidgetSparBackPack : public engine::Component {
 public:
  static constexpr int MAX_COUNT = 16;

  PART(engine::Object, gridParent);
  engine::Template FIELD(widgetPrefab);
  PART(engine::Button, buttonPrev, buttonNext, buttonSparType);
  PART(engine::Label, labelPage, labelTitleType, labelEmpty);
  PART(WidgetSparSelectType, widgetSparSelectType);
  std::int64_t TopSparId = 0, SecondSparId = 0;  // a tutorial pins these spars to the first two places; 0: none

  void SetInfo(WidgetHeroSpar& page);  // shows the first page
  void UpdateItems() { ShowPage(mCurrentPage); }
  WidgetSparItem& GetTopItem() const { return *mItems.at(0); }

  void OnTapPrev() { ShowPage(mCurrentPage - 1); }
  void OnTapNext() { ShowPage(mCurrentPage + 1); }
  void OnTapSparType();
  void TapSparTypeCallback(HeroSparType sparType);

 private:
  void ShowPage(int page);  // shows the nearest page if there is no such page

  engine::Ref<WidgetHeroSpar> mPage;
  std::vector<engine::Ref<WidgetSparItem>> mItems;
  HeroSparType mCurrentSelectType = HeroSparType::ALL;
  int mCurrentPage = 0;
};

}  // namespace features
