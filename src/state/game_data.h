// The player's state, as the server last told it. A login fills it; after that each answer that changes something is
// handed to Update() by state::Ask (ask.h), unless the answer is an error:
//
//   co_await Ask<wire::HeroUpgrade>(request, hero);   // Update(response, *hero)
//   GameData::Hero(ERId::HERO_BAREN)->Level
//
// Screens ask anew whenever they refresh. Heroes, spars, quests and levels are kept behind shared pointers, so a screen
// may keep one; an object that an answer replaces then stays as it was. All on the main thread.
#pragma once
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/ordered_map.h"
#include "core/time_clock.h"
#include "engine/base/event.h"
#include "state/heroes/hero_data.h"
#include "state/player_data.h"
#include "state/shops/item_data.h"
#include "state/wire.h"

namespace state {

class ActivityInfo;
class ArenaData;
class ArenaTopRankData;
class CorpsBattleData;
class CursadeChallengeData;
class ExploreTreasureData;
class GuildArenaData;
class GuildData;
class GuildTeamData;
class LevelData;
class MineData;
class MissionProgressData;
class QuestData;
class ShopData;
class SkillTreeData;
class TroopsChallengeData;
class TroopsLevelData;
struct BattleLossGuildEnemyData;
struct BattleLossTroopData;
struct EnemyData;
struct LevelEnemyData;

class GameData {
 public:
  static constexpr int MAX_CHAPTER = 13;
  static constexpr int QUEST_TICKET_REGEN_INTERVAL = 7200;  // seconds
  static constexpr int SevenDays = 7;

  // --- Login and the state as a whole: game_data_core.cpp ---

  static inline state::PlayerData Player;
  static state::ActivityInfo ActivityInfo;
  static state::ShopData ShopData;
  static state::GuildData GuildData;
  static inline std::vector<FightHeroData> FightHeroes;  // of the last battle on the map
  static inline bool firstEnterHome = false;             // the home screen has not been seen since the game's start

  static void Init();  // forgets the player
  static void Update(const wire::PlayerCreate::response& res);
  static void Update(const wire::PlayerLogin::response& res);
  // Forgets the player before, except the account that is logging in. When the snapshot can't be used, it forgets
  // everything and throws.
  static void Update(const wire::Player& player, std::int64_t serverTime, std::int64_t serverLocalTimeOffset,
                     const std::vector<std::string>& playerLoginPictureInfo, bool guildTeamIsOpen);

  static bool IsLoaded() { return !Player.AccountId.empty(); }
  static int SeqNum() { return mSeqNum; }  // answered calls; -1 before the login
  static void IncSeqNum();
  static void SetFightHeroes(std::vector<FightHeroData> heroes) { FightHeroes = std::move(heroes); }

  // --- The player: game_data_core.cpp ---

  static void Update(const wire::GetHeadFrame::response& res);
  static void Update(const wire::PlayerChangeName::response& res, const std::string& playerName);
  static void UpdatePlayerHead(int headId);
  static void UpdatePlayerFrame(int frameId);
  static int GetPlayerHead();
  static int GetPlayerFrame();
  static bool HaveSetName();
  static bool CanChat();

  // --- Items and rewards: game_data_items.cpp ---

  static void UpdateAddItem(int id, std::int64_t count);
  static void UpdateAddItem(int id, std::int64_t count, std::int64_t timeStamp);
  static void UpdateAddItems(const proto::Records<wire::Item>& items);
  static void UpdateRemoveItem(int id, std::int64_t count);
  static void UpdateRemoveItems(const proto::Records<wire::Item>& items);
  // Also tells the analytics what some of them were used for: {{ITEM_GOLD, "Consume_Gold_HeroEvolve"}}.
  static void UpdateRemoveItems(const proto::Records<wire::Item>& items,
                                std::initializer_list<std::pair<int, std::string_view>> uses);
  static void UpdateItem(int id, const proto::Integer& count);  // an absent count changes nothing
  static void UpdateItem(int id, const proto::Integer& count, std::int64_t timeStamp);
  static void UpdateAddReward(const wire::Reward& reward);
  static void UpdateAddRewards(const proto::Records<wire::Reward>& rewards);
  static void UpdateReward(const proto::Records<wire::Reward>& rewards);  // without spars

  static std::optional<ItemData> Item(int id);  // gold, gems and valour too
  static int ItemCount(int id);
  static std::vector<ItemData> Items(ItemData::Category category);  // None: all but currencies
  static std::vector<ItemData> GetPackageExchangeItems();
  static bool HasPackageItems();

  static void Update(const wire::SellItem::response& res, int itemId, int itemCount);
  static void Update(const wire::SellItem::response& res, const std::vector<ItemData>& items);
  static void Update(const wire::MailReceiveAttachments::response& res, std::int64_t mailId);

  // --- Purchases and recurring rewards: game_data_purchase.cpp ---

  enum class FreeEnergyState { RECEIVED, MISSED, NOTTIME, AVAILABLE };
  struct FreeEnergyWindow {
    int id, startHour, endHour;
  };
  static constexpr FreeEnergyWindow FREE_ENERGY[] = {{1, 12, 14}, {2, 17, 19}, {3, 21, 23}};  // in the device's time

  static void Update(const wire::BuyEnergy::response& res);
  static void Update(const wire::BuyGold::response& res);
  static void Update(const wire::BuyRunePackage::response& res, int soldId);
  static void Update(const wire::ReceiveContinousLoginReward::response& res);
  static void Update(const wire::ReceiveFirst50RechargeReward::response& res);
  static void Update(const wire::ReceiveFreeEnergy::response& res, int id);
  static void Update(const wire::ReceiveGiftPackage::response& res);
  static void Update(const wire::ReceiveLevelupRewards::response& res, int level);
  static void Update(const wire::ReceiveLoginRewards::response& res);
  static void Update(const wire::ReceiveLoveHeroHeart::response& res);
  static void Update(const wire::ReceiveLoveHeroReward::response& res);
  static void Update(const wire::ReceiveVIPPackage::response& res);
  static void Update(const wire::RedeemCode::response& res);
  static void Update(const wire::ReplenishLogin::response& res);
  static void Update(const wire::ShopBuyItem::response& res);
  static void Update(const wire::ShopRefresh::response& res);

  static int LoginDay();
  static bool IsLoginRewardAvailable();
  static const wire::ContinuousLogin& SevenDaysRewards();
  static bool IsLoginSevenRewardAvailable();
  static FreeEnergyState GetFreeEnergyState(int id);
  static bool HasFreeEnergyAvailable();
  static bool IsLevelupRewardReceived(int level);
  static bool HasLevelupReward();
  static bool CanLoveHero();
  static int GetLoveHeroHeart();
  static int GetLoveHeroRewardable();
  static int GetBuyEnergy();
  static int GetBuyGold();
  static int GetBuyGoldCritProb();
  static int GetBuyTreasureTicket();
  static int GetBuyMeal();
  static int GetHomeClaimPromotePlayerRewardCount();
  static int GetTotalPurchasedGem();
  static int GetMonthCardDays();
  static bool GetVipRedHints();  // inverted: false shows the red dot
  static bool IsReceiveVIPPackage(int level);
  static bool IsPurchasedRunePackage(int id);
  static bool CanGetFirstPurchaseGiftPackage();
  static bool HadFirstPurchaseGiftPackage();
  static bool CanGetMonthCardGiftPackage();
  static bool HadMonthCardGiftPackage();
  static bool HasFirstPurchaseReward();
  static bool CanGetFirst50RechargeReward();
  static bool ReceivedFirst50RechargeReward();
  static bool HasFirst50RechargeReward();

  // --- Heroes and equipment: game_data_heroes.cpp ---

  static void AddHero(const wire::Hero& hero);
  static void UpdateFoughtHeroes(const proto::Records<wire::Hero>& heroes);  // what they learnt in a battle
  static std::shared_ptr<HeroData> Hero(int id);                             // null: the player does not have him
  static std::vector<std::shared_ptr<HeroData>> GetHeroes();
  static std::vector<std::shared_ptr<HeroData>> GetHeroes(HeroData::HeroType type);  // the weakest first; None: all

  static void Update(const wire::HeroBreak::response& res, HeroData& hero);
  static void Update(const wire::HeroEquip::response& res, HeroData& hero);
  static void Update(const wire::HeroEvolve::response& res, HeroData& hero);
  static void Update(const wire::HeroSummon::response& res);
  static void Update(const wire::HeroUpgrade::response& res, HeroData& hero);
  static void Update(const wire::EquipmentEvolve::response& res, const HeroData::Equipments& equips, HeroData& hero);
  static void Update(const wire::EquipmentUpgrade::response& res, const HeroData::Equipments& equips, HeroData& hero);

  // --- Spars and emblems: game_data_spars.cpp ---

  using Spars = core::OrderedMap<std::int64_t, std::shared_ptr<SparData>>;  // by the spar's own id
  static const Spars& SparDatas() { return mAllSpars; }
  static Spars SparDatasBackpack();  // those in no hero's slot
  static int SparGranuleNum();
  static int SparColorFourNum();
  static void UpdateAddSpar(const wire::Spar& spar);
  static void UpdateRemoveSpar(std::int64_t sparId);

  static bool isHasDrawVipFreeTime();
  static int SparDrawVipFreeTime();    // free draws used
  static int SparDrawUsingGoldTime();  // paid ones, which price the next
  static int SparDrawCurrentBoxIndex();
  static bool SparDrawBoxIsSpecail();
  static const proto::Records<wire::SparDrawRecord>& GetSparHistory();
  static std::vector<std::shared_ptr<wire::SparDrawRecord>> GetSparHistoryRecentNum(int num);  // newest first

  static void Update(const wire::BadgeUpgrade::response& res);
  static void Update(const wire::SparDecompose::response& res, const std::vector<std::int64_t>& sparIds);
  static void Update(const wire::SparEmbed::response& res);
  static void Update(const wire::SparReplace::response& res);
  static void Update(const wire::SparUnload::response& res);
  static void Update(const wire::SparUpgrade::response& res);
  static void Update(const wire::SparDrawOpen::response& res);
  static void Update(const wire::SparDrawUnlock::response& res);

  // --- Skill trees: game_data_trees.cpp ---

  static std::shared_ptr<SkillTreeData> FindSkillTree(int armyType);  // null: none
  static std::shared_ptr<SkillTreeData> FindSkillTreeByCharacter(int characterId);
  static void Update(const wire::SkillTreeEvolve::response& res, int armyType);
  static void Update(const wire::SkillTreeUpgrade::response& res, int armyType, int attributeType);

  // --- Quests: game_data_quests.cpp ---

  static void UpdateMainQuest(const wire::Quest& quest);
  static void UpdateMainQuests(const proto::Records<wire::Quest>& quests);
  static void UpdateDailyQuest(const wire::Quest& quest);
  static void UpdateDailyQuests(const proto::Records<wire::Quest>& quests);  // seven-day targets too
  template <class Response>
  static void UpdateQuests(const Response& response) {
    UpdateDailyQuests(response.updatedDailyQuests);
    UpdateMainQuests(response.updatedMainQuests);
  }
  // The ends of most battles and dialogues use the other order, which shows in the order of analytics events.
  template <class Response>
  static void UpdateQuestsMainFirst(const Response& response) {
    UpdateMainQuests(response.updatedMainQuests);
    UpdateDailyQuests(response.updatedDailyQuests);
  }
  static void UpdateSevenDailyQuest(const wire::Quest& quest);
  static void UpdateRefreshRandomQuests(const proto::Records<wire::Quest>& quests);
  static void CheckDailyQuestAnalytics();
  static std::vector<std::shared_ptr<QuestData>> GetMainQuests();
  static std::vector<std::shared_ptr<QuestData>> GetDailyQuests();
  static std::vector<std::shared_ptr<MissionProgressData>> GetSevenDailyQuests();
  static int DailyQuestsLevel() { return mDailyQuestsLevel; }
  static int DailyQuestsCompleteNum() { return mDailyQuestsCompleteNum; }
  static bool HasCompletedMainQuests();
  static bool HasAcceptableMainQuests();
  static bool HasCompletedRandomQuests();
  static bool HasCompletedDailyQuests();
  static bool HasCharacterSkillTreeQuests();
  static void AutoAcceptMission(engine::Callback<> acceptCallback);

  static void Update(const wire::DailyQuestReward::response& res, const QuestData& quest);
  static void Update(const wire::DailyQuestRewardAll::response& res);
  static void Update(const wire::MainQuestAccept::response& res, const QuestData& quest);
  static void Update(const wire::MainQuestReward::response& res, const QuestData& quest);
  static void Update(int oldQuestId, const wire::Quest& newQuest);

  static bool HasGetRewardFromSevenTarget();
  static std::vector<bool> IsCanGetSevenRewardType1() { return IsCanGetSevenReward(1); }  // by day, of the first tab
  static std::vector<bool> IsCanGetSevenRewardType2() { return IsCanGetSevenReward(2); }
  static int GetSevenTargetMaxBoxId();
  static int GetSevenTargetMissionCompleteNum();
  static core::DateTime GetSevenTargetTime();  // when the seven days began
  // Which of the seven days it is, from 1; it goes on counting behind the last. A day begins when the clock on the wall
  // shows the hour of the start again. The game's server asks this, too.
  static int DayOfTargets(core::DateTime start = GetSevenTargetTime(), core::DateTime now = core::TimeClock::Now());
  static bool IsSevenLimitExpire() { return DayOfTargets() > SevenDays; }
  static int GetMaxQuestTicketCount();
  static int GetMaxQuestAvailableBuyCount();
  static int GetQuestEverBugCount();  // bought today
  static int GetOldQuestTicketCount();
  static std::int64_t GetOldQuestTicketTimeStamp();
  static int GetQuestTicket();
  static core::TimeSpan GetNextQuestTicketSeconds();
  static void Update(const wire::SevenDayQuestReward::response& res);
  static void Update(const wire::MainQuestBuyTicket::response& res);

  // --- Levels of the map: game_data_levels.cpp ---

  static std::shared_ptr<LevelData> Level(int id);  // null: never reached
  static bool IsPassLevel(int id);
  static int GetMapId(int levelId);  // chapter
  static int GetMinMapId() { return 1; }
  static int GetMinEliteMapId() { return 1; }
  static int GetMaxMapId();  // reached
  static int GetMaxEliteMapId();
  static std::shared_ptr<LevelData> GetNewestLevel(bool elite);
  static std::shared_ptr<LevelData> GetNewestLevel(bool elite, int mapId);
  static int GetCurrentLevel();
  static core::OrderedMap<int, int> GetAllMapStarNum(bool isElite);                     // by chapter
  static core::OrderedMap<int, int> GetMapLevelTreasureIDs(int chapter, bool isElite);  // chests by position
  static bool isLevelMapTreasureReceived(int treasureID);
  static const core::OrderedMap<int, LevelEnemyData>& GetLevelEnemies() { return mLevelEnemies; }
  static const std::vector<EnemyData>* LevelEnemy(int levelId);  // null: unknown
  static std::vector<int> GetItemDropFrom(int itemId);           // levels

  static void Update(const wire::BuyEliteLevel::response& res);
  static void Update(const wire::LevelEndBattle::response& res, const wire::LevelEndBattle::request& req);
  static void Update(const wire::LevelStartBattle::response& res);
  static void Update(const wire::ReceiveMapChest::response& res, int treasureID);
  static void Update(const wire::RushLevel::response& res, int levelId);

  // --- Unlocked features, tutorials, dialogues: game_data_unlocks.cpp ---

  static bool IsDailyQuestUnlocked();
  static bool IsCorpsChallengeUnlocked();
  static bool IsEliteLevelUnlocked();
  static bool IsTroopsChallengeUnlocked();
  static bool IsEquipmentUnlocked();
  static bool IsRushLevelUnlocked();
  static bool IsCrusadeChallengeUnlocked();
  static bool IsArenaUnlocked();
  static bool IsSkillTreeUnlocked();
  static bool IsAttackOnBattleSoulUnlocked();
  static bool IsAttackOnGoldUnlocked();
  static bool IsShopUnlocked();
  static bool IsExploreMealUnlock();
  static bool IsGuildUnlocked();
  static bool IsSparSlotUpUnlock();
  static bool IsSparSlotDownUnlock();
  static bool IsEmblemUnlock();
  static bool IsChapterTwoUnlock();
  static bool IsShowMapHand();
  static bool IsUnlockGuildTeam();
  static bool IsUnlockGuildArena();
  static bool IsTroopsChallengeAttackUnlocked(int id);
  static bool IsGoldMineUnlocked() { return true; }
  static bool IsGoldMineExploreUnlocked() { return true; }
  static bool UnlockAutoArrange();
  static bool UnlockAutobattle();
  static bool UnlockBattleDragLine();
  // Whether the player's rise from `originPlayerLevel` to his present level has unlocked `feature`, a row of the table
  // Feature that opens with his level.
  static bool IsJustUnlocked(int feature, int originPlayerLevel);

  static int GetCurrentTutorial();
  static bool IsTutorialShowed(int tutorialId);
  static bool IsDialogShowed(int dialogId);
  static int GetHomeDialog();
  static int GetShouldShowChapter();
  static int GetDialog(int levelId, std::string_view type);
  static int GetBeforeLevelDialog(int levelId) { return GetDialog(levelId, "before"); }
  static int GetLevelWinBeforeResultDialog(int levelId) { return GetDialog(levelId, "winbeforeresult"); }
  static int GetLevelWinAfterResultDialog(int levelId) { return GetDialog(levelId, "winafterresult"); }
  static int GetLevelLoseBeforeResultDialog(int levelId) { return GetDialog(levelId, "losebeforeresult"); }
  static int GetLevelLoseAfterResultDialog(int levelId) { return GetDialog(levelId, "loseafterresult"); }
  static void Update(const wire::CompleteTutorial::response& res, int tutorialId);
  static void Update(const wire::ShowedChapter::response& res, int chapterId);
  static void Update(const wire::ShowedDialog::response& res, int dialogId);

  // --- Arena and challenges: game_data_challenges.cpp ---

  static state::ArenaData& GetArenaData() { return mArena; }
  static int GetArenaTicketCount();
  static std::shared_ptr<wire::ArenaLastWeekInfo> GetArenaLastWeekInfo() { return mArenaLastWeekInfo; }  // null: none
  static void SetArneaDefendHeroes(const proto::Records<wire::FightHero>& heroes);
  static void SetArenaFightHeroes(std::vector<FightHeroData> heroes);
  static void Update(const wire::ArenaBuyTicket::response& res);
  static void Update(const wire::ArenaCheckedNewWeekRank::response& res);
  static void Update(const wire::ArenaEndBattle::response& res, const wire::ArenaEndBattle::request& req);
  static void Update(const wire::ArenaRefreshOpponents::response& res);
  static void Update(const wire::ArenaStartBattle::response& res);

  static void UpdateTroopsChallenge(const wire::TroopsChallenge& challenge);
  static TroopsLevelData& GetTroopsAttack(int id);  // an empty one for a mode that the server did not list
  static std::vector<FightHeroData>& GetTroopsChallengeFightingHeroes();
  static void SetTroopsChallengeFightingHeroes(std::vector<FightHeroData> heroes);
  static void Update(const wire::TroopsChallengeEndBattle::response& res,
                     const wire::TroopsChallengeEndBattle::request& req);
  static void Update(const wire::TroopsChallengeStartBattle::response& res);

  static void UpdateCorpsChallenge(const wire::CorpsChallenge& challenge);
  static state::CorpsBattleData& GetCorpsBattleData() { return mCorpsBattle; }
  static std::vector<FightHeroData>& GetCorpsBattleFightingHeroes();
  static void Update(const wire::CorpsChallengeClaimDailyBonus::response& res);
  static void Update(const wire::CorpsChallengeEndBattle::response& res,
                     const wire::CorpsChallengeEndBattle::request& req);
  static void Update(const wire::CorpsChallengeOpenTreasure::response& res, int currentLevel, bool isBig);
  static void Update(const wire::CorpsChallengeStartBattle::response& res);

  static state::CursadeChallengeData CursadeChallengeData;
  static void UpdateCrusadeChallenge(const wire::CrusadeChallenge& challenge);
  static std::vector<BattleLossTroopData> GetCursadeChallengePlayerHeroes();  // all that he owns
  // These two describe the enemy of the chosen battle.
  static std::vector<BattleLossTroopData> GetCursadeChallengeEnemyHeroes();
  static std::vector<FightHeroData> GetCursadeChallengeEnemyFightingHeroes();
  static void Update(const wire::CrusadeChallengeEndBattle::response& res,
                     const wire::CrusadeChallengeEndBattle::request& req);
  static void Update(const wire::CrusadeChallengeReset::response& res);
  static void Update(const wire::CrusadeChallengeReward::response& res);

  // --- Guild: game_data_guild.cpp ---

  static bool HasGuild();
  static void UpdateGuildId(std::int64_t guildId);  // on founding, joining and leaving (0); the guild's chat follows
  static bool IsUnlawTimeGuildTeam();
  static int GetGuildRefreshBuffTime();
  static void Update(const wire::GuildCreate::response& res);
  static void Update(const wire::GuildSign::response& res);
  static void Update(const wire::GuildSignReward::response& res);

  static state::GuildTeamData& GetGuildCurrentTeamData() { return mGuildTeam; }
  static std::vector<BattleLossTroopData>& GetGuildTowerBattlePlayerHeroes();
  static std::vector<BattleLossGuildEnemyData>& GetGuildTowerBattleEnemyHeroes();
  static void Update(const wire::GetGuildTeamRobot::response& res);
  static void Update(const wire::GetGuildTeamsInfo::response& res);
  static void Update(const wire::LeaveGuildTeam::response& res);
  static void Update(const wire::GuildTeamBattleCleanOut::response& res);
  static void Update(const wire::GuildTeamBattleRefreshBuff::response& res, int tour);
  static void Update(const wire::GuildTeamEndBattle::response& res, const wire::GuildTeamEndBattle::request& req);
  static void Update(const wire::GuildTeamOpenRewardBox::response& res);

  static state::GuildArenaData& GetGuildArenaData() { return mGuildArena; }
  static const std::vector<std::shared_ptr<HeroData>>& GetGuildArenaOpponentHeroesData();
  static void Update(const wire::GuildArenaEndBattle::response& res, const wire::GuildArenaEndBattle::request& req);
  static void Update(const wire::GuildArenaStartBattle::response& res);

  // --- Dig, mine, podium: explore_treasure.cpp, mine_data.cpp, arena_top_rank.cpp ---

  static state::ExploreTreasureData ExploreTreasureData;
  static void UpdateOpenExploreReceiveTicketTimeTutorial();
  static void UpdateExploreRewardTutorial(const proto::Records<wire::Reward>& rewards);
  static void UpdateSoulBoxLockIndex(const std::vector<int>& lockState);
  static void Update(const wire::SoulBoxBuy::response& res);
  static void Update(const wire::SoulBoxRefresh::response& res);
  static void Update(const wire::TreasureBuy::response& res);
  static void Update(const wire::TreasureBuyTicket::response& res);
  static void Update(const wire::TreasureOpen::response& res);
  static void Update(const wire::TreasureReceiveTicket::response& res);

  static state::MineData& GetMineData() { return mMine; }
  static void UpdateMineData(const wire::GoldMineInfo& mine);
  static void Update(const wire::ReceiveGoldMine::response& res);

  static state::ArenaTopRankData& GetArenaTopRankData() { return mArenaTopRank; }
  static void Update(const wire::HomeClaimPromotePlayerReward::response& res);
  static void Update(const wire::HomeTopArenaPlayers::response& res);

 private:
  static void Forget();
  static void Fill(const wire::Player& player);
  static void InitLevelEnemy();
  static void UpdateLevel(const wire::Level& level);
  static int GetReachedMapId(bool elite);
  static void UpdateHeroCharacterSkillData();
  static std::vector<bool> IsCanGetSevenReward(int tab);

  static inline core::OrderedMap<int, std::shared_ptr<SkillTreeData>> mSkillTrees;  // by army type
  static inline core::OrderedMap<int, std::shared_ptr<HeroData>> mHeroes;
  static inline core::OrderedMap<int, std::shared_ptr<LevelData>> mLevels;
  static inline core::OrderedMap<int, ItemData> mItems;  // an entry stays when its count falls to 0 or below
  static inline Spars mAllSpars;
  static inline core::OrderedMap<int, std::shared_ptr<QuestData>> mMainQuests, mDailyQuests;
  static inline core::OrderedMap<int, std::shared_ptr<MissionProgressData>> mSevenDailyQuests;
  static inline int mDailyQuestsLevel = -1;
  static inline int mDailyQuestsCompleteNum = -1;
  static core::OrderedMap<int, LevelEnemyData> mLevelEnemies;  // the same for all players

  static state::TroopsChallengeData mTroopsAttacks;
  static state::CorpsBattleData mCorpsBattle;
  static state::ArenaData mArena;
  static state::GuildArenaData mGuildArena;
  static state::ArenaTopRankData mArenaTopRank;
  static state::GuildTeamData mGuildTeam;
  static state::MineData mMine;

  // As received, and changed in place. Never null, except for last week's result.
  static std::shared_ptr<wire::DailyInfo> mDailyInfo;
  static std::shared_ptr<wire::RecordInfo> mRecordInfo;
  static std::shared_ptr<wire::SparInfo> mSparInfo;
  static inline std::shared_ptr<wire::ArenaLastWeekInfo> mArenaLastWeekInfo;

  static inline core::DateTime mChatMuteTime = core::DateTime::min();  // end of the player's chat ban
  static inline int mSeqNum = -1;
};

}  // namespace state
