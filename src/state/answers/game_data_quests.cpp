/*
 * Keeps the player's main, daily and seven-day quests in three maps by quest id, and works out how
 * many quest tickets there are. Quests from the server are checked against the data tables, then
 * update a held entry or add a new one. Answers to accepting or claiming a quest change or erase
 * its entry, book items and rewards, and pass on the quests that follow. AutoAcceptMission sends
 * its own request and leads the answer back into the matching Update. Ticket counts are computed
 * on each call from a stored count and a time stamp.
 */
#include <algorithm>

#include "data/tables/DailyQuest.h"
#include "data/tables/Item.h"
#include "data/tables/MainQuest.h"
#include "data/tables/VIP.h"
#include "net/game_client.h"
#include "proto/quests.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/skill_tree_data.h"
#include "state/quests/quest_data.h"
#include "state/screen_port.h"

namespace state {

using data::DailyQuestCsvData, data::MainQuestCsvData;
using data::ERId::ITEM_CRYSTAL, data::ERId::ITEM_QUEST_TICKET;

namespace {

constexpr std::string_view CountsQuests = "CompleteNum";  // a quest to complete quests, which is none itself

std::shared_ptr<QuestData> NewQuest(const wire::Quest& quest, QuestData::QuestType type) {
  // Daily quests need no accepting, so they start as accepted whatever the message says.
  bool accepted = quest.accepted || type == QuestData::QuestType::DAILY;
  return std::make_shared<QuestData>(
      QuestData{int(quest.id), accepted, int(quest.slot), int(quest.progress), int(quest.progressTotal), type});
}

// Removes the first quest found in the slot and does nothing if the slot is free. Callers use it
// before inserting, since afterwards it could find the newcomer itself.
void ClearSlot(core::OrderedMap<int, std::shared_ptr<QuestData>>& quests, int slot) {
  auto held = std::ranges::find_if(quests, [=](const auto& entry) { return entry.second->Slot == slot; });
  if (held != quests.end()) quests.erase(held);
}

// The values of a map, or whether one of them passes a test.
template <class Value>
std::vector<Value> ValuesOf(const core::OrderedMap<int, Value>& map) {
  std::vector<Value> values;
  for (const auto& [id, value] : map) values.push_back(value);
  return values;
}
// The test receives the object behind the pointer, so the map must not hold null pointers.
template <class Value, class Test>
bool HasAny(const core::OrderedMap<int, Value>& map, Test test) {
  return std::ranges::any_of(map, [&](const auto& entry) { return test(*entry.second); });
}

template <class Table>
bool IsKnownQuest(const wire::Quest& quest) {
  // An id that the table lacks is logged and refused here, so that the callers can rely on its row
  // afterwards.
  const int id = quest.id;
  const bool known = Table::Data.contains(id);
  if (!known) engine::Log::Warning("Skipped the unknown quest {}", id);
  return known;
}

}  // namespace

// A quest that the player already has takes only the new progress.
void GameData::UpdateMainQuest(const wire::Quest& quest) {
  if (!IsKnownQuest<MainQuestCsvData>(quest)) return;
  if (auto held = mMainQuests.find(quest.id); held != mMainQuests.end()) {
    held->second->Progress = quest.progress;
  } else {
    // A slot holds one quest, so the newcomer pushes out the old one. If quest 12 sits in slot 2
    // and quest 15 arrives for slot 2, quest 12 goes.
    ClearSlot(mMainQuests, quest.slot);
    mMainQuests.try_emplace(quest.id, NewQuest(quest, QuestData::QuestType::MAIN));
  }
  // This looks at all held quests, not just the one updated, so the event is sent again with later
  // updates as long as a completed random quest is still held.
  if (HasCompletedRandomQuests()) Ports::analytics->MissionDone("RandomMission");
}

void GameData::UpdateMainQuests(const proto::Records<wire::Quest>& quests) {
  Each("main quests", quests, UpdateMainQuest);
}

void GameData::UpdateDailyQuest(const wire::Quest& quest) {
  if (!IsKnownQuest<DailyQuestCsvData>(quest)) return;
  const data::DailyQuestRecord& row = DailyQuestCsvData::At(quest.id);
  if (auto held = mDailyQuests.find(quest.id); held != mDailyQuests.end()) {
    QuestData& known = *held->second;
    // Must be read before the progress is overwritten: only the step from unfinished to finished
    // raises the count. A repeated message about a finished quest leaves it alone, and so does a
    // quest that is new to the map.
    bool wasCompleted = known.Completed();
    known.Progress = quest.progress;
    if (!wasCompleted && known.Completed() && row.AccomplishCondition_Type != CountsQuests) ++mDailyQuestsCompleteNum;
  } else {
    mDailyQuests.try_emplace(quest.id, NewQuest(quest, QuestData::QuestType::DAILY));
  }
  CheckDailyQuestAnalytics();
}

void GameData::UpdateSevenDailyQuest(const wire::Quest& quest) {
  if (!IsKnownQuest<DailyQuestCsvData>(quest)) return;
  // The null pointer is only a placeholder and is filled at once for a new entry. A known entry
  // keeps its id and total and takes just the progress and the accepted flag.
  auto [held, isNew] = mSevenDailyQuests.try_emplace(quest.id, nullptr);
  if (isNew) {
    held->second = std::make_shared<MissionProgressData>();
    held->second->Id = quest.id;
    held->second->ProgressTotal = quest.progressTotal;
  }
  held->second->ProgressCurrent = quest.progress;
  held->second->Accepted = quest.accepted;
}

void GameData::UpdateDailyQuests(const proto::Records<wire::Quest>& quests) {
  Each("daily quests", quests, [](const wire::Quest& quest) {
    // The table, not the message, decides which map a quest belongs to. A quest of another type is
    // ignored.
    const std::string& type = DailyQuestCsvData::Type(quest.id);
    if (type == "Daily") UpdateDailyQuest(quest);
    if (type == "Sevenday") UpdateSevenDailyQuest(quest);
  });
}

// The random quests are dealt anew. All old ones go before the first new one comes, which could stand in its way.
void GameData::UpdateRefreshRandomQuests(const proto::Records<wire::Quest>& quests) {
  std::vector<std::shared_ptr<QuestData>> dealt;
  Each("random quests", quests, [&](const wire::Quest& quest) {
    MainQuestCsvData::At(quest.id);
    dealt.push_back(NewQuest(quest, QuestData::QuestType::MAIN));
  });
  for (const auto& quest : dealt) ClearSlot(mMainQuests, quest->Slot);
  // The same id may still be held in a different slot, which ClearSlot does not touch. Assigning
  // replaces that entry, where try_emplace would keep the old quest.
  for (const auto& quest : dealt) mMainQuests.insert_or_assign(quest->Id, quest);
}

void GameData::CheckDailyQuestAnalytics() {
  if (!IsDailyQuestUnlocked()) return;
  // Counted afresh from the map, leaving out the quest that itself counts quests. With three
  // completed both events below are sent, with one or two only the second.
  auto completed = std::ranges::count_if(mDailyQuests, [](const auto& entry) {
    return entry.second->Completed() && DailyQuestCsvData::AccomplishCondition_Type(entry.first) != CountsQuests;
  });
  if (completed >= 3) Ports::analytics->MissionDone("DailyQuestFinishThree");
  if (completed >= 1) Ports::analytics->MissionDone("DailyQuest");
}

std::vector<std::shared_ptr<QuestData>> GameData::GetMainQuests() { return ValuesOf(mMainQuests); }
std::vector<std::shared_ptr<QuestData>> GameData::GetDailyQuests() { return ValuesOf(mDailyQuests); }
std::vector<std::shared_ptr<MissionProgressData>> GameData::GetSevenDailyQuests() {
  return ValuesOf(mSevenDailyQuests);
}

bool GameData::HasCompletedMainQuests() {
  return HasAny(mMainQuests, [](const QuestData& quest) { return quest.Accepted && quest.Completed(); });
}

bool GameData::HasAcceptableMainQuests() {
  // These wait for the player to accept them. The ones for which IsMainQuest holds are left to
  // AutoAcceptMission.
  return HasAny(mMainQuests, [](const QuestData& quest) { return !quest.Accepted && !quest.IsMainQuest(); });
}

bool GameData::HasCompletedRandomQuests() {
  return HasAny(mMainQuests,
                [](const QuestData& quest) { return quest.Accepted && quest.Completed() && quest.IsRandomQuest(); });
}

bool GameData::HasCompletedDailyQuests() { return HasAny(mDailyQuests, std::mem_fn(&QuestData::Completed)); }
bool GameData::HasCharacterSkillTreeQuests() { return HasAny(mSkillTrees, std::mem_fn(&SkillTreeData::CheckHint)); }

// Accepts at most one quest per call, the first one offered. The callback runs only after a
// successful answer, so not when nothing is offered or when the server reports an error.
void GameData::AutoAcceptMission(engine::Callback<> acceptCallback) {
  auto offered = std::ranges::find_if(
      mMainQuests, [](const auto& entry) { return !entry.second->Accepted && entry.second->IsMainQuest(); });
  if (offered == mMainQuests.end()) return;
  // The copied pointer keeps the quest alive until the answer comes, even if the map drops it
  // meanwhile.
  std::shared_ptr<QuestData> quest = offered->second;
  auto answered = [=](const wire::MainQuestAccept::response& response) {
    if (response.HasError()) return Ports::screen->ShowServerError(*response.error);
    Update(response, *quest);
    acceptCallback();
  };
  net::GameClient::Instance().Send<wire::MainQuestAccept>({.questId = quest->Id}, engine::Unowned(answered));
}

void GameData::Update(const wire::MainQuestAccept::response& res, const QuestData& quest) {
  // Looked up again by id, because the quest may have left the map while the request was under
  // way.
  if (auto held = mMainQuests.find(quest.Id); held != mMainQuests.end()) held->second->Accepted = true;
  UpdateItem(ITEM_QUEST_TICKET, res.questTicket, res.questTicketTime);
  UpdateMainQuests(res.updatedMainQuests);
}

void GameData::Update(const wire::MainQuestReward::response& res, const QuestData& quest) {
  // Must come before the erase. The map may be the last owner of the quest, which is why it is not
  // read after the next line.
  quest.ForgetSeen();
  mMainQuests.erase(quest.Id);
  Player.UpdateLevel(res);
  UpdateRemoveItems(res.consumeItems);
  UpdateDailyQuests(res.updatedDailyQuests);
  UpdateAddRewards(res.rewards);
  UpdateMainQuests({res.nextQuest});
}

void GameData::Update(int oldQuestId, const wire::Quest& newQuest) {
  // Checked before the erase, so an unknown replacement leaves the old quest in place.
  if (!IsKnownQuest<MainQuestCsvData>(newQuest)) return;
  mMainQuests.erase(oldQuestId);
  UpdateMainQuest(newQuest);
}

void GameData::Update(const wire::DailyQuestReward::response& res, const QuestData& quest) {
  mDailyQuests.erase(quest.Id);
  Player.UpdateLevel(res);
  UpdateAddRewards(res.rewards);
}

void GameData::Update(const wire::DailyQuestRewardAll::response& res) {
  Player.UpdateLevel(res);
  UpdateAddRewards(res.rewards);
  for (std::int64_t id : res.completedQuests) mDailyQuests.erase(id);
}

// --- The first seven days ---

void GameData::Update(const wire::SevenDayQuestReward::response& res) {
  UpdateAddRewards(res.rewards);
  UpdateRemoveItems(res.consumeItems);
  UpdateDailyQuests(res.updatedDailyQuests);
}

bool GameData::HasGetRewardFromSevenTarget() {
  return HasAny(mSevenDailyQuests, std::mem_fn(&MissionProgressData::CanReward));
}

std::vector<bool> GameData::IsCanGetSevenReward(int tab) {
  std::vector<bool> days(SevenDays);
  for (const auto& [id, mission] : mSevenDailyQuests) {
    const data::DailyQuestRecord& row = DailyQuestCsvData::At(id);
    int day = row.Type_Factor_1;
    // The range check guards the index: a claimable mission of day 3 sets days[2], and a day
    // outside 1 to SevenDays is passed over.
    if (row.Type_Factor_2 == tab && day >= 1 && day <= SevenDays && mission->CanReward()) days[day - 1] = true;
  }
  return days;
}

int GameData::GetSevenTargetMaxBoxId() {
  int box = 0;
  for (const auto& [id, row] : DailyQuestCsvData::Data) {
    // No early exit, so the last matching row in table order wins. The result 0 means that no row
    // matches.
    if (row.AccomplishCondition_Type == "SevenDayBox" && row.Condition_Factor_1 >= 1) box = id;
  }
  return box;
}

int GameData::GetSevenTargetMissionCompleteNum() {
  // The box quest's own progress serves as the number of completed missions. It is 0 while the
  // player does not hold that quest.
  auto box = mSevenDailyQuests.find(GetSevenTargetMaxBoxId());
  return box == mSevenDailyQuests.end() ? 0 : box->second->ProgressCurrent;
}

core::DateTime GameData::GetSevenTargetTime() {
  return core::TimeUtility::ClampToClientTime(mDailyInfo->sevenDaysCreateTime);
}

int GameData::DayOfTargets(core::DateTime start, core::DateTime now) {
  const core::TimeSpan passed = core::TimeClock::OnWall(now, now) - core::TimeClock::OnWall(start, now);
  // Counts full spans of 24 hours, not calendar dates, and starts at 1: after 10 hours it is day 1
  // even past midnight, after 25 hours day 2. A start that lies in the future also gives day 1.
  return std::max(0, int(std::chrono::floor<std::chrono::days>(passed).count())) + 1;
}

// --- Quest tickets: the server tells a count and since when it grows ---

namespace {

std::int64_t TicketSeconds() {
  auto since = core::TimeUtility::ClampToClientTime(GameData::GetOldQuestTicketTimeStamp());
  return std::chrono::duration_cast<std::chrono::seconds>(core::TimeClock::Now() - since).count();
}

}  // namespace

void GameData::Update(const wire::MainQuestBuyTicket::response& res) {
  UpdateItem(ITEM_QUEST_TICKET, res.questTicket, res.questTicketTime);
  TakeIfSent(mDailyInfo->buyQuestTicket, res.questTicketEverBuy);
  UpdateItem(ITEM_CRYSTAL, res.gemBalance);
}

int GameData::GetMaxQuestTicketCount() { return data::VIPCsvData::MaxQuestTicket(Player.VIP); }
int GameData::GetMaxQuestAvailableBuyCount() { return data::VIPCsvData::QuestTicket(Player.VIP); }
int GameData::GetQuestEverBugCount() { return mDailyInfo->buyQuestTicket; }
int GameData::GetOldQuestTicketCount() { return ItemCount(ITEM_QUEST_TICKET); }

std::int64_t GameData::GetOldQuestTicketTimeStamp() {
  auto tickets = Item(ITEM_QUEST_TICKET);
  return tickets ? tickets->TimeStamp : 0;
}

// Adds the tickets grown since the time stamp without storing them. With 4 stored and a cap of 10,
// three intervals give 7 and nine give 10.
int GameData::GetQuestTicket() {
  int stored = GetOldQuestTicketCount(), cap = GetMaxQuestTicketCount();
  std::int64_t grown = TicketSeconds() / QUEST_TICKET_REGEN_INTERVAL;
  // A stock at or above the cap is returned whole, so 12 stored tickets are not cut to 10.
  if (stored >= cap || grown <= 0) return stored;
  return static_cast<int>(std::clamp<std::int64_t>(stored + grown, 0, cap));
}

core::TimeSpan GameData::GetNextQuestTicketSeconds() {
  // If the interval were 600 seconds and 1450 had passed, 250 of them would belong to the current
  // ticket and 350 would remain. The cap plays no part, so a full stock gets a time too.
  return std::chrono::seconds(QUEST_TICKET_REGEN_INTERVAL - TicketSeconds() % QUEST_TICKET_REGEN_INTERVAL);
}

}  // namespace state
