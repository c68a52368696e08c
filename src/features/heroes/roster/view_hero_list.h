// The list of heroes, a card for each. At the top are those whom the player has or can recruit, below them those for
// whom he still collects pennants.
#pragma once
#include "engine/widgets/layout.h"
#include "engine/widgets/list.h"
#include "features/heroes/roster/hero_list_data.h"
#include "features/home/screens.h"
#include "ui/view.h"

namespace features {

// A piece of kit on a card: fitted, ready to be fitted, or missing.
class WidgetHeroCardBreakItem : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteColor, spritePlus);

  void SetInfo(const state::HeroData& data, int resourceIndex);
};

class WidgetHeroCard : public engine::Component {
 public:
  PART(engine::Object, lockedRoot, unlockedRoot, spriteUpgradeOrEvolve, canSummon);
  PART(engine::Sprite, spriteHeadPad, spriteHeroHead, spriteHeadMask, spriteHeroRank, spriteHeroType, spriteCharacter,
       spriteInfoHeroStar);
  PART(engine::Label, heroName, labelInfoHeroLevel, sliderText);
  PART(engine::ProgressBar, sliderEmblem);
  PART(engine::Button, button);
  std::vector<engine::Ref<WidgetHeroCardBreakItem>> FIELD(breakItems);

  void SetInfo(const HeroListData& data);
  const HeroListData& Data() const { return mData.value(); }

 private:
  void ShowOwned(const state::HeroData& hero);

  std::optional<HeroListData> mData;
};

class ViewHeroList : public ui::View {
 public:
  PART(engine::Label, labelTotal, labelTotalPower);
  PART(engine::Toggle, buttonAll, buttonStr, buttonCmd, buttonInt);
  PART(engine::Grid, unlockHeroGrid, lockedHeroGrid);
  PART(engine::Object, seperationLine);
  PART(engine::ScrollView, scrollView);
  engine::Template FIELD(widgetHeroPrefab);

  int topHeroId = 0;                                                  // this hero's card comes first; 0: none
  screen::HeroInfo::Page GotoPage = screen::HeroInfo::Page::Ability;  // on which a hero's screen opens

  WidgetHeroCard* CardOf(int heroId) const;  // null before the start
  void Sort(int armyTypeId);                 // 0: all
  void OnHeroCardTap(const HeroListData& tapped);
  void OnTapHero(std::shared_ptr<state::HeroData> hero);

  void OnStart() override;
  void UpdateInfo() override;  // the cards keep their places

 private:
  engine::Routine<> Summon(int heroId);

  std::map<int, engine::Ref<WidgetHeroCard>> mCards;  // by hero
};

// Draws the pictures of the first cards while the loading picture still covers the home base, a card in each frame.
// Drawn when the roster opens, they would hold that frame up for 70 ms.
engine::Routine<> DrawCardsAhead();

}  // namespace features
