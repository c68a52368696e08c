// The corps trials: chapters of four levels with rules of their own, their boxes, the daily medals and their shop.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/list.h"
#include "features/challenges/corps/corps_widgets.h"
#include "ui/view.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class CorpsBattleShop;

class ViewCorps : public ui::View {
 public:
  // The row of CorpsBattle that was started last; 0: none. It is kept until the player logs out.
  static inline int LastBattleCorps = 0;

  PART(engine::List, ToggleTags);
  std::vector<engine::Ref<WidgetCropsLevel>> FIELD(WidgetCrops);
  std::vector<engine::Ref<WidgetCorpsBox>> FIELD(WidgetBoxs);  // one for each level, then the chapter's big box
  PART(engine::ProgressBar, SpriteProgressValue);
  PART(engine::Label, ChallengeCount, TotalAchievementNum);
  PART(engine::Button, BtnReceiveAchievement, BtnHelp);
  PART(engine::Object, BtnNotReceiveAchievement, ChallengeView, ShopView);
  PART(engine::Toggle, ToggleChallenge, ToggleShop);
  PART(ui::WidgetPlayTween, Rule);
  engine::Template FIELD(shop);  // is made when the player first turns to it

  void SetInfo();  // shows the chapter that the player is at
  void OpenChallenge() { ToggleChallenge->SetOn(true); }
  void OpenShop() {
    ToggleChallenge->SetOn(false);  // toggles exclude each other only after `Started()`
    ToggleShop->SetOn(true);
  }
  // Turns to a chapter, also a locked one, and points out its level `index`, from 0. At any time after SetInfo().
  void GotoLevel(int chapter, int index);
  void OpenLevel(int corpsBattleId);  // before the view's start: shows the level, and its detail if it is unlocked
  int Chapter() const { return mChapter; }
  void WidgetCropsLevelOnClickEvent(std::shared_ptr<CorpsLevel> level);  // opens its detail

 private:
  void GotoChapter(int chapter);
  engine::Routine<> ScrollToTab(engine::Ref<WidgetCorpsTab> tab);
  void UpdateWidgets(int chapter);
  void UpdateDailyBonus();
  void ShowShop(bool shown);
  engine::Routine<> ClaimDailyBonus();

  int mChapter = 0;
  engine::Ref<CorpsBattleShop> mShop;
};

}  // namespace features
