// What the dig has found: the chest opens, its cards are dealt, and the player buys them all, digs again or lets the
// time run out.
#pragma once
#include "engine/widgets/buttons.h"
#include "features/explore/treasure/cards.h"

namespace features {

class WidgetExploreTreasure : public ExplorePage {
 public:
  PART(engine::PlayTween, treasureOpenPlayTween, fxPlayTweenValue, bottom01PlayTween, bottom02PlayTween);
  PART(engine::Label, labelGemWorth, labelConsumeTicket, labelCurrentTicket, labelConsumeGem, labelUpdateLeftTime);
  PART(engine::Label, labelThreeStarHero, labelFreeUseTicket);
  PART(engine::Button, buttonExploreAgain, buttonBuy, buttonBuyUseTicket);
  PART(WidgetExploreTreasureSuccess, widgetExploreTreasureHalf, widgetExploreTreasureGreat);
  PART(WidgetExploreTreasureSuccess, widgetExploreTreasureDouble, widgetExploreTreasureHalfPrice);
  PART(WidgetExploreTreasureUnit, rewardUnit);  // the bonus: the treasure's last reward
  std::vector<engine::Ref<WidgetExploreTreasureUnit>> FIELD(exploreTreasureunits);
  PART(engine::Widget, cards);  // their parent; they stand in two rows around its place
  PART(engine::Object, freeUseTickecBuy);
  PART(ExploreChest, chest);
  PART(engine::Particles, chestBurst);
  engine::Vec2 FIELD(cardPitch, 152, 192);
  // In the coordinates of `cards`: where the cards come from, and where a hero's card is turned over.
  engine::Vec2 FIELD(chestMouth), FIELD(spotlight);
  PART(engine::Sprite, shade);  // covers the other cards while one is turned over

  engine::Event<> ended;  // raised when all is bought and revealed, or when the offer has expired

  // `isNet`: the treasure has just been drawn, so its opening and banners are played.
  void Open(bool isNet);

  // For the first tutorial, which buys without asking the server.
  proto::Records<state::wire::Reward> mTutorialTreasure;
  engine::Callback<> mTutorialBuyCallback;
  void TutorialBuy();

  void UpdateInfo() override;
  void Created() override;
  void Update() override;

 private:
  void Refresh(bool isNet);
  void ShowTimeLeft();
  engine::Routine<> PlayOpening();
  engine::Routine<> Present(int eventType);
  engine::Routine<> Deal();
  engine::Routine<> OnTapExploreAgain();
  engine::Routine<> Buy(bool useTicket);
  engine::Routine<> Reveal(std::vector<explore::Piece> pieces, int oldFightPower, engine::Callback<> finished);
  void LiftIntoSpotlight(engine::Object& card);
  void End();

  // True while the countdown may end the page: no box is open, and no call, presentation or reveal is under way.
  bool mCounting = false;
};

}  // namespace features
