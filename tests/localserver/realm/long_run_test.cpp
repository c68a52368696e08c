// Long runs of random calls.
#include <random>
#include <ranges>
#include <set>

#include "localserver/player/calls.h"
#include "state/arena/arena_data.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/heroes/fight_power.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/level_data.h"
#include "state/quests/quest_data.h"
#include "state/shops/explore_treasure.h"
#include "tests/localserver/realm/random_calls.h"
#include "tests/localserver/realm/realm_test.h"
#include "tests/state/client_state.h"

namespace localserver {
namespace {

using state::ClientState;
using state::GameData;

struct LongRunTest : RealmTest {
  ~LongRunTest() override { GameData::Init(); }
  RandomCalls Requests(bool isWild) {
    return {realm.store.Read(), me, [this](size_t below) { return random() % below; }, isWild};
  }

  // Returns a function that sends a random call of this kind. `apply` does with the answer what the screen of that call
  // does.
  template <class Call, class Apply>
  std::function<bool()> Move(Apply apply) {
    return [this, apply] {
      last = Call::request::Type.name;
      typename Call::request request;
      Requests(false).Fill(Call::request::Type, &request);
      const auto response = Try<Call>(request);
      if (!response.error) apply(request, response);
      return !response.error;
    };
  }
  template <class... Call>
  std::vector<std::function<bool()>> PlainMoves() {
    return {Move<Call>([](auto&, auto& response) { GameData::Update(response); })...};
  }
  std::vector<std::function<bool()>> ScreenMoves();
  void LogInClient() { GameData::Update(Look(), Now(), 0, {}, true); }

  std::minstd_rand random{7};
  std::string last;
};

std::vector<std::function<bool()>> LongRunTest::ScreenMoves() {
  const auto toHero = [](auto& request, auto& response) {
    GameData::Update(response, *GameData::Hero(request.heroId));
  };
  const auto toRequest = [](auto& request, auto& response) { GameData::Update(response, request); };
  const auto toLevel = [](auto& request, auto& response) { GameData::Update(response, request.levelId); };
  const auto toId = [](auto& request, auto& response) { GameData::Update(response, request.id); };
  const auto toQuest = [](auto& request, auto& response) {
    GameData::Update(response, state::QuestData{int(request.questId)});
  };
  const auto toPiece = [](auto& request, auto& response) {
    const auto hero = GameData::Hero(request.heroId);
    GameData::Update(response, {hero->GetEquipment(int(request.equipmentIds[0]))}, *hero);
  };
  return {
      Move<HeroUpgrade>(toHero),
      Move<HeroEvolve>(toHero),
      Move<HeroEquip>(toHero),
      Move<EquipmentUpgrade>(toPiece),
      Move<LevelEndBattle>(toRequest),
      Move<RushLevel>(toLevel),
      Move<TroopsChallengeEndBattle>(toRequest),
      Move<ReceiveFreeEnergy>(toId),
      Move<BuyRunePackage>(toId),
      Move<MainQuestAccept>(toQuest),
      Move<MainQuestReward>(toQuest),
      Move<DailyQuestReward>(toQuest),
      Move<MailReceiveAttachments>([](auto& request, auto& response) { GameData::Update(response, request.mailId); }),
      Move<ReceiveMapChest>([](auto& request, auto& response) { GameData::Update(response, request.chestId); }),
      Move<SparDecompose>([](auto& request, auto& response) { GameData::Update(response, request.sparIds); }),
      Move<CrusadeChallengeEndBattle>([](auto& request, auto& response) {
        GameData::CursadeChallengeData.SelectedIndex = int(request.selectLevel);  // as since the start of the battle
        GameData::Update(response, request);
      }),
      Move<CrusadeChallengeReward>([](auto&, auto& response) { GameData::CursadeChallengeData.Update(response, {}); }),
      Move<ArenaEndBattle>(toRequest),
      Move<CorpsChallengeEndBattle>(toRequest),
      Move<GuildArenaEndBattle>(toRequest),
      Move<SkillTreeUpgrade>(
          [](auto& request, auto& response) { GameData::Update(response, request.armyType, request.attributeType); }),
      Move<SellItem>([](auto& request, auto& response) {
        GameData::Update(response, request.items[0]->id, request.items[0]->count);
      }),
      Move<ReceiveActivitiesReward>([](auto&, auto& response) { GameData::UpdateAddRewards(response.rewards); }),
      Move<SparEmbed>([](auto& request, auto& response) {
        GameData::Update(response);
        GameData::Hero(request.heroId)->UpdateSpar(request.slot, GameData::SparDatas().at(request.sparId));
      }),
      Move<BadgeUpgrade>([](auto& request, auto& response) {
        GameData::Update(response);
        GameData::Hero(request.heroId)->UpdateBadgeLevel(response.badgeLevel, true);
      })};
}

// A new day reaches the client only with a login, so the run has one after each night.
TEST_F(LongRunTest, LeavesTheClientAsANewLoginWould) {
  Veteran();
  auto moves =
      PlainMoves<BuyGold, BuyEnergy, BuyEliteLevel, ShopRefresh, ShopBuyItem, RedeemCode, TreasureOpen, TreasureBuy,
                 TreasureBuyTicket, TreasureReceiveTicket, SoulBoxRefresh, SoulBoxBuy, SparDrawOpen, SparDrawUnlock,
                 SparUpgrade, ReceiveLoginRewards, ReceiveLoveHeroHeart, ReceiveLoveHeroReward, ReceiveVIPPackage,
                 ReceiveGiftPackage, ReceiveContinousLoginReward, ReceiveGoldMine, HomeClaimPromotePlayerReward,
                 DailyQuestRewardAll, SevenDayQuestReward, MainQuestBuyTicket, ArenaRefreshOpponents, ArenaStartBattle,
                 ArenaBuyTicket, CorpsChallengeClaimDailyBonus, CrusadeChallengeReset, GuildSign, GuildSignReward,
                 GetGuildTeamsInfo, GuildArenaStartBattle>();
  AppendAll(moves, ScreenMoves());
  int done = 0;
  for (int day = 0; day < 3; ++day, Pass(SecondsOfDay)) {
    LogInClient();
    for (int call = 0; call < 240; ++call) {
      Pass(29);
      if (!moves[random() % moves.size()]()) continue;
      ++done;
      const std::set<std::string> played = ClientState();
      const int energy = GameData::Player.Energy();
      LogInClient();
      ASSERT_THAT(state::Differences(played, ClientState()), IsEmpty()) << last;
      ASSERT_EQ(GameData::Player.Energy(), energy) << last;
    }
  }
  EXPECT_GT(done, 300);
}

// The fixture fails on the warning that an unforeseen exception would log.
TEST_F(LongRunTest, AnswersOrRefusesAnything) {
  const int64_t veteran = Veteran(), newcomer = Prepare(R"({"account": "anna"})");
  for (int round = 0; round < 12; ++round, Pass(7 * SecondsOfHour)) {
    me = round % 4 == 3 ? newcomer : veteran;
    OpenEverything(realm, me);
    for (const proto::Call& call :
         std::views::reverse(proto::QuillornProtocol::Calls)) {  // in reverse, so that the guild is dissolved late
      if (call.tag <= PlayerReLogin::Tag) continue;
      ASSERT_TRUE(Answers::Find(call.tag)) << call.name;
      const auto request = call.request.make();
      Requests(true).Fill(call.request, request.get());
      realm.Answer(me, call.tag, proto::Encode({call.request, request.get()}));
    }
    EXPECT_EQ(FaultOf(Look()), "");
  }
}

// The record of a player who has everything must still fit into one frame, or he could never log in again.
TEST_F(LongRunTest, SendsTheRichestPlayer) {
  std::string items = R"("ITEM_SPAR_RED_ATK_4": 598)";
  for (const auto& [id, row] : ItemCsvData::Data)
    if (row.SparItemId == None) items += fmt::format(R"(, "{}": 1234567)", ItemCsvData::RecordIdValue.at(id));
  Another("anna", R"(, "levelsWon": "LEVEL_1320", "eliteLevelsWon": "LEVEL_11301", "items": {)" + items + "}");
  for (int64_t shop = 1; shop <= 7; ++shop) Do<ShopRefresh>({.shopId = shop});
  Do<CrusadeChallengeReset>();
  Refuse<SparDrawOpen>();
  EXPECT_EQ(FaultOf(Look()), "");
}

TEST_F(LongRunTest, AnswersAnErrorInPlaceOfWhatFitsNoFrame) {
  Veteran();
  realm.store.Change([](World& world) { world.accounts[0]->mails[0]->body = std::string(70'000, 'x'); });
  Refuse<MailFetchNew>({}, net::SERVER_ERROR);
  // The log has the call and the cause, the player reads neither.
  EXPECT_THAT(errors.entries.back().text, testing::ContainsRegex("MailFetchNew.*too long"));
  EXPECT_EQ(Try<MailFetchNew>().error->msg, Loc::Str(LOC_REFUSED_BY_FAULT));
  errors.entries.clear();
}

}  // namespace
}  // namespace localserver
