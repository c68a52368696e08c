// The inn: the dig for treasure, the feast and the spar draw, as pages below the player's balances.
#pragma once
#include "features/explore/meal/meal_page.h"
#include "features/explore/spar/spar_page.h"
#include "features/explore/treasure/draw_page.h"
#include "features/explore/treasure/result_page.h"
#include "features/shops/base/purse.h"
#include "ui/view.h"

namespace features {

enum class ExploreTreasurePage { UNKOWN, NORMAL, VIP, TREASURE, MEAL, SPAR, COUNT };

class ViewExploreTreasure : public ui::View {
 public:
  static inline int TotalEnter = 0;  // in this run of the program; the landlady chooses her line by it

  PART(engine::Label, labelName);
  PART(WidgetPurse, labelBattleSoul, labelGold, labelGem);
  PART(engine::Button, buttonBattleSoulPlus, buttonGoldPlus, buttonGemPlus, buttonBack);
  PART(engine::Object, textureBgCharacter);
  PART(engine::Sprite, spriteBgMask);
  PART(WidgetExploreTreasureNormal, widgetExploreTreasureNormal);
  PART(WidgetExploreTreasureVip, widgetExploreTreasureVip);
  PART(WidgetExploreTreasure, widgetExploreTreasure);
  PART(WidgetExploreMeal, widgetExploreMeal);
  PART(WidgetExploreSpar, widgetExploreSpar);
  OPTIONAL_PART(engine::Object, objFxUiSmoke);

  // To open the screen at one of these pages, call them from `afterStartTween`.
  void EnterMeal();
  void EnterSpar();
  // Goes back to the first page, and from there closes the screen.
  void OnTapBack();
  ExploreTreasurePage CurrentPage() const { return mCurrentPage; }
  WidgetExploreTreasureNormal& HomePage() const;  // in the layout of the player's VIP level

  void UpdateInfo() override;
  void OnCreate() override;
  void OnStart() override;
  void OnStartTweenFinished() override;
  void OnClose() override;

 private:
  void InitEnter();
  void OnTapExplore(bool isNet);
  void OnTapSpar();
  void SwitchTo(ExploreTreasurePage which, ExplorePage& page, int title);
  engine::Routine<> GoBack();

  ExploreTreasurePage mCurrentPage = ExploreTreasurePage::UNKOWN;
  engine::Ref<ExplorePage> mPage;
  engine::RoutineRef mBack;
  engine::Colour mHomeMask;
};

}  // namespace features
