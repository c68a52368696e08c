// Gift codes, which stand in for buying gems, and the events that reward buying and spending them. One event of each
// kind is always running: it starts anew every day or every week.
#include "data/localisation.h"
#include "data/tables/GiftCodes.h"
#include "data/tables/RechargeProduct.h"
#include "data/tables/ServerEvents.h"
#include "engine/base/strings.h"
#include "localserver/goods/goods.h"
#include "localserver/player/mail.h"
#include "localserver/world/texts.h"

namespace localserver {

namespace {

constexpr int64_t EntriesOfEvent = 100;  // an entry's id is its event's times this, plus its place

SavedEvent& EventOf(const Account& account, int64_t id) { return Need(account.events, id, "There is no such event."); }

Amounts PrizeOfEntry(const ServerEventsRecord& row, int64_t place) {
  return {{Nth(row.Item1, place), Nth(row.Item1Num, place)}, {Nth(row.Item2, place), Nth(row.Item2Num, place)}};
}

int64_t ProductOf(int64_t gems) {
  const auto row = std::ranges::find(RechargeProductCsvData::Data, gems, &RechargeProductRecord::Gems);
  Allow(row != RechargeProductCsvData::Data.end(), "No product has that many gems.");
  return row->Product;
}

// ActivityInfo and the answer to GetDaysActivities have the same fields.
template <class Page>
void DescribeEvent(const Caller& me, int64_t id, Page& page) {
  const ServerEventsRecord& row = Row<ServerEventsCsvData>(id);
  const SavedEvent& event = EventOf(me.account, id);
  const int64_t day = me.world.day;
  page.name = Text(row.Title);
  page.beginTime = row.IsDaily ? StartOfDay(day) : StartOfWeek(WeekOf(day));
  page.endTime = row.IsDaily ? StartOfDay(day + 1) : StartOfWeek(WeekOf(day) + 1);
  // The entries of single purchases name products, with which no progress can be compared.
  const bool byProduct = id == SERVER_EVENT_BOUGHT_AT_ONCE;
  page.data = byProduct ? 0 : std::min<int64_t>(event.progress, INT32_MAX);
  page.describer1 = Text(row.Text);
  page.describer2 = Text(row.IsDaily ? LOC_SERVER_EVENT_EVERY_DAY : LOC_SERVER_EVENT_EVERY_WEEK);
  for (int64_t place = 1; place <= std::ssize(row.Goal); ++place) {
    const int64_t goal = Nth(row.Goal, place);
    page.list.push_back(Make<Activity>({.id = id * EntriesOfEvent + place,
                                        .conditionData = byProduct ? ProductOf(goal) : goal,
                                        .attachments = AsItems(PrizeOfEntry(row, place)),
                                        .isReceived = Has(event.taken, place),
                                        .isCompleted = event.progress >= goal}));
  }
}

void ShowEvents(Caller& me, In<GetActivities> request, Out<GetActivities> response) {
  for (int64_t type = 1; type < SERVER_EVENT_DAYS; ++type) {
    if (!Has(request.type, type)) continue;
    response.list.push_back(Make<ActivityInfo>({.type = type}));
    DescribeEvent(me, type, *response.list.back());
  }
}

void ShowDaysEvent(Caller& me, In<GetDaysActivities>, Out<GetDaysActivities> response) {
  DescribeEvent(me, SERVER_EVENT_DAYS, response);
}

template <class Call>
void ClaimEntry(Caller& me, In<Call> request, Out<Call>) {
  SavedEvent& event = EventOf(me.account, request.id / EntriesOfEvent);
  const ServerEventsRecord& row = Row<ServerEventsCsvData>(event.id);
  const int64_t place = request.id % EntriesOfEvent;
  Allow(event.progress >= Nth(row.Goal, place), LOC_REFUSED_NOT_YET);
  TakeOnce(event.taken, place);
  me.Give(PrizeOfEntry(row, place));
}

// Only a letter can tell the client of VIP points. Of a card or a large purchase it learns only at a login, and
// the letter tells the player so.
void NotePurchase(Caller& me, int64_t gems, bool isCard) {
  auto& bought = me.player.recordInfo->purchasedIAPProduct;  // a purchase counts as every smaller one too
  const bool hadLargePurchase = HasLargePurchase(me.player);
  for (const RechargeProductRecord& row : RechargeProductCsvData::Data)
    if (row.Gems <= gems && !Has(bought, row.Product)) bought.push_back(row.Product);
  const bool earnsGift = isCard || HasLargePurchase(me.player) != hadLargePurchase;
  Post(me.account, {LOC_MAIL_NAME_MYSTERIOUS,
                    "LOC_SERVER_POINTS_TITLE",
                    earnsGift ? "LOC_SERVER_POINTS_AND_GIFT_BODY" : "LOC_SERVER_POINTS_BODY",
                    {{ITEM_VIP_EXP, gems}}});
  for (const int event : {SERVER_EVENT_BOUGHT_TODAY, SERVER_EVENT_BOUGHT}) EventOf(me.account, event).progress += gems;
  proto::Integer& largest = EventOf(me.account, SERVER_EVENT_BOUGHT_AT_ONCE).progress;
  largest = std::max(+largest, gems);
}

// The code is the name of the gift's row, behind GIFT_CODE_. Phones write a blank behind a word that they suggest.
void Redeem(Caller& me, In<RedeemCode> request, Out<RedeemCode>) {
  const std::string typed = engine::LowerCase(fmt::format("GIFT_CODE_{}", engine::Trim(request.code)));
  const auto isTyped = [&](const Key& row) { return engine::LowerCase(row.name) == typed; };
  const auto found = std::ranges::find_if(GiftCodesCsvData::RecordIdValue, isTyped);
  Allow(found != GiftCodesCsvData::RecordIdValue.end(), "There is no such code.", net::REDEEM_CODE_ERROR);
  const GiftCodesRecord& row = GiftCodesCsvData::At(found->id);
  Allow(!Has(me.account.usedCodes, row._VALUE), "You have used this code already.", net::REDEEM_CODE_RECEIVED);
  me.account.usedCodes.push_back(row._VALUE);
  const Amounts gifts = AmountsOf(row.Item, row.ItemNum);
  me.GiveSome(gifts);
  for (const Amount& gift : gifts)
    if (row.IsPurchase && gift.item == ITEM_CRYSTAL) NotePurchase(me, gift.count, row.MonthCardDays > 0);
  if (row.MonthCardDays == 0) return;
  me.player.dailyInfo->monthCardDays += row.MonthCardDays;
  me.player.dailyInfo->monthCardLastSendTime = Now();
}

const Answers EventAnswers = {On<GetActivities>(ShowEvents), On<GetDaysActivities>(ShowDaysEvent),
                              On<ReceiveActivitiesReward>(ClaimEntry<ReceiveActivitiesReward>),
                              On<ReceiveDaysActivitiesReward>(ClaimEntry<ReceiveDaysActivitiesReward>),
                              On<RedeemCode>(Redeem)};

}  // namespace

bool HasLargePurchase(const Player& player) {
  return std::ranges::any_of(RechargeProductCsvData::Data, [&](const RechargeProductRecord& row) {
    return row.EarnsFirstReward && Has(player.recordInfo->purchasedIAPProduct, row.Product);
  });
}

void NoteGemsSpent(Account& account, int64_t gems) {
  for (const int event : {SERVER_EVENT_SPENT_TODAY, SERVER_EVENT_SPENT}) EventOf(account, event).progress += gems;
}

// No screen shows the event of days, so it must not light the hint.
bool HasEventReward(const Account& account) {
  return std::ranges::any_of(account.events, [](const auto& event) {
    const auto isReached = [&](int goal) { return event->progress >= goal; };
    return event->id != SERVER_EVENT_DAYS &&
           std::ranges::count_if(Row<ServerEventsCsvData>(event->id).Goal, isReached) > std::ssize(event->taken);
  });
}

void StartEventsDay(Account& account) {
  for (const auto& [id, row] : ServerEventsCsvData::Data)
    if (!Find(account.events, id)) account.events.push_back(Make<SavedEvent>({.id = id}));
  EventOf(account, SERVER_EVENT_DAYS).progress += 1;
}

}  // namespace localserver
