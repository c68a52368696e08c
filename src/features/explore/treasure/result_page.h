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
  // Seen from `cards`: where they come from, and where a hero's is turned over.
  engine::Vec2 FIELD(chestMouth), FIELD(spotlight);
  PART(engine::Sprite, shade);  // over the other cards meanwhile

  engine::Event<> ended;  // bought and revealed, or expired

  // `isNet`: it has just been drawn, so the opening and the banners play.
  void Open(bool isNet);

  // The first tutorial buys without the server.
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

  // The countdown may end the page: not while a question is open, nor during a call, a presentation or the reveal.
  bool mCounting = false;
};

}  // namespace features
