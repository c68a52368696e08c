// The scripts of the inn: the first treasure, which is dug without the server, and the offer of the feast.
#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/explore/view_explore_treasure.h"
#include "features/rewards/view_fight_power.h"
#include "proto/shared.sproto.h"
#include "state/heroes/fight_power.h"
#include "state/shops/explore_treasure.h"
#include "state/shops/first_treasure.h"
#include "tutorial/script/tutorial_script.h"
#include "ui/boxes/message_box.h"

namespace tutorial {

using app::AnalyticsMgr;
using app::AnalyticsMissionType;
using data::Loc;
using features::ViewExploreTreasure;
using state::GameData;
using namespace data::ERId;

static proto::Records<state::wire::Reward> FirstTreasure() {
  using state::wire::Reward;
  proto::Records<Reward> treasure;
  for (const int hero : state::FirstTreasureHeroes)
    treasure.Set().push_back(proto::Make<Reward>({.hero = proto::Make<state::wire::Hero>({.id = hero})}));
  for (const auto& [item, count] : state::FirstTreasureItems)
    treasure.Set().push_back(proto::Make<Reward>({.id = item, .count = count}));
  return treasure;
}

class TutorialExploreTreasure : public TutorialScript {
  Routine<> Walk() override {
    HoldBase();
    AnalyticsMgr::MissionBegin(AnalyticsMissionType::ExploreTreasureTutorial);
    co_await Say(TUTORIAL_DIALOG_PUB_1);
    co_await LeaveMap();
    co_await TapBuilding(co_await FlyTo(features::Building::Type::ExploreTreasure));
    GameData::UpdateOpenExploreReceiveTicketTimeTutorial();
    Hud().OnTapExploreTreasure();
    AnalyticsMgr::MissionDone(AnalyticsMissionType::ClickExploreTreasureBuild);
    mInn = co_await Opened<ViewExploreTreasure>();
    co_await Dig();
    co_await Buy();
    co_await Say(TUTORIAL_DIALOG_PUB_5);
    co_await Tap(*mInn->buttonBack, {200, 76});
    const int power = state::FightPowerHelper::CalculateTotalFightPower();
    co_await Report();
    if (!GameData::Hero(HERO_THEO)) {  // an earlier report was heard, and its answer lost with what it brought
      NoteLocalChange();
      Need(false, "the heroes that the server has given");
    }
    features::ViewFightPower::Show(power, state::FightPowerHelper::CalculateTotalFightPower());
    AnalyticsMgr::MissionCompleted(AnalyticsMissionType::ExploreTreasureTutorial);
    End();
    mInn->OnTapBack();
    AnalyticsMgr::MissionDone(AnalyticsMissionType::ClickExploreTutorialBack);
  }

  Routine<> Dig() {
    const engine::Ref<features::WidgetExploreTreasureNormal> page = &mInn->HomePage();
    page->GetTicketByFree();
    mHoldsTicket = true;
    co_await engine::Seconds(0.5f);
    co_await Tap(*page->buttonExplore, {206, 78});
    page->mTutorialTreasure = FirstTreasure();
    page->TutorialExplore();
    co_await engine::Seconds(4.1f);
  }

  Routine<> Buy() {
    const engine::Ref<features::WidgetExploreTreasure> page = mInn->widgetExploreTreasure;
    OfferAnotherDig(false);
    overlay->ShowDialog(TUTORIAL_DIALOG_PUB_4);
    co_await Tap(page->buttonBuyUseTicket->Running() ? *page->buttonBuyUseTicket : *page->buttonBuy, {200, 76});
    SpendTicket();
    AnalyticsMgr::MissionDone(AnalyticsMissionType::ClickExploreTutorialBuy);
    page->mTutorialTreasure = FirstTreasure();
    const bool revealed = co_await engine::Await<>([&](engine::Callback<> done) {
      page->mTutorialBuyCallback = std::move(done);
      page->TutorialBuy();
    });
    Need(revealed, "the treasure to be revealed");
    co_await engine::Seconds(0.5f);
  }

  // Hides or shows the button for another dig. During the lesson no tap reaches it, and the guide's pad covers it.
  void OfferAnotherDig(bool isOffered) {
    if (!mInn) return;
    mInn->widgetExploreTreasure->buttonExploreAgain->Show(isOffered);
    mInn->widgetExploreTreasure->labelCurrentTicket->Show(isOffered);
  }

  // Also when the script is given up halfway: the server knows neither of the ticket nor of the treasure.
  void SpendTicket() {
    if (!std::exchange(mHoldsTicket, false)) return;
    GameData::UpdateRemoveItem(ITEM_TREASURE_TICKET, 1);
    GameData::ExploreTreasureData.ExpireAt = 0;
    OfferAnotherDig(true);
  }
  void OnAbort() override { SpendTicket(); }

  engine::Ref<ViewExploreTreasure> mInn;
  bool mHoldsTicket = false;
};
TUTORIAL(TutorialExploreTreasure, TUTORIAL_EXPLORE_TREASURE)

// Views that are closing already are only waited for.
static engine::Routine<> CloseAllAndEnterInn() {
  const engine::InputLock lock;
  features::HomeHUD& hud = features::HomeHUD::Instance();
  const std::vector<ui::View*> open = ui::ViewManager::GetAllViews();
  for (const auto& view : std::vector<engine::Ref<ui::View>>(open.begin(), open.end())) {
    if (view) view->Close();
    co_await engine::Frames(1);
  }
  if (!hud.HasTutorial()) hud.OnTapExploreTreasure();
}

class TutorialExploreMeal : public TutorialScript {
  Routine<> Walk() override {
    const engine::Callback<> goThere(&Hud(), [] { return CloseAllAndEnterInn(); });
    ui::MessageBox& box = ui::ViewManager::ShowMsgBox("[585050]" + Loc::Str(LOC_MEAL) + "[-]", goThere, {});
    box.labelMsg->colour = {1, 1, 1, 1};
    box.HideButtonClose();
    box.SetYesNoTexts(Loc::Str(LOC_GO_TO_SEE), Loc::Str(LOC_CANCEL));
    co_await Report();
  }
};
TUTORIAL(TutorialExploreMeal, TUTORIAL_MEAL)

}  // namespace tutorial
