// The events screen: a column of toggles, and one page for each kind of present. A page fills itself when it is shown.
#pragma once
#include "ui/view.h"

namespace features {

// A toggle of the column. Its template is Widget/Events/Toggle.
class WidgetEventToggle : public engine::Toggle {
 public:
  PART(engine::Label, label);
  PART(engine::Object, IMG_Red_Point);
};

class ViewEvents : public ui::View {
 public:
  PART(engine::Label, describe1, describe2);
  PART(WidgetEventToggle, toggleDailyReward, toggleLoveHeroReward, toggleSevenReward, levelReward, toggleFirstPurchase,
       toggleGetEnergy, toggleFst50Recharge);
  PART(WidgetEventToggle, toggleRechargeDaily, toggleRechargeAll, toggleConsumeDaily, toggleConsumeAll,
       toggleSingleRecharge);
  PART(engine::Object, pageDailyReward, pageLoveHeroReward, pageSevenReward, pageLevelReward, pageFirstPurchase,
       pageGetEnergy, pageFst50Recharge, pageRechargeConsume);

  // Both open their page instead of the daily one, and may be called right after Show(). Only the first call counts.
  void TapFirstPurchase() { SelectOnce(*toggleFirstPurchase); }
  void GotoFirst50Recharge() { SelectOnce(*toggleFst50Recharge); }

  void OnStart() override;
  void CheckHints();  // the red points; once a second

 private:
  std::array<WidgetEventToggle*, 5> ServerToggles() const;  // by event type, from 1
  void InitRechargeConsumeToggle();
  void OpenRechargeConsumePage(int type);
  void ShowPage(engine::Object& page, const std::string& first, const std::string& second);
  void SelectOnce(WidgetEventToggle& toggle);

  engine::Ref<engine::Object> mCurrentPage;
  engine::Ref<WidgetEventToggle> mAskedFor;
};

}  // namespace features
