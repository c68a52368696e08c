/*
 * Shows one of the server's five events as a list of goals, with the type given to InitPage
 * choosing the event, portrait and captions. GameData holds the event; the page keeps the type
 * alone and looks the event up whenever it draws. Taps on a goal first check whether the event has
 * ended, then lead to the shop or claim the reward. A claim marks the entry in GameData, shows the
 * rewards and fetches the event again, and the answer to that fetch redraws the list. Coming back
 * from a view on top also fetches it when its type is marked dirty.
 */
#include "features/events/pages/server_event_page.h"

#include "data/tables/Item.h"
#include "data/tables/texts_events.h"
#include "engine/base/log.h"
#include "features/events/event_rules.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "state/quests/activity_info.h"
#include "ui/boxes/system_msg_box.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetRechargeConsumeRewardItem, engine::Component)
COMPONENT(features::WidgetPageRechargeConsumeReward, engine::Component)

namespace {

struct EventLook {
  int caption;
  const char* pose;
};
// In the order of WidgetPageRechargeConsumeReward::Type, which starts at 1, so a type finds its
// look at type - 1: SingleRecharge, 5, takes the entry at index 4. A new type needs its entry at
// the matching place.
constexpr EventLook EventLooks[] = {{LOC_PAN_EVENT_DAILY_PURCHASE, "Portrait/Baltea"},
                                    {LOC_PAN_EVENT_TOTAL_PURCHASE, "Portrait/Miner"},
                                    {LOC_PAN_EVENT_DAILY_SPEND, "Portrait/Merchant"},
                                    {LOC_PAN_EVENT_TOTAL_SPEND, "Portrait/Uleule"},
                                    {LOC_PAN_EVENT_SINGLE_PURCHASE, "Portrait/Elsa"}};

}  // namespace

void WidgetRechargeConsumeRewardItem::Init(const state::wire::ActivityInfo& event, const state::wire::Activity& act) {
  // The server's isCompleted counts even when the total is below the goal. With data 300 and a
  // goal of 500 the row is grey and leads to the shop, unless it is marked completed; from 500 on
  // it is green and can be claimed.
  const bool reached = event.data >= act.conditionData || act.isCompleted;
  lab_gotten->SetActive(act.isReceived);
  btn_receive->Show(!act.isReceived && reached);
  btn_goto->Show(!act.isReceived && !reached);
  spriteBG->name = reached ? "ui_Event_LevelUPPanel_Green_" : "ui_Event_LevelUPPanel_Gray_";

  const bool byProduct = event.type == WidgetPageRechargeConsumeReward::SingleRecharge;
  // For a single purchase conditionData names a product, whose gems have to be looked up; for the
  // other types it is the amount itself.
  const int64_t gems = byProduct ? events::GemsOfProduct(act.conditionData) : +act.conditionData;
  labelInfo->text = Loc::Str(EventLooks[event.type - 1].caption);
  labelNum->text = fmt::format("{}{}", gems, Loc::Str(LOC_COUNTING_UNIT_CRYSTAL));
  labelProgress->text = fmt::format("{}/{}", +event.data, +act.conditionData);
  progress->SetPart(double(event.data), double(act.conditionData));
  progress->Show(!byProduct);
  // A product without gems is taken for unknown: the row stays, with a question mark in place of a
  // misleading 0.
  if (byProduct && gems == 0) {
    engine::Log::Warning("An event names the unknown product {}", +act.conditionData);
    labelNum->text = "?";
  }

  // The slots set the limit: attachments beyond them are not shown, and slots without a known item
  // are hidden. An id that the item table lacks is logged, while an empty entry is passed over
  // silently.
  for (size_t k = 0; k < items.size(); ++k) {
    const auto* gift = k < act.attachments.size() ? act.attachments[k].get() : nullptr;
    const bool known = gift && gift->id > 0 && data::ItemCsvData::Data.contains(int(gift->id));
    items[k]->Show(known);
    if (known) items[k]->SetItemInfo(int(gift->id), int(gift->count));
    if (!known && gift && gift->id > 0) engine::Log::Warning("An event names the unknown item {}", +gift->id);
  }
}

void WidgetPageRechargeConsumeReward::Started() {
  GetObject().GetAbove<ui::View>()->afterUncovered.Add(this, &WidgetPageRechargeConsumeReward::RefreshIfDirty);
}

void WidgetPageRechargeConsumeReward::InitPage(int type) {
  // Set before Init, which finds the event by it. It must be one of the Type values, since it also
  // indexes EventLooks.
  mType = type;
  Init();
  pose->SetPath(EventLooks[type - 1].pose);
  grid->view->Reset();
}

void WidgetPageRechargeConsumeReward::Init() {
  const auto event = GameData::ActivityInfo.GetActivityInfoByType(mType);
  // Without an event of this type, the labels and rows keep what they showed before.
  if (!event) return;
  labelTitle->text = event->name;
  labelStartTime->text = events::GetTimeInfo(event->beginTime);
  labelEndTime->text = events::GetTimeInfo(event->endTime);
  // The smallest goal comes first, and equal goals keep the server's order. This sorts the event's
  // own list in place.
  std::ranges::stable_sort(event->list, {}, [](const auto& act) { return +act->conditionData; });
  grid->Refill<WidgetRechargeConsumeRewardItem>(event->list, [&](auto& row, const auto& act) {
    row.Init(*event, *act);
    row.btn_goto->click.Set(this, &WidgetPageRechargeConsumeReward::OnTapGoto);
    // The id is copied into the handler, because `act` is a reference that holds just while the
    // list is being filled, and the tap comes later.
    row.btn_receive->click.Set(this, [this, id = +act->id] { Run(OnTapReceiveReward(id)); });
  });
}

void WidgetPageRechargeConsumeReward::RefreshPage() {
  GameData::ActivityInfo.SetDirtyByType(mType, true);
  GameData::ActivityInfo.Reload({this, &WidgetPageRechargeConsumeReward::Init});
}

bool WidgetPageRechargeConsumeReward::TellIfOutDate() {
  const int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  // The end time itself still belongs to the event. A result of true tells the caller to stop; the
  // message box then leads to a fresh fetch.
  if (now <= GameData::ActivityInfo.GetActivityInfoByType(mType)->endTime) return false;
  ui::SystemMsgBox::Show(LOC_EVENT_EXPIRED, LOC_EVENT_EXPIRED_OK,
                         {this, &WidgetPageRechargeConsumeReward::RefreshPage});
  return true;
}

void WidgetPageRechargeConsumeReward::OnTapGoto() {
  if (!TellIfOutDate()) Screens::Open(screen::RechargeShop{});
}

// A purchase may have counted for the event.
void WidgetPageRechargeConsumeReward::RefreshIfDirty() {
  if (Running() && GameData::ActivityInfo.GetIsDirtyByType(mType)) RefreshPage();
}

engine::Routine<> WidgetPageRechargeConsumeReward::OnTapReceiveReward(int64_t activityId) {
  if (TellIfOutDate()) co_return;
  // The entry is marked at once, so that it stays taken when the fetch that follows fails.
  const auto take = [](const auto& response, int type, int64_t id) {
    // Captures nothing and gets type and id as arguments, so this step needs nothing from the
    // page. The dirty mark stays set if the later fetch is never reached, and the page then
    // refreshes when it is next uncovered.
    GameData::UpdateAddRewards(response.rewards);
    GameData::ActivityInfo.SetDirtyByType(type, true);
    if (const auto event = GameData::ActivityInfo.GetActivityInfoByType(type)) {
      for (const auto& act : event->list)
        if (act->id == id) act->isReceived = true;
    }
  };
  const auto answer =
      co_await state::Ask<state::wire::ReceiveActivitiesReward>({.id = activityId}, take, mType, activityId);
  if (!answer) co_return;
  if (!answer->rewards.empty()) ViewRewardHelper::ShowReward(answer.before, answer->rewards);
  RefreshPage();
}

}  // namespace features
