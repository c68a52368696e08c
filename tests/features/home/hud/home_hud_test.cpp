// Counters, the ways into the features, and the way back from a battle.
#include "core/save_store.h"
#include "data/tables/Feature.h"
#include "engine/device/services.h"
#include "engine/device/window.h"
#include "engine/widgets/interface.h"
#include "features/home/rules/gates.h"
#include "features/worldmap/map/view_map.h"
#include "state/home/mine_data.h"
#include "state/quests/offers.h"
#include "tests/features/home/home_test.h"
#include "ui/boxes/message_box.h"

namespace features {
namespace {

using state::GameData;
using testing::ElementsAre, testing::IsEmpty;

struct Hub : HomeTest {
  void SetUp() override { LogIn(); }
};

TEST_F(Hub, ACounterRollsOnToALaterEndButOnlyBeforeThePlayersEyes) {
  WidgetPurse& purse = *Hud().labelGold;
  const auto shown = [&] { return std::stoi(purse.amount->text); };
  GameData::Player.Gold = 500;
  Pass(1);
  EXPECT_EQ(shown(), 500);
  GameData::Player.Gold = 800;
  Pass(0.3f);
  EXPECT_THAT(shown(), testing::AllOf(testing::Gt(500), testing::Lt(800)));
  GameData::Player.Gold = 1000;
  Pass(1);
  EXPECT_EQ(shown(), 1000);
  purse.Preview(300);
  Pass(1);
  EXPECT_EQ(shown(), 300);
  GameData::Player.Gold = 900;
  Pass(1);
  EXPECT_EQ(shown(), 900) << "what was bought shows, not what was thought of";
  purse.Show(false);
  GameData::Player.Gold = 7;
  purse.Show(true);
  EXPECT_EQ(shown(), 7);
}

TEST_F(Hub, EnergyCanBeBoughtAfterARefusalAndALoss) {
  const auto buy = [&] {
    Tap("buttonEnergyPlus");
    Tap("buttonYes");
  };
  const int energy = GameData::Player.Energy();
  Refused(buy);
  EXPECT_EQ(GameData::Player.Energy(), energy);
  Lost(buy);
  Pass(1);
  buy();
  EXPECT_TRUE(Until([&] { return GameData::Player.Energy() > energy; }));
  ExpectSameAfterLogin();
}

TEST_F(Hub, AButtonJoinsTheBottomRowInItsPlace) {
  Become(data::FeatureCsvData::Param(data::ERId::FEATURE_UNLOCK_ARMYTYPESKILLTREE), {107})
      .showedTutorial.push_back(114);
  Hud().CheckAvailableButtons();
  const auto slot = [](const auto& button) { return -button->GetObject().Position().x / Hud().buttonPadding; };
  EXPECT_FALSE(Hud().buttonEquipment->Running());
  EXPECT_FLOAT_EQ(slot(Hud().buttonCharacterSkillTree), 1);
  Hud().ShowButton(*Hud().buttonEquipment);
  Pass(2);
  EXPECT_FLOAT_EQ(slot(Hud().buttonEquipment), 1);
  EXPECT_FLOAT_EQ(slot(Hud().buttonCharacterSkillTree), 2);
  EXPECT_FLOAT_EQ(slot(Hud().buttonMainQuest), 4);
  EXPECT_FLOAT_EQ(Hud().buttonEquipment->GetObject().Scale().x, 1);
}

TEST_F(Hub, OnAPhoneTheOffersEndAboveTheLowerRow) {
  engine::Device::safeMargins = [] { return engine::Vec4(0.056f, 0.054f, 0.056f, 0); };
  for (const auto& offer : Hud().rightTopButtons->Children()) offer->SetActive(true);
  Pass(0.1f);
  const engine::Rect offers = engine::Interface::ScreenPlace(*Hud().rightTopButtons);
  const engine::Rect row = engine::Interface::ScreenPlace(*Hud().rightBottomButtons);
  engine::Device::safeMargins = nullptr;
  EXPECT_GE(offers.bottom, row.top);
  EXPECT_GT(row.bottom, 0.054f * engine::Window::Size().y);
}

TEST_F(Hub, EachBuildingOpensItsScreenAndTheBaseComesBack) {
  using enum Building::Type;
  Blank<screen::Mail>("mail");
  Blank<screen::TroopsChallenge>("troops");
  Blank<screen::Corps>("corps");
  Blank<screen::Crusade>("crusade");
  Blank<screen::Arena>("arena");
  Blank<screen::ExploreTreasure>("inn");
  Blank<screen::Shop>("shop");
  Blank<screen::Guild>("guild");
  Blank<screen::Rank>("rank");
  Blank<screen::ArenaTopRank>("podium");
  const std::pair<Building::Type, std::string> screens[] = {{MailBox, "mail"},
                                                            {TroopsChallenge, "troops"},
                                                            {CorpsChallenge, "corps"},
                                                            {CrusadeChallenge, "crusade"},
                                                            {Arena, "arena"},
                                                            {ExploreTreasure, "inn"},
                                                            {Shop, "shop"},
                                                            {Guild, "guild"},
                                                            {Rank, "rank"},
                                                            {ArenaTopRank, "podium"}};
  for (const auto& [kind, name] : screens) {
    BuildingOf(kind).OnTap();
    ASSERT_TRUE(Until([&] { return !opened.empty(); })) << name;
    ASSERT_THAT(TakeOpened(), ElementsAre(name));
    EXPECT_FALSE(BaseIsLive()) << name;
    engine::Scenes::Roots().back()->Get<ui::View>()->Close();
    Pass(0.5f);
    EXPECT_TRUE(BaseIsLive() && Hud().tweenHUD->Running() && engine::Camera::Main()) << name;
  }
}

TEST_F(Hub, AFailedCallOpensNothing) {
  Blank<screen::Arena>("arena");
  Blank<screen::Rank>("rank");
  for (const auto kind : {Building::Type::Arena, Building::Type::Rank}) {
    Refused([&] { BuildingOf(kind).OnTap(); });
    EXPECT_THAT(TakeOpened(), IsEmpty());
    EXPECT_TRUE(BaseIsLive());
  }
}

TEST_F(Hub, TheMailboxOpensWithoutAConnection) {
  Blank<screen::Mail>("mail");
  for (const bool hasNewMail : {false, true}) {
    app::GameMgr::synchronized.Raise({.hasNewMail = hasNewMail});
    EXPECT_EQ(engine::Scenes::Find("Tag_Building_MailBox/redPoint") != nullptr, hasNewMail);
  }
  Lost([] { Hud().OnTapMail(); });
  EXPECT_THAT(TakeOpened(), ElementsAre("mail"));
}

TEST_F(Hub, TheMineGivesItsGoldOnlyAfterFiveMinutes) {
  Blank<screen::Mine>("mine");
  GameData::GetMineData().ExploredBeginTime = core::TimeClock::Now() - std::chrono::seconds(299);
  Hud().OnTapMine();
  EXPECT_THAT(TakeOpened(), ElementsAre("mine"));
  ticks += 3600 * engine::Time::TicksPerSecond;
  const int gold = GameData::Player.Gold;
  Hud().OnTapMine();
  EXPECT_TRUE(Until([&] { return GameData::Player.Gold > gold; }));
  EXPECT_TRUE(engine::Scenes::Find("coins"));
  EXPECT_THAT(TakeOpened(), IsEmpty());
}

TEST_F(Hub, AGotoMovesTheOpenMapAndTellsOnlyOfSuccess) {
  int successes = 0;
  const engine::Callback<> count = engine::Unowned([&] { ++successes; });
  Hud().GotoForChapter(13, false, count);
  Hud().GotoForDailyQuest("Nonsense", count);
  EXPECT_EQ(successes, 0);
  Hud().GotoForLevel(203, count);
  ASSERT_TRUE(Opens<ViewMap>());
  Pass(2);
  EXPECT_EQ(Shown<ViewMap>()->MapId(), 2);
  Hud().GotoForChapter(3, true, count);
  Pass(2);
  EXPECT_EQ(ui::ViewManager::GetViews<ViewMap>().size(), 1u);
  EXPECT_EQ(std::pair(Shown<ViewMap>()->MapId(), Shown<ViewMap>()->IsElite()), std::pair(3, true));
  EXPECT_EQ(successes, 2);

  Blank<screen::HeroInfo>("hero");
  Hud().GotoForDailyQuest("UpgradeHero", count);
  Pass(0.5f);
  EXPECT_EQ(Shown<ViewMap>()->Get<engine::Widget>()->alpha, 0);
  Screens::Find<screen::HeroInfo>()->Close();
  Step();
  EXPECT_EQ(Shown<ViewMap>()->Get<engine::Widget>()->alpha, 1);
  EXPECT_FALSE(BaseIsLive());
}

TEST_F(Hub, ABattleReturnsOnceToWhereItWasStarted) {
  Blank<screen::TroopsChallenge>("troops");
  const auto detail = Blank<screen::TroopsDetail>("detail");
  Blank<screen::Corps>("corps");
  const auto crusade = Blank<screen::Crusade>("crusade");
  Blank<screen::Arena>("arena");
  const std::pair<battle::StartByHomeData, std::vector<std::string>> returns[] = {
      {{.LevelId = 20015, .AttackOnId = 3}, {"troops", "detail"}},
      {{.LevelId = 30002}, {"corps"}},
      {{.LevelId = 40001}, {"crusade"}},
      {{.LevelId = 50001}, {"arena"}},
      {{.LevelId = 60001}, {"arena"}}};
  for (const auto& [start, screens] : returns) {
    ComeHome(start);
    Hud().Show();
    EXPECT_EQ(TakeOpened(), screens);
  }
  EXPECT_EQ(detail->mode, 3);
  EXPECT_TRUE(crusade->isBackFromGame);
  guide->showing = true;
  ComeHome({.LevelId = 30002});
  EXPECT_THAT(TakeOpened(), IsEmpty()) << "a tutorial goes first";
}

TEST_F(Hub, AFirstVictoryReturnsToTheNewestChapterIfThereIsOne) {
  const std::tuple<int, int, int> cases[] = {{102, 0, 1}, {102, 102, 2}, {10101, 10101, 1}};
  for (const auto& [fought, firstPassed, chapter] : cases) {
    Become(4, {102, 201});
    core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).SetInt("LevelFirstPassed", firstPassed);
    ComeHome({.LevelId = fought});
    ASSERT_TRUE(Shown<ViewMap>());
    EXPECT_EQ(Shown<ViewMap>()->MapId(), chapter) << fought;
  }
}

TEST_F(Hub, ATutorialWaitsUntilNothingCoversTheBaseAndTheHandWaitsForIt) {
  Become(LevelOf(Gate::DailyQuest));
  ui::MessageBox& below = ui::ViewManager::ShowMsgBox("", {});
  ui::MessageBox& above = ui::ViewManager::ShowMsgBox("", {});
  Pass(1);
  Hud().TryShowTutorial();
  above.Close();
  Pass(1);
  EXPECT_THAT(guide->started, IsEmpty());
  below.Close();
  EXPECT_THAT(guide->started, IsEmpty()) << "whoever has closed it may open the next one";
  ASSERT_TRUE(Until([&] { return !guide->started.empty(); }));
  EXPECT_THAT(guide->started, ElementsAre("TutorialUnlockDailyQuest"));
  EXPECT_TRUE(engine::InputLock::Locked());
  ExpectInput();
  for (const bool showing : {true, false}) {
    guide->showing = showing;
    Hud().ShowHandOnBattleMap();
    EXPECT_EQ(Hud().widgetHomeHand->Running(), !showing);
  }
}

TEST_F(Hub, TheFirstPurchaseGiftWaitsForAQuietEntryOnceADay) {
  Blank<screen::FirstPurchaseTip>("gift");
  Blank<screen::Corps>("corps");
  core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).DeleteKey("FirstPurchaseTip" + account);
  ASSERT_TRUE(GameData::HasFirstPurchaseReward());
  state::Offers::Mute(account, false);
  ComeHome({.LevelId = 30002});
  EXPECT_THAT(TakeOpened(), ElementsAre("corps"));
  ComeHome();
  EXPECT_THAT(TakeOpened(), ElementsAre("gift"));
  ComeHome();
  EXPECT_THAT(TakeOpened(), IsEmpty());

  Hud().OpenFirstPurchaseTip();
  GameData::Update(state::wire::ReceiveGiftPackage::response{.receivedGiftPackage = {1, 2}});
  engine::Scenes::Find("gift")->Get<ui::View>()->Close();
  EXPECT_TRUE(Until([] { return !Hud().buttonFirstPurchasePackage->Running(); }));
}

}  // namespace
}  // namespace features
