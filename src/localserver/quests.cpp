#include "localserver/quests.h"

#include "data/tables/Buy.h"
#include "data/tables/DailyQuest.h"
#include "data/tables/DailyQuestReward.h"
#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "data/tables/MainQuest.h"
#include "data/tables/VIP.h"
#include "engine/base/random.h"
#include "localserver/calls.h"
#include "proto/quests.sproto.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t TicketInterval = 7200;  // seconds until the next quest ticket

using QuestList = std::vector<std::shared_ptr<Quest>>;

// What a quest asks for.
struct Goal {
  std::string_view condition;
  std::int64_t object = 0;        // item, hero or troop; else a number
  std::int64_t from = 0, to = 0;  // levels
  bool countsToday = false;       // towards doing many daily quests
};

Goal StoryGoal(const Quest& quest) {
  const MainQuestRecord& row = MainQuestCsvData::Data.at(int(quest.id));
  return {row.ConditionType, row.ConditionParamId, row.Target_Level_From, row.Target_Level_To};
}
Goal DailyGoal(const Quest& quest) {
  const DailyQuestRecord& row = DailyQuestCsvData::Data.at(int(quest.id));
  const bool countsToday = row.Type == "Daily" && row.AccomplishCondition_Type != "CompleteNum";
  return {.condition = row.AccomplishCondition_Type, .object = row.Condition_Factor_1, .countsToday = countsToday};
}

bool IsComplete(const Quest& quest) { return quest.progress >= quest.progressTotal; }

template <class Visit>  // (quest, its goal, where its changes are noted)
void EachQuest(Account& account, Visit visit) {
  for (const auto& quest : account.player->mainQuests) visit(quest, StoryGoal(*quest), account.changedMainQuests);
  auto& info = *account.player->dailyQuestInfo;
  for (const auto& quest : info.dailyQuests) visit(quest, DailyGoal(*quest), account.changedDailyQuests);
  for (const auto& quest : info.sevenDayQuests) visit(quest, DailyGoal(*quest), account.changedDailyQuests);
}

void Note(const std::shared_ptr<Quest>& quest, QuestList& changed) {
  if (std::ranges::find(changed, quest) == changed.end()) changed.push_back(quest);
}

// Whether that completes it.
bool SetProgress(const std::shared_ptr<Quest>& quest, std::int64_t progress, QuestList& changed) {
  progress = std::min<std::int64_t>(progress, quest->progressTotal);
  if (progress == quest->progress) return false;
  const bool wasComplete = IsComplete(*quest);
  quest->progress = progress;
  Note(quest, changed);
  return !wasComplete && IsComplete(*quest);
}

std::int64_t LevelsWon(const Player& player, std::int64_t from, std::int64_t to) {
  return std::ranges::count_if(
      player.levels, [=](const auto& level) { return level->str > 0 && from <= level->id && level->id <= to; });
}

template <proto::Integer Hero::* Field>
std::int64_t BestHero(const Account& account, const Goal&) {
  std::int64_t best = 0;
  for (const auto& hero : account.player->heroes) best = std::max<std::int64_t>(best, (*hero).*Field);
  return best;
}

template <proto::Integer Equipment::* Field>
std::int64_t BestPiece(const Account& account, const Goal&) {
  std::int64_t best = 0;
  for (const auto& hero : account.player->heroes)
    for (const auto& piece : hero->equips) best = std::max<std::int64_t>(best, (*piece).*Field);
  return best;
}

std::int64_t SevenDayQuestsDone(const Account& account, const Goal&) {
  return std::ranges::count_if(account.player->dailyQuestInfo->sevenDayQuests, [](const auto& quest) {
    return IsComplete(*quest) && DailyGoal(*quest).condition != "SevenDayBox";
  });
}

// Conditions that ask how things stand, not what happened.
const std::unordered_map<std::string_view, std::int64_t (*)(const Account&, const Goal&)> States = {
    {"LevelOccupy",
     [](const Account& account, const Goal& goal) { return LevelsWon(*account.player, goal.from, goal.to); }},
    {"MapLevelOccupy", [](const Account& account, const Goal&) { return LevelsWon(*account.player, 0, INT64_MAX); }},
    {"Item", [](const Account& account, const Goal& goal) { return Held(*account.player, goal.object); }},
    {"UpgradeHeroTo", BestHero<&Hero::lv>},
    {"EvolveHeroStarTo", BestHero<&Hero::evl>},
    {"UpgradeHeroStar", BestHero<&Hero::evl>},
    {"BreakHero", BestHero<&Hero::brk>},
    {"BreakHeroColour", BestHero<&Hero::brk>},
    {"UpgradeEquipmentTo", BestPiece<&Equipment::lv>},
    {"EvolveEquipmentTo", BestPiece<&Equipment::evl>},
    {"StrongestFightPower", [](const Account& account, const Goal&) { return FightPower(*account.player); }},
    {"ArenaRank",
     [](const Account& account, const Goal& goal) {
       return std::int64_t{account.arenaRank > 0 && account.arenaRank <= goal.object};
     }},
    {"CompleteNum",
     [](const Account& account, const Goal&) { return +account.player->dailyQuestInfo->dailyQuestsCompleteNum; }},
    {"SevenDayBox", SevenDayQuestsDone},
};

std::shared_ptr<Quest> NewDailyQuest(const DailyQuestRecord& row) {
  static constexpr std::string_view Once[] = {"DailyLogin", "VIP4", "VIP6", "ArenaRank", "Discount"};
  const bool once = std::ranges::find(Once, row.AccomplishCondition_Type) != std::end(Once);
  return proto::Make<Quest>({.id = row._VALUE, .progress = 0, .progressTotal = once ? 1 : row.Condition_Factor_1});
}

// Whether the player can do such a thing here and now.
bool IsPossible(const Player& player, std::string_view condition) {
  for (const char* later : {"Troops", "Corps", "Crusade"})  // this server doesn't know these battles
    if (condition.starts_with(later)) return false;
  if (condition.starts_with("Arena")) return player.level >= FeatureCsvData::Param(FEATURE_UNLOCK_ARENA);
  if (condition == "CompleteEliteLevel") return player.level >= FeatureCsvData::Param(FEATURE_UNLOCK_ELITELEVEL);
  return !condition.starts_with("VIP") || player.vip >= condition.back() - '0';
}

std::shared_ptr<Quest> NewBoardQuest(const MainQuestRecord& row, std::int64_t slot) {
  return proto::Make<Quest>({.id = row._VALUE,
                             .progress = 0,
                             .progressTotal = row.ConditionParamNum1,
                             .accepted = row.QuestType == "Main",
                             .slot = slot});
}

// One that the player can do, from the newest chapter, and that he hasn't got.
std::shared_ptr<Quest> NewRandomQuest(const Player& player, std::int64_t slot) {
  std::vector<const MainQuestRecord*> choice;
  for (const auto& [id, row] : MainQuestCsvData::Data) {
    if (row.QuestType != "Random" || row.PlayerLevel_Requirement > player.level ||
        !player.levels.Find(row.MapLevel_Requirement))
      continue;
    if (!IsPossible(player, row.ConditionType) || player.mainQuests.Find(id)) continue;
    if (!choice.empty() && choice.back()->Chapter < row.Chapter) choice.clear();
    choice.push_back(&row);
  }
  return choice.empty() ? nullptr
                        : NewBoardQuest(*choice[std::size_t(engine::Random::Int(0, int(choice.size())))], slot);
}

// The tickets for random quests grow back, as energy does.
Item& QuestTickets(Player& player) {
  if (!player.items.Find(ITEM_QUEST_TICKET))
    player.items.push_back(proto::Make<Item>({.id = ITEM_QUEST_TICKET, .count = 0, .t = Now()}));
  Item& tickets = *player.items.Find(ITEM_QUEST_TICKET);
  const std::int64_t full = VIPCsvData::MaxQuestTicket(int(player.vip));
  const std::int64_t grown = std::max<std::int64_t>(0, (Now() - tickets.t) / TicketInterval);
  if (tickets.count < full) {
    tickets.count = std::min(full, tickets.count + grown);
    tickets.t += grown * TicketInterval;
  }
  if (tickets.count >= full) tickets.t = Now();
  return tickets;
}

std::shared_ptr<Quest> QuestOf(const QuestList& quests, std::int64_t id) {
  const auto quest = FindById(quests, id);
  Allow(quest != nullptr, "You don't have this quest.");
  return quest;
}

void AcceptQuest(Account& account, const MainQuestAccept::request& request, MainQuestAccept::response& response) {
  const auto quest = QuestOf(account.player->mainQuests, request.questId);
  Item& tickets = QuestTickets(*account.player);
  const int price = quest->accepted ? 0 : MainQuestCsvData::CostBadge(int(quest->id));
  Allow(tickets.count >= price, "You have no errand slip left.");
  tickets.count -= price;
  quest->accepted = true;
  response.questTicket = tickets.count;
  response.questTicketTime = tickets.t;
}

void RewardQuest(Account& account, const MainQuestReward::request& request, MainQuestReward::response& response) {
  Player& player = *account.player;
  MeasureQuests(account);
  const auto quest = QuestOf(player.mainQuests, request.questId);
  const MainQuestRecord& row = MainQuestCsvData::Data.at(int(quest->id));
  Allow(quest->accepted && IsComplete(*quest), "This quest isn't done yet.");
  if (row.ConditionType == "Item")
    response.consumeItems = Spend(player, {{row.ConditionParamId, row.ConditionParamNum1}});
  response.rewards = Gain(player, {{row.Reward1, row.RewardNum1},
                                   {row.Reward2, row.RewardNum2},
                                   {row.Reward3, row.RewardNum3},
                                   {row.Reward4, row.RewardNum4},
                                   {row.Reward5, row.RewardNum5}});
  const bool random = row.QuestType == "Random";
  response.nextQuest = random ? NewRandomQuest(player, quest->slot) : OfferStoryQuest(quest->id);
  std::erase(player.mainQuests, quest);
  std::erase(account.changedMainQuests, quest);
  if (response.nextQuest) player.mainQuests.push_back(response.nextQuest);
  if (random) Count(account, "RandomQuestNum");
}

void BuyQuestTicket(Account& account, const MainQuestBuyTicket::request&, MainQuestBuyTicket::response& response) {
  Player& player = *account.player;
  proto::Integer& bought = player.dailyInfo->buyQuestTicket;
  Allow(bought < VIPCsvData::QuestTicket(int(player.vip)), "No more errand slips today.");
  const Purchase purchase = FindPurchase(BUY_QUEST_TICKET, bought + 1);
  Spend(player, {purchase.price});
  Item& tickets = QuestTickets(player);
  tickets.count += purchase.goods.count;
  response.questTicket = tickets.count;
  response.questTicketTime = tickets.t;
  response.questTicketEverBuy = bought += 1;
}

// What a daily quest gives; that for doing many of them depends on the player's level.
std::vector<Amount> DailyReward(const Player& player, const Quest& quest) {
  const DailyQuestRecord& row = DailyQuestCsvData::Data.at(int(quest.id));
  if (row.AccomplishCondition_Type != "CompleteNum")
    return {{row.Reward1, row.RewardNum1}, {row.Reward2, row.RewardNum2}, {row.Reward3, row.RewardNum3}};
  const std::int64_t level = player.dailyQuestInfo->playerLevel;
  for (const auto& [id, band] : DailyQuestRewardCsvData::Data) {
    const auto step = std::ranges::find(band.QuestNum, +quest.progressTotal) - band.QuestNum.begin();
    if (band.LevelMin <= level && level <= band.LevelMax && step < std::ssize(band.QuestNum))
      return {{band.Reward.at(std::size_t(step)), band.RewardNum.at(std::size_t(step))}};
  }
  return {};
}

proto::Records<Reward> ClaimDailyQuest(Account& account, const std::shared_ptr<Quest>& quest) {
  auto& info = *account.player->dailyQuestInfo;
  std::erase(info.dailyQuests, quest);
  std::erase(account.changedDailyQuests, quest);
  return Gain(*account.player, DailyReward(*account.player, *quest));
}

void RewardDailyQuest(Account& account, const DailyQuestReward::request& request,
                      DailyQuestReward::response& response) {
  const auto quest = QuestOf(account.player->dailyQuestInfo->dailyQuests, request.questId);
  Allow(IsComplete(*quest), "This quest isn't done yet.");
  response.rewards = ClaimDailyQuest(account, quest);
}

void RewardAllDailyQuests(Account& account, const DailyQuestRewardAll::request&,
                          DailyQuestRewardAll::response& response) {
  for (const auto& quest : QuestList(account.player->dailyQuestInfo->dailyQuests)) {
    if (!IsComplete(*quest)) continue;
    for (const auto& reward : ClaimDailyQuest(account, quest)) response.rewards.push_back(reward);
    response.completedQuests.push_back(quest->id);
  }
}

void RewardSevenDayQuest(Account& account, const SevenDayQuestReward::request& request,
                         SevenDayQuestReward::response& response) {
  const auto quest = QuestOf(account.player->dailyQuestInfo->sevenDayQuests, request.questId);
  const DailyQuestRecord& row = DailyQuestCsvData::Data.at(int(quest->id));
  const bool isSold = row.AccomplishCondition_Type == "Discount";
  Allow(!quest->accepted && (isSold || IsComplete(*quest)), "This target isn't reached yet.");
  if (isSold) response.consumeItems = Spend(*account.player, {{ITEM_CRYSTAL, row.Condition_Factor_2}});
  response.rewards = Gain(
      *account.player, {{row.Reward1, row.RewardNum1}, {row.Reward2, row.RewardNum2}, {row.Reward3, row.RewardNum3}});
  quest->accepted = true;
  Note(quest, account.changedDailyQuests);
}

}  // namespace

void Count(Account& account, std::string_view condition, std::int64_t count, std::int64_t object) {
  std::int64_t done = 0;
  EachQuest(account, [&](const auto& quest, const Goal& goal, QuestList& changed) {
    if (goal.condition != condition || (object != 0 && goal.object != object)) return;
    done += SetProgress(quest, quest->progress + count, changed) && goal.countsToday;
  });
  if (done == 0) return;
  account.player->dailyQuestInfo->dailyQuestsCompleteNum += done;
  Count(account, "DailyQuestNum", done);
}

void MeasureQuests(Account& account) {
  EachQuest(account, [&](const auto& quest, const Goal& goal, QuestList& changed) {
    if (const auto state = States.find(goal.condition); state != States.end())
      SetProgress(quest, state->second(account, goal), changed);
  });
}

void DealDailyQuests(Account& account) {
  Player& player = *account.player;
  auto& info = *player.dailyQuestInfo;
  info.dailyQuests.Set().clear();
  info.dailyQuestsCompleteNum = 0;
  info.playerLevel = player.level;
  for (const auto& [id, row] : DailyQuestCsvData::Data)
    if (row.Type == "Daily" && IsPossible(player, row.AccomplishCondition_Type))
      info.dailyQuests.push_back(NewDailyQuest(row));
  for (const char* atOnce : {"DailyLogin", "VIP4", "VIP6"}) Count(account, atOnce);
}

void DealSevenDayQuests(Account& account) {
  for (const auto& [id, row] : DailyQuestCsvData::Data)
    if (row.Type == "Sevenday") account.player->dailyQuestInfo->sevenDayQuests.push_back(NewDailyQuest(row));
}

proto::Records<Quest> DealRandomQuests(Account& account) {
  Player& player = *account.player;
  proto::Records<Quest> dealt;
  std::erase_if(player.mainQuests, [](const auto& quest) { return quest->slot != 1; });
  for (const std::int64_t slot : {2, 3}) {
    if (const auto quest = NewRandomQuest(player, slot)) {
      player.mainQuests.push_back(quest);
      dealt.push_back(quest);
    }
  }
  return dealt;
}

std::shared_ptr<Quest> OfferStoryQuest(std::int64_t after) {
  for (const auto& [id, row] : MainQuestCsvData::Data)
    if (row.QuestType == "Main" && row.Parent_Quest == after) return NewBoardQuest(row, 1);
  return nullptr;
}

CallList QuestCalls() {
  return {On<MainQuestAccept>(AcceptQuest),
          On<MainQuestReward>(RewardQuest),
          On<MainQuestBuyTicket>(BuyQuestTicket),
          On<DailyQuestReward>(RewardDailyQuest),
          On<DailyQuestRewardAll>(RewardAllDailyQuests),
          On<SevenDayQuestReward>(RewardSevenDayQuest)};
}

}  // namespace localserver
