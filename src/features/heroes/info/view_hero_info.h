// The screen of one hero whom the player owns: he stands on the left, one of three pages lies on the right, and all the
// player's heroes wait in a strip below. Open it with Screens::Open(screen::HeroInfo{hero, page}).
#pragma once
#include "engine/widgets/layout.h"
#include "engine/widgets/list.h"
#include "features/heroes/info/widget_hero_info.h"
#include "features/home/screens.h"
#include "features/shops/base/purse.h"
#include "ui/view.h"

namespace features {

class HeroPresenter;
class WidgetHeroAbility;
class WidgetHeroEquipment;
class WidgetHeroSpar;

// A hero of the strip. The chosen one stands higher.
class WidgetScrollerBarHeroInfo : public WidgetHeroInfo {
 public:
  PART(engine::Object, imgLevel, lifted);
  PART(engine::Toggle, toggle);

  void SetNull();  // an empty place
  void Started() override;
};

class ViewHeroInfo : public ui::View {
 public:
  using Page = screen::HeroInfo::Page;

  PART(WidgetPurse, labelBattleSoul, labelGold, labelGem, labelSparDust);
  PART(engine::List, mainAttributes);
  PART(engine::Label, labelHeroName, labelHeroType, labelHeroFightPower, labelQualification);
  PART(engine::Sprite, spriteHeroRank, spriteHeroStars, spriteHeroType, spriteAura);
  PART(engine::RadioButton, buttonAbility, buttonEquipment, buttonSpar);
  PART(engine::Button, buttonGoldPlus, buttonBattleSoul, buttonPrev, buttonNext, buttonMasterPower);
  PART(WidgetHeroAbility, ability);
  PART(WidgetHeroEquipment, equipment);
  PART(WidgetHeroSpar, spar);
  PART(HeroPresenter, heroPresenter);
  PART(engine::ScrollView, heroScrollView);
  PART(engine::Grid, heroBarGrid);
  engine::Template FIELD(heroScrollBarWidgetPrefab);
  PART(engine::Object, battleSoulLabel, sparDustLabel, equipmentUnlock, sparUnlock);
  PART(engine::Object, stage);        // the hero with his name plates; hidden on the spar page, which needs the room
  PART(engine::Object, celebration);  // at his feet
  std::vector<engine::Ref<WidgetScrollerBarHeroInfo>> scrollerBarHeroes;  // the strongest first, as when it opened

  void SetInfo(HeroPtr heroData, Page page);
  const HeroPtr& Hero() const { return mHeroData; }
  Page CurrentPage() const { return mCurrentPage; }

  void UpdateInfo() override;  // the hero's plates, the strip and the open page
  void Celebrate();            // the hero cheers in a burst of light: for any step up

  void OnTapScrollBarHero(HeroPtr heroData);
  void TutorialTapSpar(engine::Callback<> callback);

  void OnStart() override;
  void OnStartTweenFinished() override;

 private:
  void BuildScroller();
  void UpdateHero();
  void OpenPage(Page page);
  void TurnScroller(int bars);

  Page mCurrentPage = Page::Ability;
  HeroPtr mHeroData;
  engine::Ref<WidgetHeroSubInfo> mCurrentSubInfo;
};

// Shows the rise of the total fight power since `oldPower`: over the name of the hero on the stage, else at the foot of
// the screen.
void ShowPowerSince(int oldPower);

}  // namespace features
