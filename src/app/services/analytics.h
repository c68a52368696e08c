// Reports to the analytics service. Many reports go out once for each account, or once a day, however often the game
// passes the place: the local store remembers them.
//
//   AnalyticsMgr::MissionBegin(AnalyticsMissionType::ChangeName);
//   AnalyticsMgr::Reward(100, GemDealEventType::Reward_DailySignIn);
//
// The service receives the names of the enumerators below as text, so don't rename them.
#pragma once
#include <boost/describe/enum.hpp>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace app {

// The order carries meaning, because IsDue compares positions: events from PrologueStory1Start to
// FirstEnterGame and from Formation to Equiprank go out once for an account, as does EliteLevel. A
// new enumerator put inside these ranges becomes a one-time event; PlayerLV and Level, which
// repeat, stand between them. The missions below have such a limit too: whatever stands up to
// EliteLevel goes out once, apart from Unkown.
BOOST_DEFINE_ENUM_CLASS(AnalyticsEventType, Unkown, ServerType, GameStart, GameLoading, PrologueStory1Start,
                        PrologueStory1End, PrologueBattle1Start, PrologueBattle1End, PrologueStory2Start,
                        PrologueStory2End, PrologueBattle2Start, PrologueBattle2End, FirstEnterGame, PlayerLV, Level,
                        Formation, MainMission, Command, Herorank, CommitMission, Equiprank, RandomMission, EliteLevel,
                        StronGarmy, Arena, ArenaDef, HeroChallenge, Expedition)

BOOST_DEFINE_ENUM_CLASS(AnalyticsMissionType, Unkown, GameLoading, PrologueStory1, PrologueBattle1, PrologueStory2,
                        PrologueBattle2, FirstChapter, ClickExploreTreasureBuild, ClickExploreTutorialBuy,
                        ClickExploreTutorialBack, ExploreTreasureTutorial, ChangeName, FirstEnterGame, Formation,
                        MainMission, Command, CommitMission, HeroBreak, Equiprank, EliteLevel, TroopsGoldUnlockTotal,
                        TroopsGold, TroopsGoldUnlockTutorial, TroopsGoldFirstChallenge, TroopsBattleSoulUnlockTotal,
                        TroopsBattleSoul, TroopsStoneUnlockTotal, TroopsStone, ArenaUnlockTotal, ArenaUnlockTutorial,
                        ArenaTicketsUnlockCurrentDay, Arena, ArenaFiveTicket, Corps, CorpsUnlockTotal, Crusade,
                        CrusadeUnlockTotal, DailyQuest, DailyQuestFinishThree, DailyQuestUnlockTotal, RandomMission,
                        RandomMissionConsumeFive, RandomMissionUnlockTotal, GuildTeamUnlockTotal, GuildTeamBattle,
                        GuildTeamBattleWithRealPlayer, GuildArenaUnlockTotal, GuildArenaBattle)

BOOST_DEFINE_ENUM_CLASS(GemDealEventType, Unknown, Reward_DailySignIn, Reward_SevenDailySignIn, Reward_ArenaMail,
                        Reward_ArenaBreakHistoryRank, Reward_CorpsBigTreasure, Reward_ChapterStarTreasure,
                        Consume_BuyArenaTicket, Consume_BuyTreasureTicket, Consume_BuyTreasure,
                        Consume_BuyTreasure_Half, Consume_BuyMeal, Consume_NormalTravelShop,
                        Consume_NormalTravelShopRefresh, Consume_BuyRunePackage, Consume_BuyEliteResetChallengeTimes,
                        Consume_BuyEnergy, Consume_BuyGold, Consume_BuyMissionEmblem, Consume_BuyArenaRefreshCD,
                        Consume_UnlockSparBox, Consume_BuySparItem, Consume_EmblemInheritance,
                        Consume_GuildCrusade_ResetLucky)

BOOST_DEFINE_ENUM_CLASS(ConsumeItemEventType, Unknown, Consume_Gold_NormalTravelShop, Consume_Gold_SkillTreeUpdate,
                        Consume_Gold_SkillTreeEvolve, Consume_Gold_EquipmentUpdate, Consume_Gold_EquipmentEvolve,
                        Consume_Gold_HeroEvolve, Consume_Gold_MealRefresh, Consume_Gold_OpenSparBox,
                        Consume_BattleSoul_HeroUpdate, Consume_Rune_SkillTreeUpdate, Consume_Rune_SkillTreeEvolve,
                        Consume_Normal_Stone_EmblemRefined, Consume_High_Stone_EmblemRefined,
                        Consume_Apocalypse_EmblemRefined, Consume_Blessing_EmblemRefined)

struct AnalyticsMgr {
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  // Starts reporting, also what the state layer reports through state::Ports::analytics.
  static void Init();
  // Called by Init. After StopReporting it sends Start again without putting a new port in place
  // for the state layer.
  static void StartReporting();
  // Sends a Stop call and keeps no state here: later reports are still handed to the service.
  static void StopReporting();

  // The three account setters send the account with one field each, on every call, so a caller
  // reports just what has changed.
  static void SetAccountServer(std::string_view account, std::string_view serverName);
  static void SetAccountName(std::string_view account, std::string_view name);
  static void SetAccountLevel(std::string_view account, int level);

  // Sent on every call, with no memory of earlier ones, so call it once for each gain.
  static void Reward(double virtualCurrencyAmount, std::string_view reason);
  // The enumerator's name becomes the reason, such as "Reward_DailySignIn".
  static void Reward(double virtualCurrencyAmount, GemDealEventType eventType);
  // The price is passed on as given, not multiplied by the item number.
  static void ItemPurchase(std::string_view item, int itemNumber, double priceInVirtualCurrency);
  static void ItemPurchase(GemDealEventType eventType, int itemNumber, double priceInVirtualCurrency);
  static void ItemUse(std::string_view item, int itemNumber);
  static void ItemUse(ConsumeItemEventType consumeItemEventType, int itemNumber);

  // The id goes first, followed by `parameters` in their order. Whether an event repeats depends
  // on its position in the enum; GameLoading repeats unless a parameter has the key "NewPlayer",
  // which limits it to once for an account.
  static void OnEvent(AnalyticsEventType eventID, const Parameters& parameters = {});

  // Begin, completion and failure are remembered apart, so a begin that was already reported does
  // not hold back its completion, and nothing here checks that a completed mission was begun.
  static void MissionBegin(AnalyticsMissionType missionType);
  static void MissionCompleted(AnalyticsMissionType missionType);
  static void MissionFailed(AnalyticsMissionType missionType, std::string_view msg);
  // Each half is filtered on its own, so after an earlier MissionBegin it can be that just the
  // completion goes out.
  static void MissionDone(AnalyticsMissionType missionType);  // begun and completed at once
  // These take any name, and report on every call instead of once for each account or day.
  static void MissionBegin(std::string_view missionID);
  static void MissionCompleted(std::string_view missionID);
  static void MissionFailed(std::string_view missionID, std::string_view msg);

  // Levels 102 to 400 of the map: entered, and won or lost, each once for an account.
  static void LevelEnterMissionBegin(int levelId);
  static void LevelEnterMissionCompleted(int levelId);
  // Has a mark of its own, apart from entering: for level 102 the mission is "Result102", where
  // entering has "Enter102".
  static void LevelResultMissionBegin(int levelId);
  // A loss goes out as a failed mission with a fixed reason, and uses up the one report that the
  // level has for its result.
  static void LevelResultMissionCompleted(int levelId, bool isWin);
};

}  // namespace app
