// The inn's home page: the dig with its tickets, the landlady's line, and the ways to the other pages.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "features/explore/explore_page.h"
#include "state/game_data.h"

namespace features {

class WidgetExploreTreasureNormal : public ExplorePage {
 public:
  PART(engine::Label, labelConsumeTicket, labelCurrentTicket, labelMaxTicket, labelConsumeGem);
  PART(engine::Label, labelAlreadyTime, labelBuyTicketTime, labelChatBoxDes);
  PART(engine::Button, buttonExplore, buttonAlreadyExplore, buttonGetTicket, buttonBuyTicket);
  PART(engine::Button, buttonEnterSpar, buttonDrawList);
  PART(engine::Object, treasureNormal, sparDraw, redPoint);
  PART(engine::Object, objTry, objAlready, objFree, objBuy);
  PART(ExploreChest, chest);
  OPTIONAL_PART(engine::Object, treasureMeal, mealParticle);
  // The positions of treasureNormal and treasureMeal: (1) while the spar draw is locked, (2) once it is open.
  engine::Vec2 FIELD(treasureNormalPos1), FIELD(treasureNormalPos2), FIELD(treasureMealPos1), FIELD(treasureMealPos2);

  engine::Event<bool> explored;  // true: just drawn; false: the open treasure is entered again
  engine::Event<> sparAsked;
  int CurrentDrawIndex = 0;  // the hero last looked at in the draw list

  virtual void Open(int totalEnter);

  // For the first tutorial, which digs without asking the server.
  proto::Records<state::wire::Reward> mTutorialTreasure;
  engine::Callback<> TutorialExploreCallback;
  void GetTicketByFree();
  void TutorialExplore();

  void UpdateInfo() override;
  void Created() override;
  void Update() override;

 private:
  void UpdateCountdowns();
  void LayOut();
  void TellTicketLimit();
  engine::Routine<> OnTapExplore();
  engine::Routine<> OnTapGetTicket();
  engine::Routine<> OnTapBuyTicket();
  void OnTapDrawList();

  int mGreeting = 0;  // the landlady's line of this visit, when she has nothing to say of the first find
};

// The page for players who may visit the feast: adds the week's hero and the button to the feast.
class WidgetExploreTreasureVip : public WidgetExploreTreasureNormal {
 public:
  PART(engine::Object, weekHero);
  PART(engine::Label, labelHeroName, unlockLabel, lockLabel);
  PART(engine::Sprite, spriteHeroIcon, spriteHeroStar, spriteHeroRank);
  PART(engine::Button, buttonMeal);

  engine::Event<> mealAsked;

  void Open(int totalEnter) override;
};

}  // namespace features
