// The first hour of a player, call by call as his screens send them, and days that go by.
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "localserver/calls.h"
#include "proto/battles.sproto.h"
#include "proto/protocol.h"
#include "proto/shops.sproto.h"
#include "proto/tutorial.sproto.h"
#include "tests/localserver/server_test.h"

namespace localserver {
namespace {

using namespace QuillornSprotoType;
using namespace data::ERId;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

// Plays a new account through tutorials, battles, upgrades, shops, the arena and the days after,
// and checks that each answer fits what the server holds. Win makes a whole battle out of its two
// calls, and Look logs in again, so that checks see the server's own state and not what an answer
// claimed. Many checks are relative: a test takes a Look before the step and compares after it.
// The last two tests ask whether the largest player fits into a frame and whether every call gets
// an answer.
struct PlayTest : ServerTest {
  LevelEndBattle::response Win(int64_t level, int64_t tutorial = 0) {
    EXPECT_TRUE(Do<LevelStartBattle>({.levelId = level}).isEnergyEnough);
    LevelEndBattle::request report{
        .levelId = level, .star = 3, .fightHeroes = {proto::Make<FightHero>({.id = HERO_BAREN, .pos = 20})}};
    // The field stays unset for 0, so that an ordinary battle finishes no step of the tutorial.
    if (tutorial != 0) report.tutorial = tutorial;
    return Do<LevelEndBattle>(report);
  }
  // As it stands on the server.
  std::shared_ptr<QuillornSprotoType::Player> Look() { return LogIn().player; }
  // Gives 0 for an item that is not among the rewards, so callers need no check of their own.
  static int64_t Value(const proto::Records<Reward>& rewards, int64_t item) {
    const auto reward = FindById(rewards, item);
    return reward ? +reward->count : 0;
  }
};

TEST_F(PlayTest, LeadsThroughTheFirstHour) {
  const auto newcomer = Begin();
  EXPECT_EQ(newcomer->recordInfo->tutorial, 1);
  for (const int64_t tutorial : {1, 2, 3})
    EXPECT_EQ(Do<CompleteTutorial>({.tutorialId = tutorial}).nextTutorialId, tutorial + 1);
  const auto treasure = Do<CompleteTutorial>({.tutorialId = 4});
  EXPECT_THAT(treasure.rewards, SizeIs(11));
  EXPECT_EQ(treasure.rewards[0]->hero->id, HERO_BAREN);
  EXPECT_FALSE(treasure.rewards[0]->HasId());  // a new hero, no emblems
  EXPECT_EQ(treasure.nextTutorialId, 5);
  EXPECT_FALSE(Do<PlayerChangeName>({.name = "no spaces"}).ok);
  // The name the server proposes must pass the server's own rules, unlike the one with a space
  // above.
  EXPECT_TRUE(Do<PlayerChangeName>({.name = Do<PlayerRandomName>().name}).ok);
  Do<ShowedChapter>({.chapterId = 1});

  const auto first = Win(101, 5);
  EXPECT_EQ(first.nextTutorialId, 6);
  EXPECT_EQ(first.newLevel->id, 102);
  EXPECT_EQ(first.playerLevel, 2);
  EXPECT_EQ(Value(first.rewards, ITEM_GOLD), data::MapLevelCsvData::OutputHeroGold(101));
  const auto dialog = Do<ShowedDialog>({.dialogId = 7});
  // The right side asks for the same dialog again. Should that bring rewards a second time, it
  // becomes 0, which is not the id of the first reward, and the check fails.
  EXPECT_EQ(dialog.rewards.at(0)->id,
            Do<ShowedDialog>({.dialogId = 7}).HasRewards() ? 0 : +dialog.rewards[0]->id);  // only once
  const auto second = Win(102, 6);
  EXPECT_EQ(second.nextTutorialId, 7);
  EXPECT_EQ(second.updatedMainQuests.at(0)->progress, 2);

  const auto upgrade = proto::Make<HeroUpgrade::request>({.heroId = HERO_BAREN, .upgradeLevel = 1});
  EXPECT_EQ(Do<CompleteTutorial>({.tutorialId = 7, .heroUpgrade = upgrade}).nextTutorialId, 8);
  const auto reward = Do<MainQuestReward>({.questId = 1});
  EXPECT_GT(Value(reward.rewards, ITEM_ENERGY_BOTTLE), 0);
  EXPECT_EQ(reward.nextQuest->id, 2);

  for (int64_t level = 103; level <= 110; ++level) Win(level);
  const auto me = Look();
  EXPECT_TRUE(me->levels.Find(201));
  EXPECT_EQ(me->heroes.Find(HERO_BAREN)->lv > 1, true);
  EXPECT_EQ(me->mainQuests.Find(2)->progress, 2);
}

TEST_F(PlayTest, RaisesHeroesForWhatTheyCost) {
  Begin();
  for (const int64_t tutorial : {1, 2, 3, 4}) Do<CompleteTutorial>({.tutorialId = tutorial});
  Do<MailFetchNew>();
  for (const int64_t mail : {1, 2, 3}) Do<MailReceiveAttachments>({.mailId = mail});
  for (int64_t level = 101; level <= 106; ++level) Win(level);
  // Taken before the first upgrade, since the checks below measure level, souls and gold against
  // it.
  const auto before = Look();

  const auto upgrade = Do<HeroUpgrade>({.heroId = HERO_BAREN, .upgradeLevel = 2});
  EXPECT_EQ(upgrade.heroLevel, before->heroes.Find(HERO_BAREN)->lv + 2);
  EXPECT_LT(upgrade.battleSoulBalance, before->battleSoul);
  const int64_t weapon = data::HeroesCsvData::EqpWeapon(HERO_BAREN);
  const auto sharpened = Do<EquipmentUpgrade>({.heroId = HERO_BAREN, .equipmentIds = {weapon}, .upgradeLevels = {2}});
  EXPECT_THAT(sharpened.equipmentLevels, testing::ElementsAre(3));
  EXPECT_EQ(sharpened.consumeItems.at(0)->id, ITEM_GOLD);
  // What the answer says was paid must be exactly what is gone from the account: with 1000 before
  // and 300 consumed, 700 are left.
  EXPECT_EQ(Look()->gold, before->gold - sharpened.consumeItems[0]->count);

  // Beyond what he may or can pay for.
  client->Send<HeroUpgrade>({.heroId = HERO_BAREN, .upgradeLevel = 50},
                            [](const auto& response) { EXPECT_EQ(response.error->code, net::CLIENT_ERROR); });
  Play();
  client->Send<HeroEvolve>({.heroId = HERO_BAREN},
                           [](const auto& response) { EXPECT_EQ(response.error->code, net::CLIENT_ERROR); });
  Play();
  // The refused evolution must have left the hero as he was, not only have answered with an error.
  EXPECT_EQ(Look()->heroes.Find(HERO_BAREN)->evl, before->heroes.Find(HERO_BAREN)->evl);
}

TEST_F(PlayTest, SellsAndOpensShops) {
  Begin();
  const auto shop = Do<ShopRefresh>({.shopId = 1}).shop;
  EXPECT_THAT(shop->items, Not(IsEmpty()));
  // Without force the shop keeps its goods, so the first item is the same. Only the forced refresh
  // below is counted and costs gems.
  EXPECT_EQ(Do<ShopRefresh>({.shopId = 1}).shop->items[0]->id, shop->items[0]->id);
  const int64_t gems = Look()->gem;
  const auto renewed = Do<ShopRefresh>({.shopId = 1, .force = true});
  EXPECT_EQ(renewed.shop->dailyRefresh, 1);
  EXPECT_EQ(Look()->gem, gems - renewed.consumeItems.at(0)->count);
  EXPECT_EQ(Do<BuyGold>({.count = 1}).success.size(), 1u);

  const auto found = Do<TreasureReceiveTicket>();
  EXPECT_GT(found.freeTicketTime, Now());
  const auto treasure = Do<TreasureOpen>().treasureInfo;
  EXPECT_GE(treasure->treasures.size(), 5u);
  EXPECT_GT(treasure->expireAt, Now());
}

TEST_F(PlayTest, StartsEachDayAfresh) {
  Begin();
  for (const int64_t tutorial : {1, 2, 3, 4}) Do<CompleteTutorial>({.tutorialId = tutorial});
  Win(101);
  EXPECT_THAT(Do<ReceiveLoginRewards>().rewards, SizeIs(1));
  const auto today = Look();
  EXPECT_EQ(today->levels.Find(101)->ent, 1);
  EXPECT_FALSE(today->dailyInfo->loginRewardAvailable);
  Pass(86400);
  const auto tomorrow = Look();
  EXPECT_EQ(tomorrow->levels.Find(101)->ent, 0);
  EXPECT_TRUE(tomorrow->dailyInfo->loginRewardAvailable);
  EXPECT_EQ(tomorrow->dailyInfo->continuousLogin->continueDays, 2);
  // The new day has filled the energy up to at least level + 60, so a player of level 2 has 62 or
  // more.
  EXPECT_GE(tomorrow->energy, tomorrow->level + 60);
  // Coming back on the very next day continued the row of logins; three days at once break it.
  Pass(3 * 86400);
  EXPECT_TRUE(Look()->dailyInfo->continuousLogin->stopped);
}

TEST_F(PlayTest, InventsOpponents) {
  Begin();
  const auto arena = Do<ArenaRefreshOpponents>();
  EXPECT_THAT(arena.opponents, SizeIs(4));
  const auto fight = Do<ArenaStartBattle>({.opponentId = arena.opponents[0]->id});
  EXPECT_THAT(fight.opponentHeroes, SizeIs(5));
  EXPECT_EQ(fight.opponentHeroes[0]->id, arena.opponents[0]->heroes[0]->id);  // the same that was shown
  // The token from the start tells the server which battle this result belongs to. The winner then
  // takes the rank his opponent had.
  const auto won = Do<ArenaEndBattle>({.battleToken = fight.battleToken, .win = true});
  EXPECT_EQ(won.arenaRank, arena.opponents[0]->arenaRank);
  EXPECT_EQ(won.newHighRank, won.arenaRank);
  EXPECT_EQ(Do<PlayerAllHeroesInfo>({.playerId = arena.opponents[1]->id}).playerName, arena.opponents[1]->name);
}

// Whoever has everything must still fit into one frame, or he could never log in again.
TEST_F(PlayTest, SendsTheRichestPlayer) {
  server->game.newPlayersAreHome = true;
  const auto me = Begin();
  EXPECT_EQ(me->recordInfo->tutorial, 8);
  // Only what is missing is added, so no id comes twice. All this changes just the test's copy,
  // which is then packed here without asking the server.
  for (const auto& [id, row] : data::HeroesCsvData::Data)
    if (row.IsForPlayer && !me->heroes.Find(id)) me->heroes.push_back(NewHero(id));
  for (const auto& hero : me->heroes) hero->items = {400, 401, 402, 403, 404};
  for (const auto& [id, row] : data::ItemCsvData::Data)
    if (!me->items.Find(id)) me->items.push_back(proto::Make<Item>({.id = id, .count = 123456, .t = 0}));
  for (const auto& [id, row] : data::MapLevelCsvData::Data)
    if (!me->levels.Find(id)) me->levels.push_back(proto::Make<Level>({.id = id, .str = 3, .ent = 1, .buy = 1}));
  EXPECT_LT(proto::PackAnswer(PlayerLogin::response{.player = me}, 1).size(), 65000u);
}

// Whatever is asked with an empty request: an answer or a refusal, and the connection holds.
TEST_F(PlayTest, AnswersEveryCall) {
  Begin();
  // A bare connection and not a client, so that the test packs each request and decodes each
  // answer itself.
  const auto other = std::make_shared<net::Connection>();
  engine::Engine::Run(other->Open("127.0.0.1", server->game.Port(), "anna", 15));
  const auto play = [&] {
    for (int i = 0; i < 6; ++i) Play(1), other->Update();
  };
  play();
  int64_t session = 0;
  const auto ask = [&](const proto::Call& call, proto::RecordRef request) {
    // Each request gets the next session number, and the answer has to carry the same one. So an
    // answer that is late or doubled cannot pass for that of the next call.
    other->Send(proto::PackRequest(request, ++session));
    play();
    const auto answer = other->GetRPCPackage();
    ASSERT_TRUE(answer) << call.name;
    const proto::Payload payload(*answer);
    EXPECT_EQ(payload.header.session, session);
    // Decoded twice: as the call's own response, to show that it can be read, and below as another
    // call's response, of which only the error is used.
    proto::Decode(payload.Record(), call.response);
    // A call counts as known if it has a handler or its tag is not above that of PlayerReLogin.
    // Known calls may answer anything; the others must be refused with SERVER_ERROR.
    const bool isKnown = Handlers().contains(call.tag) || call.tag <= PlayerReLogin::Tag;
    ShowedChapter::response error;
    proto::Decode(payload.Record(), error);
    EXPECT_TRUE(isKnown || error.error->code == net::SERVER_ERROR) << call.name;
  };
  // The login comes first, so that the calls after it are made by a player who is in.
  ask(*proto::QuillornProtocol::Find(PlayerLogin::Tag), PlayerLogin::request{.accountId = "anna"});
  // The empty request is a temporary that lives until ask has returned, so the bare pointer to it
  // stays valid throughout.
  for (const proto::Call& call : proto::QuillornProtocol::Calls) ask(call, {call.request, call.request.make().get()});
  errors.entries.clear();  // of calls that name nothing
}

}  // namespace
}  // namespace localserver
