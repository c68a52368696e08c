// The cards of a treasure and the banners that announce a lucky one.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "features/explore/explore_page.h"
#include "features/explore/explore_rules.h"
#include "ui/items/item_slots.h"

namespace features {

// One side of a hero's card. The template of the hidden side lacks the parts that must stay secret.
class WidgetExploreHeroInfo : public engine::Component {
 public:
  OPTIONAL_PART(engine::Sprite, spriteHeroIcon, spriteCharacterIcon, spriteStar, spriteHeroRank);
  OPTIONAL_PART(engine::Label, labelHeroName, labelCharacterDes);

  void SetInfo(int hero);
};

// An item with its count, or a hero face down, of whom only troop and rank show until he is bought.
class WidgetExploreTreasureUnit : public engine::Component {
 public:
  static constexpr int TurnAway = 901, TurnUp = 902, Take = 903;  // groups of its tweens

  PART(engine::PlayTween, playTween01, playTweenNewHero);
  PART(engine::Label, labelName, LabelCorner);
  PART(engine::Sprite, spriteBg, spriteHeroFlash, spriteItemCorner);
  PART(ui::WidgetItemInfo, widgetItemInfo);
  PART(WidgetExploreHeroInfo, widgetExploreHeroInfo, widgetExploreNewHeroInfo);
  PART(engine::Particles, particleHeroCard, particleQuestStar);

  // Hides itself for a piece that is neither hero nor item. `isNet`: the treasure has just been drawn.
  void SetInfo(const explore::Piece& piece, int treasureLevel, bool isNet);
  void PlayParticleHeroCard();
  engine::Routine<> Flip(int hero);  // with input locked

 private:
  void ShowCorner(explore::CornerMark mark);

  bool mIsNewHero = false;
};

class WidgetExploreTreasureSuccess : public engine::Component {
 public:
  PART(engine::PlayTween, fxPlayTweenSuccess);
  OPTIONAL_PART(engine::Sprite, spriteSuccess, spriteBg);
  OPTIONAL_PART(engine::Label, labelPrice);

  // Plays the banner with input locked. A banner with a price stays visible; one without is hidden afterwards.
  engine::Routine<> Play(int group, int price = 0);
  void SetSpriteSuccess(int level);  // 1 to 3 stars, for templates
};

namespace explore {
std::string TroopNameOf(int hero);
}

}  // namespace features
