// The feast: a row of heroes, each of whom leaves pennants or joins himself. For gold the player exchanges the guests,
// except for the first and for those whose seats he has locked.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "features/explore/explore_page.h"
#include "features/explore/explore_rules.h"
#include "ui/items/item_slots.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetExploreMealUnit : public engine::Component {
 public:
  PART(engine::Label, labelHeroName, labelHeroEmblem, labelResult);
  PART(engine::ProgressBar, spriteProgress);
  PART(engine::Sprite, spriteHeroIcon, spriteCharacterIcon, spriteLock, spriteUnLock, spriteTopCorner, spriteRank);
  PART(engine::Button, buttonToggle);
  PART(engine::PlayTween, playTween, dish);  // playTween moves the guest, dish his plate with its cover
  PART(ui::WidgetItemInfo, widgetItemInfo);
  PART(engine::Object, objProgressParent);
  PART(engine::Particles, particleRefresh);

  // Hides the seat when `heroId` is 0.
  void SetInfo(int index, int heroId);
  int HeroId() const { return mHeroId; }
  void UpdateSpriteLockState(const std::vector<int>& lockedSeats);
  void UpdateHeroEmblem();
  void CoverDish();
  void MealShowResult(const explore::Piece& reward);
  engine::Routine<> ChangeGuest(int heroId);

 private:
  int mIndex = 0, mHeroId = 0;
};

class WidgetExploreMeal : public ExplorePage {
 public:
  PART(engine::Label, labelConsumeGold, labelConsumeGem, labelLeftTimes);
  PART(engine::Button, buttonRefresh, buttonMeal, buttonPackage, buttonRules);
  PART(engine::PlayTween, objBottomMeal, objBottomPackage);  // one of the two bars is shown
  std::vector<engine::Ref<WidgetExploreMealUnit>> FIELD(exploreMealUnits);
  PART(ui::WidgetPlayTween, arenaMealRules);
  PART(engine::Particles, confetti);

  void Open();
  void Created() override;
  engine::Routine<> TellNews() override;

 private:
  void UpdateMealTimes();
  void UpdateLocks();
  void OnTapHero(int seat);
  engine::Routine<> OnTapRefresh();
  engine::Routine<> OnTapMeal();
  engine::Routine<> Serve(std::vector<explore::Piece> rewards);
  engine::Routine<> SwapBars(engine::Ref<engine::PlayTween> from, engine::Ref<engine::PlayTween> to);

  std::vector<explore::Piece> mGifts;  // of the last feast, until the player has been told of them
  int mFightPowerBefore = 0;           // before it
};

}  // namespace features
