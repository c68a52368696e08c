// The screen of one hero whom the player owns: he stands on the left, one of three pages lies on the right, and all the
// player's heroes wait in a strip below. Open it with Screens::Open(screen::HeroInfo{hero, page}).
#pragma once
#include "engine/widgets/layout.h"
#include "engine/widgets/list.h"
#include "features/heroes/info/widget_hero_info.h"
#include "features/home/hud/hud_widgets.h"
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
  enum class Page { Unknown, Ability, Equipment, Spar };

  PART(engine::Label, labelBattleSoul, labelGold, labelGem, labelSparDust);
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
  PART(engine::Object, stage);        // the hero with his plates; the spar page needs its room
  PART(engine::Object, celebration);  // at his feet
  std::vector<engine::Ref<WidgetScrollerBarHeroInfo>> scrollerBarHeroes;  // the strongest first, as when it opened

  void SetInfo(HeroPtr heroData, Page page);
  const HeroPtr& Hero() const { return mHeroData; }
  Page CurrentPage() const { return mCurrentPage; }

  void UpdateInfo() override;                // counters and the hero's plates, but not the page
  void UpdateInfo(int oldGold, int oldGem);  // the same, and these two roll
  void UpdateSoulByRoll(int startValue, int endValue);
  void UpdateGemNum();
  void UpdateLabelSparDust(int sparDust);
  void Celebrate();  // the hero cheers in a burst of light: for any step up

  void OnTapScrollBarHero(HeroPtr heroData);
  void TutorialTapSpar(engine::Callback<> callback);

  void OnCreate() override;
  void OnStart() override;
  void OnStartTweenFinished() override;

 private:
  // A refresh does not cut short a roll that is on its way to the same value.
  struct Counter {
    void Set(int value);
    void Roll(int from, int to);

    RollingCounter number;
    int goal = -1;
  };

  void BuildScroller();
  void UpdateBars();
  void UpdateHero();
  void OpenPage(Page page);
  void TurnScroller(int bars);
  void OnTapGoldPlus();

  Page mCurrentPage = Page::Unknown;
  Counter mSoul, mGold, mGem;
  HeroPtr mHeroData;
  engine::Ref<WidgetHeroSubInfo> mCurrentSubInfo;
};

// Rolls the player's total power up from this value, at the foot of the screen: there it hides no number.
void ShowPowerSince(int oldPower);

// The music is silent from now until the view closes.
void HushMusicFor(ui::View& view);

}  // namespace features
