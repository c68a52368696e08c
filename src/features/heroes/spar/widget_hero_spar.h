// The spar page of the hero screen: the hero's four slots around his emblem, and the backpack. Its template is
// Widget/Spar/Page.
//
// The page keeps no copy of who wears which spar: the answer to a call changes GameData, and the page is drawn anew.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "features/heroes/info/widget_hero_sub_info.h"
#include "features/heroes/spar/spar_backpack.h"
#include "features/heroes/spar/spar_slot.h"

namespace features {

class WidgetHeroSparBreakDownQuick;
class WidgetSparDetail;
class WidgetSparEmblemUpgrade;
class WidgetSparRules;
class WidgetSparSuit;

class WidgetHeroSpar : public WidgetHeroSubInfo {
 public:
  static constexpr size_t MAX_BREAK_NUM = 10000;

  PART(engine::Label, labelHeroName, labelUnlockTipsDes, labelGetGranuleNum, labelEmblemLevelNum);
  PART(engine::Sprite, spriteEmblemRomanLevel);
  PART(engine::Button, buttonRules, buttonEmblemRefining, buttonSparSuit, buttonSparBreakDown, buttonGotoShop);
  PART(engine::Button, buttonBreakDownCancel, buttonBreakDownConfirm, buttonBreakDownOneKey);
  PART(engine::Object, unlockTips, breakDownDetail, hint);
  std::vector<engine::Ref<WidgetSparRefiningItem>> FIELD(refiningItems);  // slots 1 to 4
  std::vector<engine::Ref<WidgetSparRefiningSlotProgress>> FIELD(widgetRefiningSlotProgresses);
  PART(WidgetSparBackPack, widgetSparBackPack);
  // The panels lie over the whole screen. Each is null until it has been opened once.
  engine::Ref<WidgetSparRules> widgetSparRules;
  engine::Ref<WidgetSparDetail> widgetSparDetail;
  engine::Ref<WidgetSparSuit> widgetSparSuit;
  engine::Ref<WidgetSparEmblemUpgrade> widgetSparEmblemUpgrade;
  engine::Ref<WidgetHeroSparBreakDownQuick> widgetSparBreakDownOneKey;

  void SetInfo(ViewHeroInfo* view, HeroPtr heroData) override;
  void UpdateInfo() override;         // emblem, its panel, slots and the backpack's present page
  void ShowChange(bool toFirstPage);  // call it after a change: updates the whole screen
  WidgetSparRefiningItem& GetRefiningSlot(int index) const { return *refiningItems.at(index - 1); }

  void OnTapSpar(SparPtr spar);  // for the backpack: opens the spar's detail, or ticks it to be broken down
  void OpenDetail(SparPtr spar, int slot);
  void OnTapRules();
  void OnTapSparSuit();
  void OnTapEmblemRefining();
  void OnTapGotoShop();

  void DragStartCheckRefiningItem(HeroSparType sparType);
  void DragOverCheckRefiningItem();
  engine::Routine<> PutIn(SparPtr spar, int slot);  // sets it, or swaps it for the one that is there
  void TutorialPutIn(SparPtr spar, int slot);       // on the client only

  bool OpenBreak() const { return mBreaking; }
  void OnTapSparBreakDown() { SetBreakMode(true); }
  void OnTapSparBreakDownCancel();
  engine::Routine<> OnTapSparBreakDownConfirm();
  void OnTapSparBreakDownOneKey();

  void Created() override;

 private:
  template <class Panel>
  Panel& Need(engine::Ref<Panel>& panel, std::string_view path);
  void ShowSlots();
  void Celebrate(int slot, int oldPower);
  engine::Routine<> Embed(SparPtr spar, int slot);
  engine::Routine<> Replace(SparPtr spar, SparPtr worn, int slot);

  void SetBreakMode(bool on);
  void ShowTicks();
  engine::Routine<> Tick(SparPtr spar);
  engine::Routine<> BreakDown(SparList spars);

  SparList mBreakItems;  // in the order in which they were ticked
  bool mBreaking = false;
};

}  // namespace features
