/*
 * Checks what is left when tutorials for newly unlocked features end: which view stands, whether
 * the camera has its limits back, which battle is set up. The small functions at the top are the
 * checks and reaches that the rows of the suite name. UnlockTest covers cases that need steps of
 * their own, such as a map that is already open, a refused report or a tutorial passed over.
 * Several of its tests stop between touches, look at the screen, and then let Obey play to the
 * end.
 */
#include "battle/setup/start_by_home_data.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Tutorial.h"
#include "features/arena/main/arena_results.h"
#include "features/arena/main/view_arena.h"
#include "features/challenges/crusade/view_crusade_challenge.h"
#include "features/challenges/troops/view_attack_on_detail.h"
#include "features/home/home_manager.h"
#include "features/home/hud/home_hud.h"
#include "features/quests/daily/view_daily_quest.h"
#include "features/worldmap/level/view_level_detail.h"
#include "features/worldmap/map/view_map.h"
#include "proto/shared.sproto.h"
#include "state/shops/shop_data.h"
#include "tests/tutorial/robot.h"
#include "tutorial/overlay/tutorial.h"
#include "ui/camera/camera_handler.h"
#include "ui/ports/guide_port.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using namespace features;
using state::GameData;

Building& Built(Building::Type type) { return *HomeManager::Instance().GetBuilding(type); }

// Expects the view to be open and both camera limits, on distance and on area, to be in force
// again. It fits Lesson::Step as it is and is also called from other checks.
template <class View>
void Leaves(RobotTest& test) {
  EXPECT_TRUE(test.Opens<View>());
  EXPECT_TRUE(ui::CameraHandler::Current->useRestrictionDistance && ui::CameraHandler::Current->UseRestrictionArea());
}

void DrillIsOpen(RobotTest& test) {
  Leaves<ViewAttackOnDetail>(test);
  EXPECT_FALSE(Built(Building::Type::TroopsChallenge).Tree());
}

void TrialBegins(RobotTest& test) {
  EXPECT_TRUE(test.Until([] { return battle::startByHomeData.CorpsBattleId != 0; }));
}

void ShipIsAtItsBerth(RobotTest& test) {
  Leaves<ViewCrusadeChallenge>(test);
  const engine::Object& ship = Built(Building::Type::CrusadeChallenge).GetObject();
  EXPECT_TRUE(ship.Active());
  // Compared exactly, so a ship still on its way at 0.01 fails.
  EXPECT_EQ(ship.Position().y, 0);
}

void StagedBoutBegins(RobotTest&) {
  EXPECT_EQ(battle::startByHomeData.LevelId, LEVEL_PVP_01);
  EXPECT_EQ(battle::startByHomeData.ArenaBattleToken, 0);
  EXPECT_EQ(GameData::GetArenaData().Battle.value().fightHeroes.size(), 5u);
  // The bout starts before the tutorial's id is recorded, in accord with reports = false in its
  // row.
  EXPECT_FALSE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_ARENA));
}

void OpenArena(RobotTest&) { HomeHUD::Instance().OnTapArena(); }

void MeetPedlar(RobotTest&) {
  GameData::ShopData.HasShowTravelShopFromBattle = true;
  HomeHUD::Instance().OnTapMap();
}

// The prefix has to differ from Start, which instantiates ScriptTest too: within one program the
// names of the tests are built from prefix, suite and script.
INSTANTIATE_TEST_SUITE_P(
    Unlocks, ScriptTest,
    testing::Values(Lesson{.script = "TutorialUnlockDailyQuest", .check = Leaves<ViewDailyQuest>},
                    Lesson{.script = "TutorialUnlockEliteLevel", .check = Leaves<ViewLevelDetail>},
                    Lesson{.script = "TutorialUnlockTroopsChallenge", .check = DrillIsOpen},
                    Lesson{.script = "TutorialUnlockTroopsChallengeBattleSoul", .check = DrillIsOpen},
                    Lesson{.script = "TutorialUnlockTroopsChallengeGold", .check = DrillIsOpen},
                    Lesson{.script = "TutorialUnlockCorpsChallenge", .check = TrialBegins},
                    Lesson{.script = "TutorialUnlockCrusadeChallenge", .check = ShipIsAtItsBerth},
                    Lesson{.script = "TutorialUnlockCompetitionArena", .check = StagedBoutBegins, .reports = false},
                    Lesson{.script = "TutorialUnlockArenaDefendHero", .reach = OpenArena, .check = Leaves<ViewMap>},
                    Lesson{.script = "TutorialRepeatabilityTravelShopTip",
                           .changes = R"({"vip": 0})",
                           .reach = MeetPedlar,
                           .reports = false}),
    Lesson::Name);

class UnlockTest : public RobotTest {
 protected:
  // Begins the tutorial as if it had not been seen yet, with the world map open.
  void BeginOnTheMap(const std::string& script) {
    // A plain login, since Begin would wait for the script's overlay; here ShowTutorial starts the
    // script by hand once the map is up.
    LogIn();
    HomeHUD::Instance().OnTapMap();
    ASSERT_TRUE(Opens<ViewMap>());
    HomeHUD::Instance().ShowTutorial(script);
    ASSERT_TRUE(Tutorial::IsExist());
  }
};

TEST_F(UnlockTest, AnOpenMapIsClosedBeforeTheCameraMoves) {
  BeginOnTheMap("TutorialUnlockTroopsChallenge");
  // A copy, so three seconds later it can show that the camera's target has not moved while the
  // map is still open.
  const engine::Vec3 target = ui::CameraHandler::Current->TargetPosition;
  Pass(3);
  EXPECT_EQ(ui::CameraHandler::Current->TargetPosition, target);
  ObeyOnce();
  EXPECT_TRUE(Closes<ViewMap>());
  Obey();
  EXPECT_TRUE(Opens<ViewAttackOnDetail>());
}

TEST_F(UnlockTest, TheEliteLevelsAreShownOnAMapThatIsOpen) {
  BeginOnTheMap("TutorialUnlockEliteLevel");
  ObeyOnce();
  Pass(0.2f);
  EXPECT_TRUE(Shown<ViewMap>()->IsElite());
  Obey();
  EXPECT_TRUE(Opens<ViewLevelDetail>());
}

TEST_F(UnlockTest, WithoutAnOpenEliteLevelTheTutorialStillEnds) {
  Begin({.script = "TutorialUnlockEliteLevel", .changes = R"({"levelsWon": "LEVEL_103", "eliteLevelsWon": null})"});
  Obey();
  EXPECT_TRUE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_ELITE_LEVEL));
}

TEST_F(UnlockTest, ATutorialThatIsPassedOverKeepsNoOtherOffTheMap) {
  Begin({.script = "TutorialUnlockEliteLevel", .alsoUnseen = {TUTORIAL_UNLOCK_RUSH_LEVEL}});
  ui::GuidePort::instance->DropTutorial();
  // Gives the dropped overlay time to go, so that the one awaited below is the other tutorial's.
  Pass(1);
  HomeHUD::Instance().OnTapMap();
  EXPECT_TRUE(Until(Tutorial::IsExist));
}

TEST_F(UnlockTest, ARefusedReportEntersNoDrill) {
  Begin({.script = "TutorialUnlockTroopsChallengeGold"});
  Pass(3);
  // Calls 1, 2 and 3 are refused in a row, so sending the report again at once does not help
  // either.
  Obey({Mishap::Refusal, 1, 3});
  Pass(1);
  EXPECT_FALSE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_TROOPS_CHALLENGE_GOLD));
  EXPECT_FALSE(Shown<ViewAttackOnDetail>());
}

TEST_F(UnlockTest, TheResultsOfTheFirstBoutAreTappedAwayOneByOne) {
  const auto comeBackFromBout = [](RobotTest& test) {
    auto& result = GameData::GetArenaData().EndBattleData;
    // The result is written whole, with unnamed members at their defaults, and the reward added,
    // before OpenArena runs and the arena can read it.
    result = {.HasData = true, .ArenaRank = 400, .EarnPoint = 60, .EarnRank = 9, .NewHighRank = 400};
    result.NewHightRankRewards.push_back(proto::Make<state::wire::Item>({.id = ITEM_CRYSTAL, .count = 20}));
    OpenArena(test);
  };
  Begin({.script = "TutorialUnlockArenaDefendHero", .reach = comeBackFromBout});
  Obey({}, [] { return Shown<ViewArenaHistoryRecord>() != nullptr; });
  EXPECT_TRUE(Shown<ViewArena>());
  Obey();
  // Exactly one view may be left: an arena or a record still open would make a second element.
  EXPECT_THAT(ui::ViewManager::GetAllViews(), testing::ElementsAre(Shown<ViewMap>()));
}

}  // namespace
}  // namespace tutorial
