/*
 * Runs the two login pages, the calendar and the first seven days, whose cells are drawn by the
 * same widget. A page keeps no state of its own: its update reads GameData and the reward table
 * and sets cells, buttons and the spoken text from them. A claim asks the server, shows what came,
 * and then runs that update again. The calendar builds its cells when it starts, while the week
 * page has fixed cells and is updated whenever it is shown.
 */
#include "features/events/pages/login_pages.h"

#include <ranges>

#include "data/tables/DailyRewards.h"
#include "data/tables/QuestText.h"
#include "data/tables/SevenDaysRewards.h"
#include "features/events/pages/gains.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using events::DayState;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetDailyRewardItem, engine::Component)
COMPONENT(features::LoginPage, engine::Component)
COMPONENT(features::WidgetPageDailyReward, features::LoginPage)
COMPONENT(features::WidgetPageSevenReward, features::LoginPage)

void WidgetDailyRewardItem::SetInfo(int day, int itemId, int count, DayState state, int vip) {
  item->SetItemInfo(itemId, count);
  item->labelNum->Show(state != DayState::Claimed);
  labelName->text = Loc::Str(data::ItemCsvData::NameKey(itemId));
  labelDayth->text = Loc::Str(LOC_SIGN_DAY, day);
  greenOutline->SetActive(state == DayState::Claimable);
  received->SetActive(state == DayState::Claimed);
  redCross->SetActive(state == DayState::Missed);
  imgVip->SetActive(vip != 0);
  labelVipDouble->text = Loc::Str(LOC_DAILY_REWARD_VIP_BONUS, vip);
}

void WidgetPageDailyReward::Started() {
  buttonReceive->click.Add(this, &WidgetPageDailyReward::OnTapReceive);
  // The cells are made just once and get their contents from UpdateInfo, which can then run again
  // after a claim without building the list anew. It walks the rows, so it has to come after this.
  gridItem->Fill<WidgetDailyRewardItem>(std::views::iota(0, events::CalendarDays), [](auto& cell, int index) {
    cell.Light->SetActive(index == 1 && GameData::LoginDay() < events::CalendarDays);
  });
  UpdateInfo();
  playTweenPose->Play(100);
  Run(ScrollToToday());
}

engine::Routine<> WidgetPageDailyReward::ScrollToToday() {
  co_await engine::Frames(2);  // the cells have their places by then
  const auto cells = gridItem->Rows<WidgetDailyRewardItem>();
  // Login days count from 1 and table rows from 0, hence the 1 taken off. On login day 18 with a
  // calendar that starts at row 0, today is cell 17.
  const int today = GameData::LoginDay() - 1 - events::FirstCalendarRow(GameData::LoginDay());
  constexpr int InSight = 15;
  // The first 15 cells need no scrolling. The upper bound keeps a day beyond the last cell from
  // indexing past the end.
  if (today >= InSight && today < std::ssize(cells)) gridItem->view->CentreOn(cells[today]->GetObject());
}

void WidgetPageDailyReward::UpdateInfo() {
  const bool available = GameData::IsLoginRewardAvailable();
  const int day = GameData::LoginDay();
  for (int index = 0; WidgetDailyRewardItem * cell : gridItem->Rows<WidgetDailyRewardItem>()) {
    // The index goes up after its use here, so SetInfo below gets the day counted from 1: the
    // first cell reads the calendar's first row and is labelled day 1.
    const int row = events::FirstCalendarRow(day) + index++;
    const auto& gift = data::DailyRewardsCsvData::Data.at(row);
    cell->SetInfo(index, gift.Reward1, gift.RewardNum1, events::CalendarState(row, day, available), gift.Vip);
  }
  buttonReceive->Show(available);
  received->SetActive(!available);
  const int words = available ? SEVENDAY_QUEST_TEXT_1 : SEVENDAY_QUEST_TEXT_2;
  labelDialog->text = Loc::Str(data::QuestTextCsvData::At(words).Name.at(0));
}

engine::Routine<> WidgetPageDailyReward::OnTapReceive() {
  const engine::Callback<> showPower = events::PowerFromNow();
  const int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  const auto answer = co_await state::Ask<state::wire::ReceiveLoginRewards>({.time = now});
  if (!answer) co_return;
  // An answer without rewards opens no window, but the page is still updated, since the claim
  // itself went through.
  if (!answer->rewards.empty()) ViewRewardHelper::ShowReward(answer.before, answer->rewards, showPower);
  UpdateInfo();
}

// Both ways to get a present of the week go through here, today's claim and the making up for
// missed days; they differ just in the request that Call names. A failed request changes nothing
// on the page.
template <class Call>
engine::Routine<> WidgetPageSevenReward::Claim() {
  const auto answer = co_await state::Ask<Call>({});
  if (!answer) co_return;
  if (!answer->rewards.empty()) ViewRewardHelper::ShowReward(answer.before, answer->rewards);
  events::ReportGems(answer->rewards, "Reward_SevenDailySignIn");
  UpdateInfo();
}

// The cells are not filled here, as Shown does that each time the page appears.
void WidgetPageSevenReward::Started() {
  buttonReceive->click.Add(this, &WidgetPageSevenReward::Claim<state::wire::ReceiveContinousLoginReward>);
  buttonSignture->click.Add(this, &WidgetPageSevenReward::OnTapSignture);
  playTweenPose->Play(100);
}

void WidgetPageSevenReward::UpdateInfo() {
  const state::wire::ContinuousLogin& week = GameData::SevenDaysRewards();
  for (int index = 0; index < std::ssize(items); ++index) {
    // The table is read by position: entry 0 is the present of day 1, so it needs at least as many
    // entries as the page has cells.
    const auto& gift = data::SevenDaysRewardsCsvData::Data.at(index);
    items[index]->SetInfo(index + 1, gift.Reward1, gift.RewardNum1, events::WeekState(index, week));
  }
  const int underWay = week.stopped ? LOC_SEVEN_DAYS_REWARD_2 : LOC_SEVEN_DAYS_REWARD_1;
  // A finished week comes before a stopped one: once the last day is rewarded, the third text is
  // used whatever `stopped` says.
  labelDialog->text = Loc::Str(week.rewaredDay >= GameData::SevenDays ? LOC_SEVEN_DAYS_REWARD_3 : underWay);
  UpdateSigntureInfo();
}

void WidgetPageSevenReward::UpdateSigntureInfo() {
  const bool available = GameData::IsLoginSevenRewardAvailable();
  // A cost of 0 means that there is nothing to make up for. Today's present comes first, then the
  // offer to make up, then the received mark. With nothing to claim, a cost of 20 and 15 stones,
  // the offer shows with its button disabled and the price in red.
  const int cost = events::MakeUpCost(GameData::SevenDaysRewards());
  const bool affords = GameData::ItemCount(ITEM_HILL_STONE) >= cost;
  buttonReceive->Show(available);
  signture->SetActive(!available && cost > 0);
  received->SetActive(!available && cost == 0);
  buttonSignture->SetEnabled(affords);
  labelSignturePrice->text = std::to_string(cost);
  labelSignturePrice->colour = affords ? ui::UIHelper::WHITE_COLOR : ui::UIHelper::RED_COLOR;
}

engine::Routine<> WidgetPageSevenReward::OnTapSignture() {
  // The stones are counted again at the tap, as their number may have changed since the button was
  // last drawn.
  if (GameData::ItemCount(ITEM_HILL_STONE) < events::MakeUpCost(GameData::SevenDaysRewards()))
    co_return ui::ViewManager::RedMessage(Loc::Str(LOC_SEVEN_DAY_REPLENISH_SIGN));
  co_await Claim<state::wire::ReplenishLogin>();
}

}  // namespace features
