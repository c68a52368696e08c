/*
 * Holds the static state of the logged-in player and governs its life: Init prepares it, an answer
 * to login or creation replaces it, and Forget empties it. Both answers lead to the same Update,
 * which resets the state, sets the clock and lets Fill read the snapshot part by part. If Fill
 * throws, the state ends up empty rather than half filled. Init has to run before anything asks
 * net::Ports::player who is logged in. The methods at the end make small changes to the name, head
 * and frame between logins.
 */
#include "net/ports.h"
#include "proto/player.sproto.h"
#include "proto/record_type.h"
#include "state/arena/arena_data.h"
#include "state/arena/arena_top_rank.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "state/heroes/lineup.h"
#include "state/heroes/opponent_builder.h"
#include "state/heroes/skill_tree_data.h"
#include "state/home/mine_data.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/level_data.h"
#include "state/levels/map_level_quest.h"
#include "state/levels/troops_challenge.h"
#include "state/quests/activity_info.h"
#include "state/quests/quest_data.h"
#include "state/shops/explore_treasure.h"
#include "state/shops/shop_data.h"

namespace state {

state::ActivityInfo GameData::ActivityInfo;
state::ShopData GameData::ShopData;
state::GuildData GameData::GuildData;
state::CursadeChallengeData GameData::CursadeChallengeData;
state::ExploreTreasureData GameData::ExploreTreasureData;
// This table belongs to the game, not to the player: Init loads it, and Forget leaves it standing.
core::OrderedMap<int, LevelEnemyData> GameData::mLevelEnemies;
state::TroopsChallengeData GameData::mTroopsAttacks;
state::CorpsBattleData GameData::mCorpsBattle;
state::ArenaData GameData::mArena;
state::GuildArenaData GameData::mGuildArena;
state::ArenaTopRankData GameData::mArenaTopRank;
state::GuildTeamData GameData::mGuildTeam;
state::MineData GameData::mMine;
// These three start as empty records instead of null, because methods such as HaveSetName and
// UpdateAddItem dereference them without a check. Forget renews them for the same reason.
std::shared_ptr<wire::DailyInfo> GameData::mDailyInfo = std::make_shared<wire::DailyInfo>();
std::shared_ptr<wire::RecordInfo> GameData::mRecordInfo = std::make_shared<wire::RecordInfo>();
std::shared_ptr<wire::SparInfo> GameData::mSparInfo = std::make_shared<wire::SparInfo>();

namespace {

// Tells the game client and the chat client who is logged in.
class LoggedInPlayer : public net::PlayerPort {
  // The methods read GameData at the time of the call and store nothing, so the one object made in
  // Init stays right across logins.
  std::string AccountId() override { return GameData::Player.AccountId; }
  std::string Password() override { return GameData::Player.Password; }
  int SeqNum() override { return GameData::SeqNum(); }
  void IncSeqNum() override { GameData::IncSeqNum(); }
  std::string Name() override { return GameData::Player.Name; }
  int Level() override { return GameData::Player.Level; }
  int Head() override { return GameData::GetPlayerHead(); }
  int HeadFrame() override { return GameData::GetPlayerFrame(); }
  std::int64_t GuildId() override { return GameData::GuildData.Id; }
};

// A part that every snapshot has.
template <class Record>
const std::shared_ptr<Record>& Needed(const std::shared_ptr<Record>& record) {
  // Login and creation check their player record before the old state is touched, so if that is
  // missing, the state stays as it was. A part found missing inside Fill empties the state
  // instead.
  if (!record) throw std::runtime_error("The player's snapshot lacks its " + std::string(Record::Type.name));
  return record;
}

}  // namespace

void GameData::Init() {
  net::Ports::player = std::make_unique<LoggedInPlayer>();
  Forget();
  // Init may be called again: the tables are loaded just while the enemy table is empty. If its
  // resource was missing, the next call tries once more.
  if (mLevelEnemies.empty()) {
    InitLevelEnemy();
    MapLevelQuest::Init();
  }
}

void GameData::Forget() {
  // This also drops the account id and password, so a caller that still needs them has to take
  // them out first, as Update does.
  Player = {};
  FightHeroes.clear();
  mSkillTrees.clear();
  mHeroes.clear();
  mLevels.clear();
  mItems.clear();
  mAllSpars.clear();
  mMainQuests.clear();
  mDailyQuests.clear();
  mSevenDailyQuests.clear();
  // Stands for daily quests that haven't arrived. Fill replaces it when the snapshot brings quests
  // or a player level.
  mDailyQuestsLevel = mDailyQuestsCompleteNum = -1;

  ActivityInfo = {};
  ShopData = {};
  GuildData = {};
  CursadeChallengeData = {};
  ExploreTreasureData = {};
  mTroopsAttacks = {};
  mCorpsBattle = {};
  mArena = {};
  mGuildArena = {};
  mArenaTopRank = {};
  mGuildTeam = {};
  mMine = {};

  mDailyInfo = std::make_shared<wire::DailyInfo>();
  mRecordInfo = std::make_shared<wire::RecordInfo>();
  mSparInfo = std::make_shared<wire::SparInfo>();
  mArenaLastWeekInfo = nullptr;
  // The earliest time there is, so that CanChat says yes until a snapshot names a later one.
  mChatMuteTime = core::DateTime::min();
  mSeqNum = -1;
}

void GameData::Update(const wire::PlayerCreate::response& res) {
  // A creation answer is not asked whether guild teams are open; they count as open. Login passes
  // on the field of its answer.
  Update(*Needed(res.player), res.serverTime, res.timezoneOffset, res.playerLoginPictureInfo, true);
}

void GameData::Update(const wire::PlayerLogin::response& res) {
  Update(*Needed(res.player), res.serverTime, res.timezoneOffset, res.playerLoginPictureInfo, res.guildTeamIsOpen);
}

void GameData::Update(const wire::Player& player, std::int64_t serverTime, std::int64_t serverLocalTimeOffset,
                      const std::vector<std::string>& playerLoginPictureInfo, bool guildTeamIsOpen) {
  // Saved from the reset below. They come back through SetAccount before the snapshot is read.
  std::string accountId = std::move(Player.AccountId), password = std::move(Player.Password);
  Forget();
  try {
    // The clock is set before Fill, which reads server times such as the end of a chat ban.
    core::TimeClock::SyncTime(serverTime, serverLocalTimeOffset);
    Player.SetAccount(std::move(accountId), std::move(password));
    Fill(player);
  } catch (...) {
    // By now some parts may be new and others still empty. Emptying all of them avoids a mixture;
    // the account id and password go as well, and the caller still gets the exception.
    Forget();
    throw;
  }
  // These don't come from the snapshot and are set last, since Forget would wipe them.
  ActivityInfo.PlayerLoginPictureInfo = playerLoginPictureInfo;
  GuildData.OpenGuildTeam = guildTeamIsOpen;
}

// The order matters: heroes read their skill trees and spars, and levels read the player's own level.
void GameData::Fill(const wire::Player& player) {
  mSeqNum = player.seqNum;
  // The state shares these records with the snapshot instead of copying them, so later writes,
  // such as a new head, change the same objects.
  mDailyInfo = Needed(player.dailyInfo);
  mRecordInfo = Needed(player.recordInfo);
  // This part may be missing. The empty record from Forget then stays, and the spars read from it
  // below are none.
  if (player.sparInfo) mSparInfo = player.sparInfo;
  mArenaLastWeekInfo = player.arenaLastWeekInfo;
  mChatMuteTime = core::TimeUtility::ClampToClientTime(player.accountBanTalkEndTime);
  Player.Update(player);

  mSkillTrees = ReadSkillTrees(player.skillTree);
  Each("main quests", player.mainQuests, [](const wire::Quest& quest) { UpdateMainQuest(quest); });
  const wire::DailyQuestInfo& daily = *Needed(player.dailyQuestInfo);
  Each("daily quests", daily.dailyQuests, [](const wire::Quest& quest) { UpdateDailyQuest(quest); });
  if (daily.HasDailyQuests() || daily.HasPlayerLevel()) {  // once all are claimed, the empty list arrives as none
    mDailyQuestsLevel = daily.playerLevel;
    mDailyQuestsCompleteNum = daily.dailyQuestsCompleteNum;
  }
  Each("seven-day quests", daily.sevenDayQuests, [](const wire::Quest& quest) { UpdateSevenDailyQuest(quest); });

  if (player.troopsChallenge) UpdateTroopsChallenge(*player.troopsChallenge);
  if (player.corpsChallenge) UpdateCorpsChallenge(*player.corpsChallenge);
  if (player.crusadeChallenge) UpdateCrusadeChallenge(*player.crusadeChallenge);

  mAllSpars = ReadSpars(mSparInfo->spars);
  Each("heroes", player.heroes, [](const wire::Hero& hero) { AddHero(hero); });
  FightHeroes = ReadLineup(player.fightHeroes);
  // Goes straight into the bag, past UpdateItem: an entry with a count of zero is kept too, and if
  // an id comes twice, the last one wins.
  Each("items", player.items,
       [](const wire::Item& item) { mItems.insert_or_assign(item.id, ItemData(item.id, item.count, item.t)); });
  Each("levels", player.levels, UpdateLevel);

  mArena.Update(player);
  ExploreTreasureData.Update(*Needed(player.exploreTreasure));
  ShopData.Update(*Needed(player.shopsInfo));
  // Sets the id directly, because UpdateGuildId would also join or leave the guild chat.
  GuildData.Id = player.guildId;
  if (mRecordInfo->goldMineInfo) UpdateMineData(*mRecordInfo->goldMineInfo);
}

void GameData::IncSeqNum() {
  constexpr int End = 1 << 28;
  // Numbers run up to 268435455; the next step reaches End and starts again at 1, so 0 is left out
  // after a wrap.
  if (++mSeqNum >= End) mSeqNum = 1;
}

void GameData::Update(const wire::GetHeadFrame::response& res) {
  if (res.headFrame) mRecordInfo->headFrame = res.headFrame;
}

void GameData::Update(const wire::PlayerChangeName::response& res, const std::string& playerName) {
  if (!res.ok) return;  // the name is taken
  mRecordInfo->needSetName = false;
  Player.UpdateName(playerName);
}

namespace {

wire::PlayerHeadFrame& HeadFrame(wire::RecordInfo& record) {
  // Creates the record on first use, so reading the head or frame works before the server has sent
  // one. The getters therefore may change mRecordInfo as well.
  if (!record.headFrame) record.headFrame = std::make_shared<wire::PlayerHeadFrame>();
  return *record.headFrame;
}

}  // namespace

void GameData::UpdatePlayerHead(int headId) { HeadFrame(*mRecordInfo).headId = headId; }
void GameData::UpdatePlayerFrame(int frameId) { HeadFrame(*mRecordInfo).frameId = frameId; }
int GameData::GetPlayerHead() { return HeadFrame(*mRecordInfo).headId; }
int GameData::GetPlayerFrame() { return HeadFrame(*mRecordInfo).frameId; }
bool GameData::HaveSetName() { return !mRecordInfo->needSetName; }
// At the very moment the ban ends the answer is still no.
bool GameData::CanChat() { return mChatMuteTime < core::TimeClock::Now(); }

}  // namespace state
