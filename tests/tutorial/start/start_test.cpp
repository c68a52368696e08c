/*
 * Plays the opening tutorials and some later ones, and checks what the player holds and sees when
 * they end. The first four Lesson constants serve twice, under ScriptTest and under KilledTest.
 * FirstTreasureTest plays the treasure script while reports get lost: a listener on outgoing
 * requests sets faults on the test server at the moment a report is sent. KilledTest logs in again
 * after one touch, then after two, and compares the client's state with that of the first start.
 * Begin has to come first in both, since it makes the account and waits for the overlay.
 */
#include "app/loading/scene_loading.h"
#include "battle/setup/start_by_home_data.h"
#include "data/tables/Heroes.h"
#include "features/explore/view_explore_treasure.h"
#include "features/profile/set_name.h"
#include "features/rewards/view_fight_power.h"
#include "features/shops/base/view_shop.h"
#include "features/worldmap/map/view_map.h"
#include "net/game_client.h"
#include "proto/tutorial.sproto.h"
#include "state/heroes/fight_power.h"
#include "tests/tutorial/robot.h"
#include "tutorial/script/tutorial_script.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/camera/camera_handler.h"

namespace tutorial {
namespace {

using features::HomeHUD;
using features::Screens;
using state::GameData;
using namespace data::ERId;

// The level is captured by value because the returned step runs long after this call has ended. It
// waits for the loading to finish as well as for Home to be left, and only then compares the
// level.
Lesson::Step Fights(int level) {
  return [level](RobotTest& t) {
    EXPECT_TRUE(t.Until([] { return engine::Scenes::Current() != "Home" && !app::GameLoadingManager::IsLoading(); }));
    EXPECT_EQ(battle::startByHomeData.LevelId, level);
  };
}

// Once its screen is named, the template fits Lesson::Step as a plain function, so a row can take
// it without a lambda of its own.
template <class Screen>
void OpensScreen(RobotTest& t) {
  EXPECT_TRUE(t.Until([] { return Screens::Find<Screen>() != nullptr; }));
}

void OpenMap(RobotTest&) { HomeHUD::Instance().OnTapMap(); }

// Whoever was sent to a level of chapter 1 is left alone there.
void TurnToChapterTwo(RobotTest& t) {
  HomeHUD::Instance().OnTapMap();
  auto& map = *ui::ViewManager::GetView<features::ViewMap>();
  map.SetInfo(LEVEL_101);
  // Two seconds in which an overlay could still come up; checked at once, its absence would prove
  // little. Only then does UpdateInfo turn the map to chapter 2, where the script is to start.
  t.Pass(2);
  EXPECT_FALSE(Tutorial::IsExist());
  EXPECT_EQ(map.MapId(), 1);
  map.UpdateInfo(2, false);
}

const Lesson Treasure{.script = "TutorialExploreTreasure", .player = "newcomer", .check = [](RobotTest& t) {
                        EXPECT_TRUE(GameData::Hero(HERO_BAREN) && GameData::Hero(HERO_THEO));
                        EXPECT_EQ(GameData::ItemCount(ITEM_CORPS_BREAK_ARCHER_WHITE_1), 200);
                        const auto* might = ui::ViewManager::GetView<features::ViewFightPower>();
                        ASSERT_TRUE(might);
                        // Baren's fight power has counted from the beginning, so only Theo's is gained.
                        const int gained = state::FightPowerHelper::CalculateHeroFightPower(*GameData::Hero(HERO_THEO));
                        EXPECT_EQ(might->labelAddPowerValue->text, fmt::format("+{}", gained));
                        EXPECT_TRUE(t.Closes<features::ViewExploreTreasure>());
                      }};
const Lesson Name{.script = "TutorialChangeName",
                  .player = "newcomer",
                  .check =
                      [](RobotTest& t) {
                        // The run ends with the name card still open, so the check confirms it
                        // itself and then expects an overlay and a recorded name at the same
                        // moment.
                        t.Tap("ViewSetName/card/buttonConfirm");
                        EXPECT_TRUE(t.Until([] { return Tutorial::IsExist() && GameData::HaveSetName(); }));
                      },
                  .reports = false};
const Lesson FirstLevel{.script = "TutorialBattleLevel1",
                        .player = "newcomer",
                        .changes = R"({"name": "Anna"})",
                        .check = Fights(101),
                        .reports = false};
const Lesson SecondLevel{.script = "TutorialBattleLevel2",
                         .player = "newcomer",
                         .changes = R"({"name": "Anna", "levelsWon": "LEVEL_101"})",
                         .check = Fights(102),
                         .reports = false};

INSTANTIATE_TEST_SUITE_P(
    Start, ScriptTest,
    testing::Values(Treasure, Name, FirstLevel, SecondLevel,
                    Lesson{.script = "TutorialChapterTwo",
                           .player = "newcomer",
                           .changes = R"({"name": "Anna", "level": 8, "levelsWon": "LEVEL_110"})",
                           .reach = TurnToChapterTwo,
                           .check = Fights(201)},
                    Lesson{.script = "TutorialUnlockRush", .reach = OpenMap},
                    Lesson{.script = "TutorialUnlockRandomQuest", .check = OpensScreen<features::screen::QuestBoard>},
                    Lesson{.script = "TutorialUnlockShop",
                           .check =
                               [](RobotTest& t) {
                                 // The distance is read while the shop is open, and the reference
                                 // then follows the camera on its way out: from 5, for example, it
                                 // has to get beyond 10.
                                 const ui::CameraHandler& camera = *ui::CameraHandler::Current;
                                 const float near = camera.Distance();
                                 ASSERT_TRUE(t.Opens<features::ViewShop>());
                                 ui::ViewManager::GetView<features::ViewShop>()->Close();
                                 EXPECT_TRUE(t.Until([&] { return camera.Distance() > 2 * near; }));
                               }},
                    Lesson{.script = "TutorialExploreMeal",
                           .changes = R"({"vip": 7})",
                           .check =
                               [](RobotTest& t) {
                                 t.Tap("buttonYes");
                                 EXPECT_TRUE(t.Opens<features::ViewExploreTreasure>());
                               }}),
    Lesson::Name);

class FirstTreasureTest : public RobotTest {
 protected:
  // The server accepts the next reports, so many of them, but its answers are lost for good.
  void LoseAnswers(int reports) {
    net::GameClient::Instance().OnSendEvent.Add(&mListener, [this, reports](uint32_t, proto::RecordRef request) {
      // The type is tested first, so other requests do not raise the count. With reports at 1 and
      // mLost at 0, the first report is hit; the next finds 1 and is let through.
      if (&request.type != &state::wire::CompleteTutorial::request::Type || mLost++ >= reports) return;
      server->game.faults.lostAnswers = 1;
      server->game.faults.refuseResume = true;
    });
  }

 private:
  engine::Referable mListener;
  int mLost = 0;
};

TEST_F(FirstTreasureTest, ItsHeroesAreNeverLost) {
  for (const int reports : {1, 3}) {
    SCOPED_TRACE(reports);
    ASSERT_NO_FATAL_FAILURE(Begin(Treasure));
    LoseAnswers(reports);
    Obey({Mishap::Loss, 99});  // with the patience for a lost call
    server->game.faults = {};
    Pass(1);
    if (ui::SystemMsgBox::IsExist()) CloseBox();
    Pass(1);
    if (engine::Scenes::Current() == "landing") GoOnToForm();
    ASSERT_NO_FATAL_FAILURE(EnterAgain());
    EXPECT_TRUE(GameData::Hero(HERO_BAREN) && GameData::Hero(HERO_THEO));
    EXPECT_TRUE(Until(Tutorial::IsExist)) << "the guided start goes on";
  }
}

TEST_F(FirstTreasureTest, ALostReportCanBeSentAsOftenAsThePlayerLikes) {
  constexpr int Lost = 5;
  ASSERT_NO_FATAL_FAILURE(Begin(Treasure));
  int reports = 0;
  const engine::Referable listener;
  net::GameClient::Instance().OnSendEvent.Add(&listener, [&](uint32_t, proto::RecordRef request) {
    // Reports 1 to 5 meet the fault and the sixth passes, hence Lost + 1 below. The count rises
    // only for this type of request.
    if (&request.type == &state::wire::CompleteTutorial::request::Type && ++reports <= Lost) server->game.faults.in = 0;
  });
  Obey({}, [&] { return reports > 0; });
  const auto accepted = [] { return GameData::GetCurrentTutorial() > TUTORIAL_EXPLORE_TREASURE; };
  for (int box = 0; box < 4 * Lost && !accepted(); ++box) {
    Until([&] { return ui::SystemMsgBox::IsExist() || accepted(); });
    if (ui::SystemMsgBox::IsExist()) CloseBox();
    server->game.faults = {};
  }
  EXPECT_TRUE(accepted());
  EXPECT_EQ(reports, Lost + 1);
  EXPECT_FALSE(Registry::IsPassedOver(Treasure.script));
}

TEST_F(FirstTreasureTest, AnotherDigIsOfferedOnlyWhenThePadHasLeftItsPlace) {
  ASSERT_NO_FATAL_FAILURE(Begin(Treasure));
  Obey({}, [] { return Tutorial::Instance().dialog->GetObject().Active(); });
  const auto& page = *ui::ViewManager::GetView<features::ViewExploreTreasure>()->widgetExploreTreasure;
  EXPECT_TRUE(page.buttonBuy->GetObject().Active());
  EXPECT_FALSE(page.buttonExploreAgain->GetObject().Active());
  ObeyOnce();
  EXPECT_TRUE(page.buttonExploreAgain->GetObject().ActiveSelf());
}

TEST_F(FirstTreasureTest, AScriptThatOnlyLackedAnAnswerComesAgainAtTheNextLogin) {
  ASSERT_NO_FATAL_FAILURE(Begin(Treasure));
  // NextLogin has to come first: the other mark outlives a login, because EnterAgain only acts as
  // if the program had been killed, and it would still stand in a later round.
  for (const auto until : {Registry::Until::NextLogin, Registry::Until::ProgramEnds}) {
    Registry::PassOver(Treasure.script, until);
    EXPECT_TRUE(Registry::IsPassedOver(Treasure.script));
    EnterAgain();
    EXPECT_EQ(Registry::IsPassedOver(Treasure.script), until == Registry::Until::ProgramEnds);
  }
}

// The program is killed after one touch, in the next life after two, and so on, until the script gets to its end.
class KilledTest : public ScriptTest {};

TEST_P(KilledTest, TheGuidedStartGoesOnAtTheNextLogin) {
  ASSERT_NO_FATAL_FAILURE(Begin(GetParam()));
  const int step = GameData::GetCurrentTutorial();
  // Taken with the overlay standing, as the loop waits for it again before it compares; otherwise
  // the two states would be of different moments.
  const std::set<std::string> before = state::ClientState();
  // A script of three touches is broken off after one, two and three. In the fourth life ObeyOnce
  // gives false at done = 3 and the break ends the loop, which matters for scripts that record no
  // id, as their step stays the same.
  for (int touches = 1; GameData::GetCurrentTutorial() == step; ++touches) {
    SCOPED_TRACE(touches);
    ASSERT_TRUE(Until(Tutorial::IsExist));
    EXPECT_THAT(state::Differences(before, state::ClientState()), testing::IsEmpty());
    int done = 0;
    while (done < touches && ObeyOnce()) ++done;
    ASSERT_FALSE(HasFailure() || Registry::IsPassedOver(GetParam().script));
    EnterAgain();
    // Comes after EnterAgain, so the checks below also see the state of a new login.
    if (done < touches) break;
  }
  EXPECT_EQ(GameData::GetCurrentTutorial(), GetParam().reports ? step + 1 : step);
  // Until gives false when its time runs out, so this line checks both cases: another overlay
  // before TUTORIAL_END_POINT, none from there on.
  EXPECT_EQ(Until(Tutorial::IsExist), GameData::GetCurrentTutorial() < TUTORIAL_END_POINT);
}

// KilledTest gets only its own test here: those of ScriptTest stay with that suite, although it is
// the base class.
INSTANTIATE_TEST_SUITE_P(Start, KilledTest,
                         testing::Values(Treasure, Name, FirstLevel, SecondLevel,
                                         Lesson{.script = "TutorialHeroUpgrade", .player = "beginner"}),
                         Lesson::Name);

}  // namespace
}  // namespace tutorial
