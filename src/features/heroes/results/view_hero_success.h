// What a new star or a promotion has changed.
#pragma once
#include "engine/widgets/list.h"
#include "features/heroes/info/widget_hero_info.h"
#include "ui/view.h"

namespace features {

// Leaves the left of the screen to the hero, who stands there on his own screen. It can be dismissed after a second.
class ViewHeroEvolveSuccess : public ui::View {
 public:
  PART(engine::Sprite, spriteHero, spriteHeroColor, spriteCharacter);
  PART(engine::List, heroRows, troopRows);
  PART(engine::Button, buttonDismiss);
  PART(engine::Object, dismissHint);
  std::vector<engine::Ref<engine::PlayTween>> FIELD(tweenStars);  // group 400: a star that he had; 500: the new one

  void SetInfo(const state::HeroData& hero, const state::HeroData& before);
  void OnStart() override;

 private:
  void Continue();

  int mStars = 0;
};

// The short form of a promotion's result: the hero's portrait, on which his new rank appears.
class ViewHeroBreakSuccess : public ui::View {
 public:
  PART(WidgetHeroInfo, heroInfo);

  void SetInfo(HeroPtr heroData) { heroInfo->SetInfo(std::move(heroData), true); }
  void OnStartTweenFinished() override;

 private:
  void UpgradeBreakLabel();
};

}  // namespace features
