/*
 * Runs the page from which treasures are dug: it spends, collects and buys tickets, and raises
 * events when another page is wanted. Open() picks the greeting and the layout, UpdateInfo()
 * refreshes counts and prices after a ticket has arrived, and Update() keeps the countdowns going.
 * Taps check the state in GameData first and ask the server when nothing stands in the way. The
 * VIP variant fills in the week's hero and the feast button, then hands over to the normal Open().
 */
#include "features/explore/treasure/draw_page.h"

#include "data/localisation.h"
#include "data/tables/Buy.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "features/explore/explore_rules.h"
#include "features/explore/treasure/draw_list.h"
#include "features/shops/base/purchase.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "state/shops/explore_treasure.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using data::VIPCsvData;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetExploreTreasureNormal, features::ExplorePage, (), (GetTicketByFree, TutorialExplore))
COMPONENT(features::WidgetExploreTreasureVip, features::WidgetExploreTreasureNormal)

static bool HoldsMostTickets() {
  return GameData::ItemCount(ITEM_TREASURE_TICKET) >= state::ExploreTreasureData::MAX_TICKET_NUM;
}

static int NextTicketPrice() {
  // The table is asked for the purchase to come: after 2 bought tickets it looks up the third.
  return state::DataHelper::FindBuyInfoBuyData(BUY_TREASURE_TICKET, GameData::GetBuyTreasureTicket() + 1).Price;
}

void WidgetExploreTreasureNormal::Created() {
  // Both buttons run the same routine, which finds out for itself whether to dig or to enter the
  // open treasure.
  buttonExplore->click.Set(this, [this] { RunAlone(OnTapExplore()); });
  buttonAlreadyExplore->click.Set(this, [this] { RunAlone(OnTapExplore()); });
  buttonGetTicket->click.Set(this, [this] { RunAlone(OnTapGetTicket()); });
  buttonBuyTicket->click.Set(this, [this] { RunAlone(OnTapBuyTicket()); });
  buttonDrawList->click.Set(this, &WidgetExploreTreasureNormal::OnTapDrawList);
  buttonEnterSpar->click.Set(this, [this] { sparAsked.Raise(); });
}

void WidgetExploreTreasureNormal::Open(int totalEnter) {
  constexpr int Lines[] = {LOC_TREASURE_LANDLADY_3, LOC_TREASURE_LANDLADY_1, LOC_TREASURE_LANDLADY_2};
  // The lines take turns by the number of visits: 0 gives the first of the array, 1 the second, 2
  // the third, and 3 starts over. This must precede UpdateInfo(), which already shows the
  // greeting.
  mGreeting = Lines[size_t(totalEnter) % std::size(Lines)];
  labelConsumeTicket->text = Loc::Str(LOC_CONSUME_ITEM_NUM, 1);
  labelMaxTicket->text = Loc::Str(LOC_EXPLORE_TREASURE_TICKTE_LIMIT, state::ExploreTreasureData::MAX_TICKET_NUM);
  redPoint->SetActive(GameData::isHasDrawVipFreeTime());
  UpdateInfo();
  LayOut();
  Appear();
}

void WidgetExploreTreasureNormal::LayOut() {
  // Both blocks move together to make room for the spar draw. The meal is an optional part, so it
  // is tested first.
  const bool withSpars = GameData::IsSparSlotUpUnlock();
  sparDraw->SetActive(withSpars);
  treasureNormal->SetPosition({withSpars ? treasureNormalPos2 : treasureNormalPos1, 0});
  if (treasureMeal) treasureMeal->SetPosition({withSpars ? treasureMealPos2 : treasureMealPos1, 0});
}

void WidgetExploreTreasureNormal::UpdateInfo() {
  const int tickets = GameData::ItemCount(ITEM_TREASURE_TICKET);
  labelCurrentTicket->text = Loc::Str(LOC_CONSUME_ITEM_NUM, tickets);
  labelConsumeGem->text = Loc::Str(LOC_CONSUME_ITEM_NUM, NextTicketPrice());
  // An open treasure can be entered again without a ticket, so the button stays enabled even at
  // zero.
  buttonExplore->SetEnabled(tickets > 0 || GameData::ExploreTreasureData.isCanGet());
  UpdateCountdowns();
}

// A page that fades out keeps its look, although the dig has changed the state.
void WidgetExploreTreasureNormal::Update() {
  // Runs while the page is at rest; during its tween the labels stand still.
  if (!widgetPlayTween->Playing()) UpdateCountdowns();
}

void WidgetExploreTreasureNormal::UpdateCountdowns() {
  constexpr std::chrono::seconds Hurry{300};
  const state::ExploreTreasureData& dig = GameData::ExploreTreasureData;
  const core::DateTime now = core::TimeClock::Now();
  labelBuyTicketTime->text = explore::TimeText(dig.FreeTicketEndTime() - now);
  // The free ticket and the offer to buy one exclude each other, as do the open chest and the
  // invitation to dig further down.
  objFree->SetActive(dig.isCanFree());
  objBuy->SetActive(!dig.isCanFree());

  const bool isOpen = dig.isCanGet();
  const core::TimeSpan left = dig.ExpireAtEndTime() - now;
  labelAlreadyTime->text = explore::TimeText(left);
  objAlready->SetActive(isOpen);
  objTry->SetActive(!isOpen);
  chest->SetOpen(isOpen);
  // With more than five minutes left the first line is chosen, at exactly 300 seconds or fewer the
  // second. It is spoken just while a treasure is open and its count stands at 1; otherwise the
  // greeting of this visit is used.
  const int ofFirstFind = left > Hurry ? LOC_KNIGHT_INN_THREE_STAR_1 : LOC_KNIGHT_INN_THREE_STAR_2;
  labelChatBoxDes->text = Loc::Str(isOpen && dig.ExploreCount == 1 ? ofFirstFind : mGreeting);
}

engine::Routine<> WidgetExploreTreasureNormal::OnTapExplore() {
  // No request is needed for a treasure that is already open, and MayDig() is not consulted.
  if (GameData::ExploreTreasureData.isCanGet()) co_return explored.Raise(false);
  if (!MayDig()) co_return;
  const auto answer = co_await state::Ask<state::wire::TreasureOpen>({});
  if (answer) explored.Raise(true);
}

engine::Routine<> WidgetExploreTreasureNormal::OnTapGetTicket() {
  // Checked before the request, so that a player with a full stock gets an explanation and nothing
  // is asked of the server.
  if (HoldsMostTickets()) co_return ViewManager::RedMessage(Loc::Str(LOC_TREASURE_TICKET_FULL_NOGET));
  const auto answer = co_await state::Ask<state::wire::TreasureReceiveTicket>({});
  if (!answer) co_return;
  UpdateInfo();
  ViewManager::GreenMessage(Loc::Str(LOC_TREASURE_TICKET_GET, 1));
}

engine::Routine<> WidgetExploreTreasureNormal::OnTapBuyTicket() {
  // The order decides which message the player gets: first the purchase limit of the VIP level,
  // then the full stock, and last the price.
  if (GameData::GetBuyTreasureTicket() >= VIPCsvData::Treasure(GameData::Player.VIP)) co_return TellTicketLimit();
  if (HoldsMostTickets()) co_return ViewManager::RedMessage(Loc::Str(LOC_TREASURE_TICKET_FULL_NOBUY));
  if (!purchase::Affords({ITEM_CRYSTAL, NextTicketPrice()})) co_return;
  const auto answer = co_await state::Ask<state::wire::TreasureBuyTicket>({});
  if (!answer) co_return;
  UpdateInfo();
  ViewManager::GreenMessage(Loc::Str(LOC_TREASURE_TICKET_GET, 1));
  co_await purchase::HoldInput();
}

void WidgetExploreTreasureNormal::TellTicketLimit() {
  const int vip = GameData::Player.VIP;
  // At the last level of the table no higher one can be offered, so the player is just told of the
  // limit.
  if (vip >= VIPCsvData::Data.back()._INDEX) return Tell(Loc::Str(LOC_VIP_TIMES_LIMIT));
  const int next = state::DataHelper::GetNextVipLevelByTreasureTicket(vip);
  // What is still to be bought for that level: if it takes 1000 and the player has 400, the
  // message names 600.
  const int missing = VIPCsvData::Recharge(next) - GameData::GetTotalPurchasedGem();
  Tell(Loc::Str(LOC_DRAW_POPUP_NEED_HIGHER_VIP_LEVEL, next, missing, next));
}

void WidgetExploreTreasureNormal::OnTapDrawList() {
  auto& list = ViewManager::Show<ViewExploreTreasureDrawList>();
  // The choice is kept on the page, so the list opens on the same hero next time.
  list.SetInfo(CurrentDrawIndex, {this, [this](int index) { CurrentDrawIndex = index; }});
  explore::HideWhileOpen(mealParticle.Get(), &list);
}

void WidgetExploreTreasureNormal::GetTicketByFree() {
  // Adds the ticket to the local state directly; UpdateInfo() then shows it and enables the
  // button.
  GameData::UpdateAddItem(ITEM_TREASURE_TICKET, 1);
  UpdateInfo();
}

void WidgetExploreTreasureNormal::TutorialExplore() {
  // The state has to hold the treasure before the event is raised, since whoever listens will take
  // it as just drawn. The callback runs in between.
  GameData::UpdateExploreRewardTutorial(mTutorialTreasure);
  TutorialExploreCallback();
  explored.Raise(true);
}

void WidgetExploreTreasureVip::Open(int totalEnter) {
  const int hero = GameData::ExploreTreasureData.WeekHotHero();
  // Without a hero of the week, or with one that IsKnownHero() rejects, the block is hidden and
  // its labels are left alone.
  const bool isOffered = hero != 0 && explore::IsKnownHero(hero);
  weekHero->SetActive(isOffered);
  if (isOffered) {
    spriteHeroIcon->name = ui::UIHelper::GetHeroIcon(hero);
    spriteHeroRank->name = ui::UIHelper::GetHeroRankSmallIconLeft(hero);
    spriteHeroStar->name = ui::UIHelper::GetHeroSmallStars(data::HeroesCsvData::DefaultStar(hero));
    labelHeroName->text = Loc::Str(data::HeroesCsvData::NameKey(hero));
  }
  const bool isUnlock = VIPCsvData::SoulBox(GameData::Player.VIP) > 0;
  unlockLabel->Show(isUnlock);
  lockLabel->Show(!isUnlock);
  // Takes both: a VIP level with access and a hero on offer. The lock labels tell of the level
  // alone.
  buttonMeal->SetEnabled(isUnlock && isOffered);
  buttonMeal->click.Set(this, [this] { mealAsked.Raise(); });
  // Called last because it ends with Appear(), by which time the VIP parts must be filled in.
  WidgetExploreTreasureNormal::Open(totalEnter);
}

}  // namespace features
