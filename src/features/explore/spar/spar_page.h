// The spar draw: five boxes of rising worth. Only the current one opens, and the server says which comes next.
#pragma once
#include "features/explore/explore_page.h"
#include "features/explore/spar/spar_lists.h"

namespace features {

class WidgetExploreSparBox : public engine::Component {
 public:
  enum class BoxState { Unknown, NOTOPEN, OPENNING, OPENED, Count };

  PART(ExploreChest, chest);
  PART(engine::PlayTween, toy, itemAllPos);  // toy moves the chest, itemAllPos the spars above it
  PART(engine::Object, spriteHighlight, spriteMask);
  PART(engine::Button, buttonBox);
  PART(WidgetSparItemInfo, itemInfo, itemBackUpInfo);
  PART(engine::Particles, particleRibbon);

  BoxState State() const { return mState; }
  void Forget();  // hides the spars of the last visit; the next SetState() then draws the box anew
  void SetState(BoxState state);
  // Opens the chest, and shows the first two spars above it.
  engine::Routine<> BoxOpenSuccess(std::vector<state::SparData> spars);

 private:
  BoxState mState = BoxState::Unknown;
};

class WidgetExploreSpar : public ExplorePage {
 public:
  PART(engine::Label, labelFreeTime, labelOwnKey, labelGoldPrice, labelGemPrice);
  PART(engine::Button, buttonHistory, buttonRules, buttonUnlock, buttonUnlockDisable, buttonDropList);
  PART(WidgetExploreSparRecent, widgetSparRecent);
  std::vector<engine::Ref<WidgetExploreSparBox>> FIELD(widgetSparBoxs);
  PART(WidgetExploreSparHistory, widgetSparHistory);
  PART(ui::WidgetPlayTween, widgetSparRule);
  PART(WidgetExploreSparDropList, widgetDropList);
  PART(engine::Object, consumeKey, consumeGem, vip0_4, vip5_7, vip7_15);
  PART(engine::Particles, activeSilverBoxEffects);

  void Open();
  void UpdateInfo() override;
  void Created() override;

 private:
  void UpdateBoxState();
  engine::Routine<> OnTapBox(int boxIndex);
  engine::Routine<> OnTapUnlock();
};

}  // namespace features
