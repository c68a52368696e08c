// Short scripts: the name, the errands, the rush and the shop.
#include "app/services/analytics.h"
#include "tutorial/script/tutorial_script.h"

namespace tutorial {

using features::Building;
using namespace data::ERId;

// It reports nothing: with a name, the HUD's next check starts the walk to the first level.
class TutorialChangeName : public TutorialScript {
  Routine<> Walk() override {
    app::AnalyticsMgr::MissionBegin(app::AnalyticsMissionType::ChangeName);
    co_await Say(TUTORIAL_DIALOG_CHANGE_NAME);
    End();
    Hud().OpenChangeName();
  }
};
TUTORIAL(TutorialChangeName, TUTORIAL_BATTLE_LEVEL_1)

class TutorialUnlockRandomQuest : public TutorialScript {
  Routine<> Walk() override {
    co_await Say(TUTORIAL_DIALOG_UNLOCK_RANDOM_QUEST);
    co_await Tap(*Hud().buttonMainQuest, {100, 100}, ArrowDir::Down);
    co_await Report();
    End();
    Hud().OnTapMainQuest();
  }
};
TUTORIAL(TutorialUnlockRandomQuest, TUTORIAL_UNLOCK_RANDOM_QUEST)

class TutorialUnlockRush : public TutorialScript {
  Routine<> Walk() override {
    co_await Say(TUTORIAL_DIALOG_SWEEP);
    co_await Report();
  }
};
TUTORIAL(TutorialUnlockRush, TUTORIAL_UNLOCK_RUSH_LEVEL)

class TutorialUnlockShop : public TutorialScript {
  Routine<> Walk() override {
    HoldBase();
    co_await Say(TUTORIAL_DIALOG_SHOP);
    co_await LeaveMap();
    const Spot centre = co_await FlyTo(Building::Type::Shop);
    if (const features::BuildingNameTag* tag = BuildingOf(Building::Type::Shop).Tag()) tag->namePlate->SetActive(true);
    co_await TapBuilding(centre);
    co_await Report();
    End();
    Hud().OnTapShop();
  }
};
TUTORIAL(TutorialUnlockShop, TUTORIAL_UNLOCK_DIALOG_SHOP)

}  // namespace tutorial
