#include "tests/app/app_test.h"

#include "app/loading/loading_views.h"
#include "app/loading/scene_loading.h"
#include "core/save_store.h"
#include "data/tables/Loading.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/widgets/local.h"

namespace app {

// A battle scene whose set-up fails.
struct BrokenBattle : engine::Component {
  void CallOnlyOnceWhenSceneLoaded() { throw std::runtime_error("no such map"); }
};
COMPONENT(app::BrokenBattle, engine::Component, (), (CallOnlyOnceWhenSceneLoaded))

namespace {

using testing::ElementsAre;

struct SceneLoadingTest : AppTest {
  SceneLoadingTest() {
    data::CsvManager::Init();
    state::GameData::Init();
  }
};

TEST_F(SceneLoadingTest, TearsDownUnderTheCoverAndTellsHomeWhenItIsSeen) {
  std::vector<std::string> log;
  const auto note = [&](std::string what) {
    return [&log, what] {
      const engine::Object* cover = Scenes::Find("LoadingWorker");
      log.push_back(fmt::format("{} in {}, {}", what, Scenes::Current(), cover ? "covered" : "seen"));
    };
  };
  engine::Referable listener;
  GameLoadingManager::leavingBattle.Add(&listener, note("battle left"));
  Scenes::Define("battle_test", [] {});
  engine::Engine::Run(Scenes::Load("battle_test"));
  Step();

  GameLoadingManager::LoadHomeAtBattle();
  GameLoadingManager::LoadBattleAtHome("battle_test");
  ExpectError("there has a worker is loading another scene currently");
  const double begun = engine::Time::realNow;
  ASSERT_TRUE(Until([&] { return !GameLoadingManager::IsLoading(); }));
  EXPECT_GE(engine::Time::realNow - begun, 2.4);
  EXPECT_LE(engine::Time::realNow - begun, 2.7);
  EXPECT_THAT(log, ElementsAre("battle left in battle_test, covered"));
}

// Where he has tapped, the new scene may have a button.
TEST_F(SceneLoadingTest, WhoeverTapsWhileItLoadsSeesTheNewSceneBeforeHeCanPressAnything) {
  Scenes::Define("battle_test", [] {});
  for (const bool taps : {false, true}) {
    SCOPED_TRACE(taps);
    GameLoadingManager::LoadBattleAtHome("battle_test");
    Pass(1);
    if (taps)
      for (const auto kind : {engine::InputEvent::Kind::Press, engine::InputEvent::Kind::Release})
        engine::Input::Send({.kind = kind, .position = {9, 9}});
    ASSERT_TRUE(Until([] { return !GameLoadingManager::IsLoading(); }));
    Pass(0.5f);
    EXPECT_EQ(engine::InputLock::Locked(), taps);
    Pass(0.4f);
    EXPECT_FALSE(engine::InputLock::Locked());
  }
}

TEST_F(SceneLoadingTest, ABrokenBattleLeadsHome) {
  ExpectError("no such map");
  ExpectError("battle_that_is_missing");
  Scenes::Define("battle_broken", [] { engine::Object::Make("SceneInitializer").Add<BrokenBattle>(); });
  for (const auto& [scene, text] :
       {std::pair{"battle_broken", LOC_DATA_ABNORMAL}, {"battle_that_is_missing", LOC_GAME_FILES_DAMAGED}}) {
    GameLoadingManager::LoadBattleAtHome(scene);
    EXPECT_EQ(CloseBox(), Str(text));
    EXPECT_TRUE(Until([] { return Scenes::Current() == "Home" && !GameLoadingManager::IsLoading(); })) << scene;
  }
}

TEST_F(SceneLoadingTest, ADailyLimitCountsThePicturesBesideIt) {
  auto& rules = const_cast<std::remove_cvref_t<decltype(data::LoadingCsvData::Data)>&>(data::LoadingCsvData::Data);
  const auto all = std::exchange(rules, {});
  data::LoadingRecord& rule = rules[1] = {};
  rule.LoadingPic = {"PAN_Loading_1", "PAN_Loading_2"};
  rule.TiggerType = {"ADailyTiggerTimesLimit", "BDailyTiggerTimesLimit"};
  rule.TiggerParam = {{2}, {2}};
  const auto shown = [] {
    int count = 0;
    while (count < 5 && !GameLoadingManager::LoadLoading("home").empty()) ++count;
    return count;
  };
  rule.Weight = {100, 0};
  EXPECT_EQ(shown(), 5) << "only the last limit of a row counts";
  rule.Weight = {-1, 101};  // with a weight of 0, a draw of 0 would still choose the first picture
  EXPECT_EQ(shown(), 2);
  ticks += 24 * 3600 * engine::Time::TicksPerSecond;
  EXPECT_EQ(shown(), 2) << "a new day";
  rules = all;
}

TEST_F(SceneLoadingTest, EveryChangeFindsAnOverlay) {
  for (const char* from : {"landing", "home", "battle"})
    for (int i = 0; i < 50; ++i) {
      const std::string path = GameLoadingManager::LoadLoading(from);
      ASSERT_THAT(engine::Templates::Check(path), testing::IsEmpty()) << from << ": " << path;
    }
  for (const auto& [id, row] : data::LoadingCsvData::Data)
    for (const std::string& picture : row.LoadingPic)
      if (picture.starts_with("PAN_"))
        EXPECT_THAT(engine::Templates::Check("UI/Loading/" + picture), testing::IsEmpty()) << "Loading.csv, " << id;
}

TEST_F(SceneLoadingTest, TheHeroOverlayShowsEveryHero) {
  auto& view = engine::Templates::Make<ViewLoadingHeroInfo>("UI/Loading/PAN_Loading_4");
  Step();
  view.UpdateHeroInfo(100);
  EXPECT_FLOAT_EQ(view.progressSTR->Value(), 1 - 22 / 40.0f);
}

TEST_F(SceneLoadingTest, CloudsCallBackTheLatestRequest) {
  std::string log;
  CloudLoading& clouds = CloudLoading::Instance();
  clouds.Close(engine::Unowned([&] { log += "closed "; }));
  clouds.Open(engine::Unowned([&] { log += "open "; }));
  Pass(4);
  EXPECT_EQ(log, "open ");
}

TEST_F(SceneLoadingTest, CloudsStopTouchesAndTweensWhileTheSceneChanges) {
  Scenes::Define("meadow", [] {});
  CloudLoading& clouds = CloudLoading::Instance();
  const engine::Tween kept = engine::CountTo(&clouds, 0, 1, 100, [](int) {});
  clouds.LoadLevel("meadow", true);
  Step();
  EXPECT_TRUE(engine::InputLock::Locked());
  EXPECT_TRUE(kept.Playing());
  ASSERT_TRUE(Until([] { return !engine::InputLock::Locked(); }));
  EXPECT_EQ(Scenes::Current(), "meadow");
  EXPECT_FALSE(kept.Alive());

  clouds.LoadLevel("Home", true);
  clouds.Open({});
  EXPECT_FALSE(engine::InputLock::Locked()) << "a cancelled change frees input";
}

}  // namespace
}  // namespace app
