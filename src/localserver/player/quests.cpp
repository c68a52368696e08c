/*
 * Moves quests forward in two ways and pays for them. Count adds to the quests whose condition
 * matches an event, while Measure sets progress from the player's present state; both read a
 * quest's demand as a Goal, which comes from one table for story and board and from another for
 * daily and seven-day quests. QuestNews is built before a call, and its Main and Daily then
 * measure and list what differs. The handlers give the rewards, after which a board quest is
 * replaced, a daily one removed and a seven-day one marked as taken.
 */
#include "localserver/player/quests.h"

#include "data/tables/Buy.h"
#include "data/tables/DailyQuest.h"
#include "data/tables/DailyQuestReward.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/Exp.h"
#include "data/tables/Feature.h"
#include "data/tables/MainQuest.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/VIP.h"
#include "localserver/battles/battles.h"
#include "localserver/player/calls.h"
#include "localserver/world/persons.h"
#include "state/game_data.h"

namespace localserver {

namespace {

// The story's place on the board. A quest here is accepted from the start and followed by its
// successor; places 2 and 3 hold random quests.
constexpr int64_t StorySlot = 1;

// What a quest asks for.
struct Goal {
  // Points into the table's own text, so a goal must not outlive the table.
  std::string_view condition;
  int64_t object = 0;        // item, hero or troop; else a number
  int64_t from = 0, to = 0;  // levels
  bool countsToday = false;  // towards doing many daily quests
};

Goal StoryGoal(const Quest& quest) {
  const MainQuestRecord& row = Row<MainQuestCsvData>(quest.id);
  return {row.ConditionType, row.ConditionParamId, row.Target_Level_From, row.Target_Level_To};
}

Goal DailyGoal(const Quest& quest) {
  const DailyQuestRecord& row = Row<DailyQuestCsvData>(quest.id);
  // A quest that measures the number of finished daily quests doesn't add to that number itself,
  // and neither do the seven-day targets from the same table.
  const bool countsToday = row.Type == "Daily" && row.AccomplishCondition_Type != "CompleteNum";
  return {.condition = row.AccomplishCondition_Type, .object = row.Condition_Factor_1, .countsToday = countsToday};
}

bool IsComplete(const Quest& quest) { return quest.progress >= quest.progressTotal; }

// Both times are turned into client time first, so that the days are counted by the client's
// clock.
int DayOfTargets(const Player& player, int64_t time = Now()) {
  using core::TimeUtility;
  return state::GameData::DayOfTargets(TimeUtility::ToClientTime(player.dailyInfo->sevenDaysCreateTime),
                                       TimeUtility::ToClientTime(time));
}

// The day numbered SevenDays itself still belongs to the offer.
bool AreTargetsOver(const Player& player) { return DayOfTargets(player) > state::GameData::SevenDays; }

// A target with factor 3 is later on day 2, but no longer on day 3. Chests and daily quests are
// never later, so mixed lists may be passed through this.
bool IsLaterTarget(const Quest& quest, int day) {
  const DailyQuestRecord& row = Row<DailyQuestCsvData>(quest.id);
  return row.Type == "Sevenday" && row.AccomplishCondition_Type != "SevenDayBox" && row.Type_Factor_1 > day;
}

// The list is new, but its entries point to the player's own quests: changing a quest through it
// changes his.
Records<Quest> DailyAndSevenDayQuests(const Player& player) {
  Records<Quest> quests = player.dailyQuestInfo->dailyQuests;
  AppendAll(quests, player.dailyQuestInfo->sevenDayQuests);
  return quests;
}

// After the seven days their targets stand still. Their chests go on counting those that were reached in time.
Records<Quest> RunningDailyQuests(const Player& player) {
  Records<Quest> quests = player.dailyQuestInfo->dailyQuests;
  const bool isOver = AreTargetsOver(player);
  for (const auto& target : player.dailyQuestInfo->sevenDayQuests)
    if (!isOver || DailyGoal(*target).condition == "SevenDayBox") quests.push_back(target);
  return quests;
}

// An entry in the list is no victory yet, it needs str above 0. Both bounds belong to the range:
// from 11 to 20, won levels 11, 20 and 21 give 2.
int64_t LevelsWon(const Player& player, int64_t from, int64_t to) {
  return std::ranges::count_if(
      player.levels, [=](const auto& level) { return level->str > 0 && from <= level->id && level->id <= to; });
}

// The best single hero counts, not the sum: levels 12 and 30 give 30, and no heroes give 0. The
// unused Goal makes the signature fit Measures.
template <proto::Integer Hero::* Field>
int64_t BestHero(const Player& player, const Goal&) {
  int64_t best = 0;
  for (const auto& hero : player.heroes) best = std::max<int64_t>(best, (*hero).*Field);
  return best;
}

template <proto::Integer Equipment::* Field>
int64_t BestPiece(const Player& player, const Goal&) {
  int64_t best = 0;
  for (const auto& hero : player.heroes)
    for (const auto& piece : hero->equips) best = std::max<int64_t>(best, (*piece).*Field);
  return best;
}

// Gives 1 or 0, which suits the total of 1 that NewDailyQuest sets for this condition. The rank
// wanted is the goal's object: for 500, a best rank of 320 gives 1.
int64_t HasArenaRank(const Player& player, const Goal& goal) {
  const int64_t best = player.arenaInfo->historyHighRank;
  return best > 0 && best <= goal.object;
}

int64_t HardestTroopsLevel(const Player& player, const Goal&) {
  int64_t hardest = 0;
  for (const auto& mode : player.troopsChallenge->attacks)
    for (const int64_t level : mode->conqueredLevels) hardest = std::max(hardest, level);
  return hardest;
}

// Targets of later days are left out even when reached, since the client hasn't heard of them.
// Chests would otherwise count themselves, and offers are bought rather than achieved.
int64_t SevenDayQuestsDone(const Player& player, const Goal&) {
  const int today = DayOfTargets(player);
  return std::ranges::count_if(player.dailyQuestInfo->sevenDayQuests, [=](const auto& quest) {
    const std::string_view condition = DailyGoal(*quest).condition;
    return IsComplete(*quest) && !IsLaterTarget(*quest, today) && condition != "SevenDayBox" && condition != "Discount";
  });
}

// Conditions measured from the player's state. One that is missing here, apart from
// StrongestFightPower, moves only through Count, so a new measured condition needs an entry
// spelled as in the tables.
const std::unordered_map<std::string_view, int64_t (*)(const Player&, const Goal&)> Measures = {
    {"LevelOccupy", [](const Player& player, const Goal& goal) { return LevelsWon(player, goal.from, goal.to); }},
    {"MapLevelOccupy", [](const Player& player, const Goal&) { return LevelsWon(player, 0, INT64_MAX); }},
    {"Item", [](const Player& player, const Goal& goal) { return Held(player, goal.object); }},
    {"UpgradeHeroTo", BestHero<&Hero::lv>},
    {"EvolveHeroStarTo", BestHero<&Hero::evl>},
    {"UpgradeHeroStar", BestHero<&Hero::evl>},
    {"BreakHero", BestHero<&Hero::brk>},
    {"BreakHeroColour", BestHero<&Hero::brk>},
    {"UpgradeEquipmentTo", BestPiece<&Equipment::lv>},
    {"EvolveEquipmentTo", BestPiece<&Equipment::evl>},
    {"ArenaRank", HasArenaRank},
    {"AttackOnSubLevel", HardestTroopsLevel},
    {"CorpsBattleChapter", [](const Player& player, const Goal&) { return int64_t(CorpsChaptersWon(player).size()); }},
    {"CompleteNum", [](const Player& player, const Goal&) { return +player.dailyQuestInfo->dailyQuestsCompleteNum; }},
    {"SevenDayBox", SevenDayQuestsDone},
};

// Updates the progress of these quests.
void Measure(const Account& account, const Records<Quest>& quests, Goal (*goalOf)(const Quest&)) {
  // Worked out at most once per call, and only if an unfinished quest asks for it.
  std::optional<int64_t> power;
  for (const auto& quest : quests) {
    const Goal goal = goalOf(*quest);
    // Other quests stay done even if the state falls back. With 10 of 10 items and 4 of them
    // spent, an item quest returns to 6.
    if (IsComplete(*quest) && goal.condition != "Item") continue;  // items may be spent again
    // A condition without a measure keeps what Count has given it.
    int64_t progress = quest->progress;
    if (const auto measure = Measures.find(goal.condition); measure != Measures.end()) {
      progress = measure->second(*account.player, goal);
    } else if (goal.condition == "StrongestFightPower") {
      if (!power) power = PersonOf(account).Power();
      progress = *power;
    }
    quest->progress = std::min<int64_t>(progress, quest->progressTotal);
  }
}

// A quest whose id is unknown to the snapshot counts as changed. One that has gone since is not
// reported.
Records<Quest> Changed(const Records<Quest>& quests, const std::map<int64_t, std::pair<int64_t, bool>>& before) {
  Records<Quest> changed;
  for (const auto& quest : quests) {
    const auto old = before.find(quest->id);
    if (old == before.end() || old->second != std::pair(+quest->progress, bool(quest->accepted)))
      changed.push_back(quest);
  }
  return changed;
}

std::shared_ptr<Quest> NewDailyQuest(const DailyQuestRecord& row) {
  // For these the table's factor is not a number of times. ArenaRank with factor 500 gets a total
  // of 1, and 500 remains the rank wanted.
  static constexpr std::string_view Once[] = {"DailyLogin", "VIP4", "VIP6", "ArenaRank", "Discount"};
  const bool once = std::ranges::find(Once, row.AccomplishCondition_Type) != std::end(Once);
  return Make<Quest>({.id = row._VALUE, .progress = 0, .progressTotal = once ? 1 : row.Condition_Factor_1});
}

// How many levels his heroes can still rise. Those who are yet to come don't count.
int64_t HeroLevelsLeft(const Player& player) {
  int64_t levels = 0;
  // The last row of the table has to hold the highest level. If that is 100, heroes at 98 and 95
  // leave 2 + 5 = 7.
  for (const auto& hero : player.heroes) levels += ExpCsvData::Data.back().MaxHeroLv - hero->lv;
  return levels;
}

// The same for what they carry.
int64_t EquipmentLevelsLeft(const Player& player) {
  int64_t levels = 0;
  for (const auto& hero : player.heroes)
    for (const auto& piece : hero->equips) levels += EquipmentEvolveCsvData::Data.back().LevelRequire - piece->lv;
  return levels;
}

// Whether the player has unlocked what a quest asks for, and can still do it so many times.
bool IsPossible(const Player& player, std::string_view condition, int64_t times) {
  if (condition == "UpgradeHero") return HeroLevelsLeft(player) >= times;
  if (condition == "UpgradeEquipment") return EquipmentLevelsLeft(player) >= times;
  for (const auto& [id, mode] : PlayModeAttackOnCsvData::Data)
    if (condition == TroopsCondition(id)) return player.level >= mode.KnightLevelRequired.at(0);
  // Matched by the beginning of the name, so "Arena" covers "ArenaRank" and "Corps" covers
  // "CorpsBattleChapter".
  static constexpr std::pair<std::string_view, int> Features[] = {{"Arena", FEATURE_UNLOCK_ARENA},
                                                                  {"CompleteEliteLevel", FEATURE_UNLOCK_ELITELEVEL},
                                                                  {"Corps", FEATURE_UNLOCK_CORPS},
                                                                  {"Crusade", FEATURE_UNLOCK_CRUSADE}};
  for (const auto& [start, feature] : Features)
    if (condition.starts_with(start)) return player.level >= UnlockLevel(feature);
  // The last character is the level: "VIP4" needs VIP 4. This reads a single digit. A condition
  // that no rule above knows is taken as possible.
  return !condition.starts_with("VIP") || player.vip >= condition.back() - '0';
}

// Outside the story's place a quest waits for AcceptQuest, and Count passes it over until then.
std::shared_ptr<Quest> NewBoardQuest(const MainQuestRecord& row, int64_t slot) {
  return Make<Quest>({.id = row._VALUE,
                      .progress = 0,
                      .progressTotal = row.ConditionParamNum1,
                      .accepted = slot == StorySlot,
                      .slot = slot});
}

// The story's quest after this one, or the first after 0; null behind the last.
std::shared_ptr<Quest> NextStoryQuest(int64_t after) {
  // The chain follows Parent_Quest, not the order of ids. If several rows name the same parent,
  // the first one is taken.
  for (const auto& [id, row] : MainQuestCsvData::Data)
    if (row.QuestType == "Main" && row.Parent_Quest == after) return NewBoardQuest(row, StorySlot);
  return nullptr;
}

// A random quest that the player can do, from the newest chapter, and that he hasn't got; null when there is none.
std::shared_ptr<Quest> NewRandomQuest(World& world, const Player& player, int64_t slot) {
  std::vector<const MainQuestRecord*> choice;
  for (const auto& [id, row] : MainQuestCsvData::Data) {
    if (row.QuestType != "Random" || row.PlayerLevel_Requirement > player.level ||
        !player.levels.Find(row.MapLevel_Requirement))
      continue;
    if (!IsPossible(player, row.ConditionType, row.ConditionParamNum1) || player.mainQuests.Find(id)) continue;
    // Rows of chapters 1, 1, 2 leave only the last in the choice. This needs the table to come in
    // order of chapter, as an older row after a newer one would be added too.
    if (!choice.empty() && choice.back()->Chapter < row.Chapter) choice.clear();
    choice.push_back(&row);
  }
  return choice.empty() ? nullptr : NewBoardQuest(*AnyOf(world, choice), slot);
}

// Adds the tickets that have grown since the last look. Whoever reads or spends tickets should
// come through here first, or he works with an old count. The player must have the ticket item,
// even with a count of 0.
Item& QuestTickets(Player& player) {
  Item& tickets = *player.items.Find(ITEM_QUEST_TICKET);
  Regrow(tickets.count, tickets.t, VIPCsvData::MaxQuestTicket(int(player.vip)),
         state::GameData::QUEST_TICKET_REGEN_INTERVAL);
  return tickets;
}

Quest& QuestOf(const Records<Quest>& quests, int64_t id) { return Need(quests, id, "You don't have this quest."); }

void AcceptQuest(Caller& me, In<MainQuestAccept> request, Out<MainQuestAccept> response) {
  Quest& quest = QuestOf(me.player.mainQuests, request.questId);
  // Has to come before the payment, so that regrown tickets can be spent. As a reference it also
  // shows the count after paying. Accepting a quest twice costs nothing more.
  const Item& tickets = QuestTickets(me.player);
  if (!quest.accepted) me.Pay({{ITEM_QUEST_TICKET, Row<MainQuestCsvData>(quest.id).CostBadge}});
  quest.accepted = true;
  response.questTicket = tickets.count;
  response.questTicketTime = tickets.t;
}

void RewardQuest(Caller& me, In<MainQuestReward> request, Out<MainQuestReward> response) {
  // A copy, because the record itself is taken off the board below.
  const Quest quest = QuestOf(me.player.mainQuests, request.questId);
  const MainQuestRecord& row = Row<MainQuestCsvData>(quest.id);
  // Measure also runs over quests not yet accepted, so one may be complete before its tickets are
  // paid. Both are therefore asked for.
  Allow(quest.accepted && IsComplete(quest), LOC_REFUSED_QUEST_OPEN);
  // This response can't tell the client that another quest for the same items has come undone. That one stays done,
  // and takes what is left.
  if (row.ConditionType == "Item")
    me.Pay({{row.ConditionParamId, std::min<int64_t>(row.ConditionParamNum1, Held(me.player, row.ConditionParamId))}});
  me.Give({{row.Reward1, row.RewardNum1},
           {row.Reward2, row.RewardNum2},
           {row.Reward3, row.RewardNum3},
           {row.Reward4, row.RewardNum4},
           {row.Reward5, row.RewardNum5}});
  const bool isStory = quest.slot == StorySlot;
  // Chosen while the old quest is still on the board, so that NewRandomQuest can't draw the same
  // one again.
  response.nextQuest = isStory ? NextStoryQuest(quest.id) : NewRandomQuest(me.world, me.player, quest.slot);
  Remove(me.player.mainQuests, quest.id);
  if (!isStory) Count(me.player, "RandomQuestNum");
  if (!response.nextQuest) return;
  me.player.mainQuests.push_back(response.nextQuest);
  // The new quest may be partly or wholly done already, and the response should show that.
  Measure(me.account, {response.nextQuest}, StoryGoal);
}

void BuyQuestTicket(Caller& me, In<MainQuestBuyTicket>, Out<MainQuestBuyTicket> response) {
  const Item& tickets = QuestTickets(me.player);
  // A reference, so that the response below reports the count as BuyAgain leaves it.
  proto::Integer& bought = me.player.dailyInfo->buyQuestTicket;
  me.GiveBought({me.BuyAgain(BUY_QUEST_TICKET, bought, VIPCsvData::QuestTicket(int(me.player.vip)))});
  response.questTicket = tickets.count;
  response.questTicketTime = tickets.t;
  response.questTicketEverBuy = bought;
}

// What a daily quest gives; that for doing many of them depends on the player's level.
Amounts DailyReward(const Player& player, const Quest& quest) {
  const DailyQuestRecord& row = Row<DailyQuestCsvData>(quest.id);
  if (row.AccomplishCondition_Type != "CompleteNum")
    return {{row.Reward1, row.RewardNum1}, {row.Reward2, row.RewardNum2}, {row.Reward3, row.RewardNum3}};
  // The level that StartQuestsDay noted, so rising a level during the day doesn't change the
  // reward.
  const int64_t level = player.dailyQuestInfo->playerLevel;
  for (const auto& [id, band] : DailyQuestRewardCsvData::Data) {
    // The quest's total finds its column: with QuestNum 5, 10, 15 a total of 10 gives step 1, the
    // second reward. A total that isn't there gives the size, which the test below rejects.
    const auto step = std::ranges::find(band.QuestNum, +quest.progressTotal) - band.QuestNum.begin();
    if (band.LevelMin <= level && level <= band.LevelMax && step < std::ssize(band.QuestNum))
      return {{band.Reward.at(size_t(step)), band.RewardNum.at(size_t(step))}};
  }
  return {};
}

void ClaimDailyQuest(Caller& me, const Quest& quest) {
  Allow(IsComplete(quest), LOC_REFUSED_QUEST_OPEN);
  me.Give(DailyReward(me.player, quest));
  // The id stays in dailyQuestsDealt, which keeps DealOpenedQuests from dealing the quest again.
  // The list may have held the last pointer to it, so nothing here uses it afterwards.
  Remove(me.player.dailyQuestInfo->dailyQuests, quest.id);
}

void RewardDailyQuest(Caller& me, In<DailyQuestReward> request, Out<DailyQuestReward>) {
  ClaimDailyQuest(me, QuestOf(me.player.dailyQuestInfo->dailyQuests, request.questId));
}

void RewardAllDailyQuests(Caller& me, In<DailyQuestRewardAll>, Out<DailyQuestRewardAll> response) {
  // A copy of the list, since each claim removes an entry from the player's. It also keeps a
  // claimed quest alive until its id is reported.
  const Records<Quest> quests = me.player.dailyQuestInfo->dailyQuests;
  for (const auto& quest : quests) {
    if (!IsComplete(*quest)) continue;
    ClaimDailyQuest(me, *quest);
    response.completedQuests.push_back(quest->id);
  }
}

void RewardSevenDayQuest(Caller& me, In<SevenDayQuestReward> request, Out<SevenDayQuestReward>) {
  Quest& quest = QuestOf(me.player.dailyQuestInfo->sevenDayQuests, request.questId);
  const DailyQuestRecord& row = Row<DailyQuestCsvData>(quest.id);
  const bool isSold = row.AccomplishCondition_Type == "Discount";
  Allow(!quest.accepted, LOC_REFUSED_TAKEN);
  // An offer needs no progress, only its day. A target reached in time can still be claimed after
  // the seven days, an offer can't be bought then.
  Allow(!IsLaterTarget(quest, DayOfTargets(me.player)) && (isSold || IsComplete(quest)), LOC_REFUSED_NOT_YET);
  Allow(!isSold || !AreTargetsOver(me.player), LOC_REFUSED_OFFER_CLOSED);
  if (isSold) me.Pay({{ITEM_CRYSTAL, row.Condition_Factor_2}});
  me.Give(DailyReward(me.player, quest));
  quest.progress = quest.progressTotal;
  // Unlike a daily quest, this one stays in the list, and acceptance marks its reward as taken.
  quest.accepted = true;
}

const Answers QuestAnswers = {On<MainQuestAccept>(AcceptQuest),
                              On<MainQuestReward>(RewardQuest),
                              On<MainQuestBuyTicket>(BuyQuestTicket),
                              On<DailyQuestReward>(RewardDailyQuest),
                              On<DailyQuestRewardAll>(RewardAllDailyQuests),
                              On<SevenDayQuestReward>(RewardSevenDayQuest)};

}  // namespace

void Count(Player& player, std::string_view condition, int64_t count, std::optional<int64_t> object) {
  int64_t done = 0;
  const auto advance = [&](Quest& quest, const Goal& goal) {
    // Without an object the goal is compared with itself, so every object matches. Finished quests
    // stop here, so the line that adds to done sees a quest finish only once.
    if (goal.condition != condition || goal.object != object.value_or(goal.object) || IsComplete(quest)) return;
    // Adds no more than is left: at 8 of 10, a count of 5 adds 2. A negative count adds nothing.
    quest.progress += std::clamp<int64_t>(count, 0, quest.progressTotal - quest.progress);
    done += goal.countsToday && IsComplete(quest);
  };
  for (const auto& quest : player.mainQuests)
    if (quest->accepted) advance(*quest, StoryGoal(*quest));
  for (const auto& quest : RunningDailyQuests(player)) advance(*quest, DailyGoal(*quest));
  if (done == 0) return;
  player.dailyQuestInfo->dailyQuestsCompleteNum += done;
  // Finishing daily quests is an event too, and may finish others. The recursion ends because each
  // further round needs a quest that has only just been completed.
  Count(player, "DailyQuestNum", done);
}

QuestNews::QuestNews(const Player& player) {
  // Stores values rather than pointers, because the quests are changed in place during the call.
  for (const auto& quest : player.mainQuests) mMain[quest->id] = {quest->progress, quest->accepted};
  // After a journey a day of targets begins at another hour than the world's, and the morning's login told none of it.
  const int toldAtLogin = DayOfTargets(player, StartOfDay(DayOf(Now())));
  // Targets left out of the snapshot look new to Daily, which is how they get told once their day
  // has come.
  for (const auto& quest : DailyAndSevenDayQuests(player))
    if (!IsLaterTarget(*quest, toldAtLogin)) mDaily[quest->id] = {quest->progress, quest->accepted};
}

Records<Quest> QuestNews::Main(const Account& account) const {
  Measure(account, account.player->mainQuests, StoryGoal);
  return Changed(account.player->mainQuests, mMain);
}

// The order matters: new quests are dealt before measuring, and both come before the comparison.
// Later targets are missing from the snapshot and so turn up as changed, hence they are hidden
// last.
Records<Quest> QuestNews::Daily(Account& account) const {
  const Player& player = *account.player;
  DealOpenedQuests(account);
  Measure(account, RunningDailyQuests(player), DailyGoal);
  // The client counts a quest as done only when it sees it change, so a new one that is done already is told twice.
  Records<Quest> news;
  // The client first gets a fresh copy at 0 of 1, say, then the real quest at 1 of 1.
  for (const auto& quest : player.dailyQuestInfo->dailyQuests)
    if (!mDaily.contains(quest->id) && IsComplete(*quest))
      news.push_back(NewDailyQuest(Row<DailyQuestCsvData>(quest->id)));
  AppendAll(news, Changed(DailyAndSevenDayQuests(player), mDaily));
  HideLaterTargets(player, news);
  return news;
}

void DealFirstQuests(Player& player) {
  player.mainQuests = {NextStoryQuest(0)};
  // Deals the targets of all days at once and appends them, so a second call would double them.
  // Daily quests come from DealOpenedQuests.
  for (const auto& [id, row] : DailyQuestCsvData::Data)
    if (row.Type == "Sevenday") player.dailyQuestInfo->sevenDayQuests.push_back(NewDailyQuest(row));
}

void StartQuestsDay(Account& account) {
  // DailyReward picks its band by this level. Neither yesterday's quests nor dailyQuestsDealt are
  // cleared in this function.
  account.player->dailyQuestInfo->playerLevel = account.player->level;
  DealOpenedQuests(account);
  Measure(account, account.player->mainQuests, StoryGoal);
  Measure(account, RunningDailyQuests(*account.player), DailyGoal);
}

void DealOpenedQuests(Account& account) {
  Player& player = *account.player;
  Records<Quest>& quests = player.dailyQuestInfo->dailyQuests;
  for (const auto& [id, row] : DailyQuestCsvData::Data) {
    const std::string& condition = row.AccomplishCondition_Type;
    if (row.Type != "Daily" || Has(account.dailyQuestsDealt, id)) continue;
    // Skipped without being noted as dealt, so a later call can still add it once the player has
    // unlocked it.
    if (!IsPossible(player, condition, row.Condition_Factor_1)) continue;
    account.dailyQuestsDealt.push_back(id);
    if (Find(quests, id)) continue;  // a world that was saved without that list
    quests.push_back(NewDailyQuest(row));
    // Being dealt already fulfils these, so the event is counted at once. IsPossible has checked
    // the VIP level before.
    if (condition == "DailyLogin" || condition.starts_with("VIP")) Count(player, condition);
  }
}

// Meant for a list on its way to the client. Given the player's own list, it would delete his
// coming targets.
void HideLaterTargets(const Player& player, Records<Quest>& quests) {
  std::erase_if(quests, [today = DayOfTargets(player)](const auto& quest) { return IsLaterTarget(*quest, today); });
}

bool SkipStoryQuest(Player& player) {
  const auto quest = std::ranges::find_if(player.mainQuests, [](const auto& each) { return each->slot == StorySlot; });
  if (quest == player.mainQuests.end()) return false;
  *quest = NextStoryQuest((*quest)->id);
  // A null must not stay in the list, as the other loops dereference every entry.
  if (!*quest) player.mainQuests.erase(quest);
  return true;
}

void PinQuest(Player& player, int id, int64_t slot) {
  player.mainQuests.push_back(NewBoardQuest(MainQuestCsvData::At(id), slot));
}

void FillQuestBoard(World& world, Player& player) {
  std::erase_if(player.mainQuests, [&](const auto& quest) {
    // Judged by what is left: with 15 of 20 upgrades done, 5 possible levels are enough. A
    // finished quest stays for its reward, whatever the player can still do.
    const int64_t left = quest->progressTotal - quest->progress;
    return quest->slot != StorySlot && left > 0 && !IsPossible(player, StoryGoal(*quest).condition, left);
  });
  for (const int64_t slot : {2, 3}) {
    if (std::ranges::any_of(player.mainQuests, [=](const auto& quest) { return quest->slot == slot; })) continue;
    // The quest for place 2 is on the board before place 3 is drawn, so the two differ. Without a
    // fitting quest the place stays empty until the next call.
    if (const auto quest = NewRandomQuest(world, player, slot)) player.mainQuests.push_back(quest);
  }
}

}  // namespace localserver
