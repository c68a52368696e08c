// The heroes of the story join in the dialogue after a victory, whichever way the player leaves that victory.
#include <fstream>

#include "battlefield/results/view_battle_victory.h"
#include "data/tables/Dialog.h"
#include "data/tables/Feature.h"
#include "data/tables/Heroes.h"
#include "data/tables/MapLevel.h"
#include "features/heroes/models/view_new_hero.h"
#include "features/rewards/view_player_levelup.h"
#include "tests/battlefield/battle_test.h"
#include "tutorial/dialogue/dialogs.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using state::GameData;

// Win107 brings the player to the victory view, the test leaves that view in its own way, and the
// two Expect methods then follow the story to its end. They have to run in this order, because
// ExpectLukeJoins closes the dialogue and the hero view that would otherwise still stand at home.
struct StoryTest : battlefield::BattleTest {
  // A player who has everything up to level 107 behind him, whose victory brings Luke.
  void Win107(const std::string& name) {
    std::ofstream(folder / "captain.json") << fmt::format(
        R"({{"account": "{0}", "name": "{0}", "level": 20, "tutorialsDone": "all", "levelsWon": "LEVEL_106"}})", name);
    account = server->AddPlayer(folder / "captain.json");
    // The title is opened only if no login form is up yet, so the method also works from a form
    // that is already there.
    if (!engine::Scenes::Find("inputAccountId")) {
      OpenTitle();
      GoOnToForm();
    }
    EnterAccount();
    // Luke must be absent before the fight, or his presence afterwards would prove nothing.
    ASSERT_FALSE(GameData::Hero(HERO_LUKE));
    Enter({.LevelId = LEVEL_107});
    StartFight();
    Manager().DebugEndBattle(true, false);
    ASSERT_TRUE(Shown<battlefield::ViewBattleVictory>());
    ExpectInput();
  }
  void ExpectLukeJoins() {
    ASSERT_TRUE(Until([] { return Dialogs::IsExist() && Dialogs::Instance().WaitsForTap(); })) << Seen();
    Tap("skipButton");
    ASSERT_TRUE(Shown<features::ViewNewHero>());
    EXPECT_TRUE(GameData::Hero(HERO_LUKE));
    Pass(5);
    Shown<features::ViewNewHero>()->Close();
  }
  void ExpectHomeWithoutAnotherStory() {
    ASSERT_TRUE(ComesHome());
    // Five seconds at home give a second telling time to begin, so its absence means something.
    Pass(5);
    EXPECT_FALSE(Dialogs::IsExist());
    EXPECT_EQ(GameData::GetHomeDialog(), 0);
  }
};

TEST_F(StoryTest, HaveALookTellsTheStoryBeforeItLeadsHome) {
  Win107("wick");
  ui::ViewManager::Show<features::ViewNewFeatureUnlock>().SetInfo(FEATURE_UNLOCK_DAILYQUEST);
  Step();
  Tap("buttonGoto");
  // The button leads home, but the story has to come first, so the scene must not have changed
  // yet.
  EXPECT_NE(engine::Scenes::Current(), "Home");
  ExpectLukeJoins();
  ExpectHomeWithoutAnotherStory();
}

TEST_F(StoryTest, ALoginTellsWhatAClosedProgramHasMissed) {
  Win107("wick");
  LogInAgain();
  ExpectLukeJoins();
  ExpectHomeWithoutAnotherStory();
}

TEST_F(StoryTest, TheBaseTellsWhatALostConnectionHasKeptBack) {
  Win107("wick");
  // The connection fails before the button is tapped, so leaving the victory ends in a message
  // box. The faults are lifted only after that box is closed, and the story is expected from then
  // on.
  server->game.faults.in = 0;
  Tap("buttonOK");
  EXPECT_NE(CloseBox(), "no box");
  server->game.faults = {};
  ExpectLukeJoins();
  ExpectHomeWithoutAnotherStory();
}

}  // namespace
}  // namespace tutorial
