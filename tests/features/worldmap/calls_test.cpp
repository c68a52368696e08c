// The map's calls against the local server: answered, refused and lost.
#include "battle/setup/start_by_home_data.h"
#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "features/home/hud/home_hud.h"
#include "features/rewards/view_player_levelup.h"
#include "features/worldmap/level/level_rules.h"
#include "features/worldmap/level/view_level_detail.h"
#include "features/worldmap/level/view_rush_reward.h"
#include "features/worldmap/map/view_chapter.h"
#include "features/worldmap/map/view_map.h"
#include "net/errors.h"
#include "tests/features/feature_test.h"
#include "ui/boxes/message_box.h"
#include "ui/ports/guide_port.h"
#include "ui/roots.h"
#include "ui/view_manager.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using ui::ViewManager;

struct MapCalls : FeatureTest {
  void SetUp() override { LogIn(); }
  void TearDown() override { ui::GuidePort::instance = std::make_unique<ui::GuidePort>(); }

  ViewLevelDetail& OpenLevel(int level) {
    ViewLevelDetail& detail = ViewManager::Show<ViewLevelDetail>();
    detail.SetInfo(level);
    Step();
    return detail;
  }
  void Refuse(std::string_view button) {
    Refused([&] { Tap(button); });
  }
  // Of the battles at level 102.
  static std::string CounterAfter(int fought) {
    const int most = data::MapLevelCsvData::NumOfTime(102);
    return fmt::format("{}/{}", most - fought, most);
  }
  static size_t SweepRows() { return app::Scenes::FindAll<WidgetRushLevelReward>().size(); }
};

TEST_F(MapCalls, ARefusedChestCanBeClaimedAgain) {
  ViewManager::Show<ViewMap>().SetInfo(1, false);
  Step();
  Refuse("widgetLevelTreasureGroup/chest");
  EXPECT_EQ(ChestOf(1, false).status, ChapterChest::Status::TODO);
  const int gems = GameData::Player.Gem;
  Tap("widgetLevelTreasureGroup/chest");
  EXPECT_TRUE(See("alreadyReward"));
  EXPECT_GT(GameData::Player.Gem, gems);
}

TEST_F(MapCalls, AChestOfSeveralIsClaimedByATap) {
  auto& chest = engine::Templates::Make<WidgetLevelTreasure>("View/WorldMap/LevelTreasure", &ui::Roots::Scene());
  chest.SetInfo(0, 1, false);
  Refused([&] { chest.buttonTreasure->Click(); });
  EXPECT_FALSE(chest.labelDone->Running());
  chest.buttonTreasure->Click();
  EXPECT_TRUE(Until([&] { return chest.labelDone->Running(); }));
  EXPECT_TRUE(GameData::isLevelMapTreasureReceived(ChestOf(1, false).id));
}

TEST_F(MapCalls, TheWayToANewFeatureClosesTheMapUnlessItIsTheEliteLevels) {
  HomeHUD::Instance().OnTapMap();
  Pass(1);
  for (const bool elite : {true, false}) {
    ViewManager::Show<ViewNewFeatureUnlock>().SetInfo(elite ? FEATURE_UNLOCK_ELITELEVEL : FEATURE_UNLOCK_ARENA);
    Pass(1);
    ViewManager::GetView<ViewNewFeatureUnlock>()->buttonGoto->Click();
    Pass(4);
    EXPECT_FALSE(ViewManager::GetView<ViewNewFeatureUnlock>());
    EXPECT_EQ(ViewManager::GetView<ViewMap>() != nullptr, elite);
  }
}

TEST_F(MapCalls, ABattleStartsAfterARefusalWithNothingLeftOfTheLastOne) {
  battle::startByHomeData.CorpsBattleId = 3;
  OpenLevel(102);
  Refuse("ViewLevelDetail/card/buttonBattle");
  const auto energy = GameData::Player.Energy();
  Tap("ViewLevelDetail/card/buttonBattle");
  ASSERT_TRUE(Until([] { return battle::startByHomeData.LevelId == 102; }));
  EXPECT_EQ(battle::startByHomeData.CorpsBattleId, 0);
  EXPECT_EQ(GameData::Player.Energy(), energy);
}

TEST_F(MapCalls, SweepsGoOnAfterARefusalAndIgnoreHastyTaps) {
  OpenLevel(102);
  Tap("buttonQuickBattle");
  Tap("buttonRushN");  // while the rows still appear
  Pass(1);
  EXPECT_EQ(GameData::Level(102)->Entry, 1);
  EXPECT_EQ(SweepRows(), 2u);

  Refuse("buttonRush");
  Pass(1);
  Tap("buttonRushN");
  ASSERT_TRUE(Until([] { return SweepRows() == 6; }));
  Pass(2);
  EXPECT_GT(ViewManager::GetView<ViewRushLevelReward>()->list->view->Position(), 0.95f);
  EXPECT_EQ(GameData::ItemCount(ITEM_RUSH_TICKET), 94);
  EXPECT_EQ(ViewManager::GetView<ViewLevelDetail>()->titleChallengeCount->text, CounterAfter(6));
}

TEST_F(MapCalls, ASweepIsCountedBehindResultsThatCloseWhileTheirRowsLeave) {
  ViewLevelDetail& detail = OpenLevel(102);
  Tap("buttonQuickBattle");
  Pass(2);
  auto* results = ViewManager::GetView<ViewRushLevelReward>();
  results->buttonRush->Click();
  ASSERT_TRUE(Until([] { return GameData::Level(102)->Entry == 2; }));
  Step();
  results->Close();
  Pass(1);
  EXPECT_EQ(detail.titleChallengeCount->text, CounterAfter(2));
}

TEST_F(MapCalls, ALostSweepLeavesTheButtonsWorking) {
  OpenLevel(102);
  Tap("buttonQuickBattle");
  Pass(2);
  Lost([&] { Tap("buttonRush"); });
  Pass(2);
  const int entries = GameData::Level(102)->Entry;
  Tap("buttonRush");
  EXPECT_TRUE(Until([&] { return GameData::Level(102)->Entry > entries && SweepRows() == 2; })) << Seen();
  ExpectSameAfterLogin();
}

TEST_F(MapCalls, EliteEntriesAreBoughtForGemsThatThePlayerHas) {
  ViewLevelDetail& detail = OpenLevel(10101);
  EXPECT_FALSE(detail.buttonAddEntry->Running());
  Tap("buttonQuickBattle");
  Pass(2);
  Tap("buttonRushN");
  Pass(2);
  ViewManager::GetView<ViewRushLevelReward>()->Close();

  const int gems = std::exchange(GameData::Player.Gem, 0);
  Tap("buttonAddEntry");
  Step();
  Tap("buttonYes");
  ASSERT_TRUE(ViewManager::GetView<ui::MessageBox>());
  ViewManager::GetView<ui::MessageBox>()->Close();
  GameData::Player.Gem = gems;
  Pass(1);
  Tap("buttonYes");
  ASSERT_TRUE(Until([&] { return !detail.buttonAddEntry->Running(); }));
  EXPECT_LT(GameData::Player.Gem, gems);
  EXPECT_GT(EntriesLeft(*GameData::Level(10101)), 0);
}

TEST_F(MapCalls, TheChapterCardTellsItsStoryOnceAndOffersAnotherTry) {
  struct Story : ui::GuidePort {
    bool HasDialog(int) override { return true; }
    void PlayDialog(Dialog, engine::Callback<> finished) override {
      log += "play ";
      finished();
    }
    void StopDialog() override { log += "stop"; }
    std::string log;
  };
  Story* story = new Story;
  ui::GuidePort::instance.reset(story);
  server->game.faults.error = net::SERVER_ERROR;
  ViewManager::Show<ViewChapter>().SetInfo(9);
  EXPECT_THAT(CloseBox(), testing::HasSubstr("As asked for."));
  server->game.faults.error = {};
  Tap("buttonYes");
  EXPECT_TRUE(Until([] { return !ViewManager::GetView<ViewChapter>(); }));
  EXPECT_EQ(story->log, "play stop");
  EXPECT_EQ(GameData::GetShouldShowChapter(), 0);
}

}  // namespace
}  // namespace features
