// A player far into the game who has seen only the guided start meets all other tutorials in a row.
#include "app/loading/scene_loading.h"
#include "battle/core/battle_data.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/results/view_battle_victory.h"
#include "engine/device/input.h"
#include "engine/run/places.h"
#include "features/home/rules/due_tutorial.h"
#include "tests/tutorial/robot.h"
#include "tutorial/dialogue/dialogs.h"
#include "tutorial/script/tutorial_script.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using features::HomeHUD;
using state::GameData;

// A robot that obeys the tutorials, wins every battle and closes every screen.
class Latecomer : public RobotTest {
 protected:
  // Plays on until the home base has been left alone for a while.
  void PlayOn() {
    constexpr int Quiet = 3, Patience = 40;  // seconds
    for (int quiet = 0, alone = 0; quiet < Quiet && !HasFailure(); Pass(1)) {
      ASSERT_LT(++alone, Patience) << "he is stuck; seen is\n" << Seen();
      const Tutorial* overlay = Tutorial::Find();
      const bool busy = engine::InputLock::Locked() || app::GameLoadingManager::IsLoading();
      quiet = busy || overlay || !IsAtHome() || !ui::ViewManager::GetAllViews().empty() ? 0 : quiet + 1;
      if (busy) continue;
      if (Dialogs::IsExist()) {
        TapIfShown("skipButton");
      } else if (const auto* script = overlay ? overlay->Get<TutorialScript>() : nullptr) {
        const std::string name = engine::ClassName(typeid(*script));
        Obey();
        EXPECT_FALSE(Registry::IsPassedOver(name)) << name;
        alone = 0;
      } else if (overlay && overlay->Wanted()) {
        ObeyOnce();
      } else {
        GoOnByHimself();
      }
    }
  }

 private:
  static bool IsAtHome() { return engine::Scenes::Current() == "Home"; }

  void TapIfShown(const std::string& button) {
    if (engine::Places::Touchable(button)) Tap(button);
  }

  void GoOnByHimself() {
    if (const auto views = ui::ViewManager::GetAllViews(); !views.empty()) {
      ui::View& top = *views.back();
      if (auto* victory = top.Get<battlefield::ViewBattleVictory>()) return victory->buttonOK->Click();
      return top.buttonClose ? top.buttonClose->Click() : top.Close();
    }
    if (IsAtHome()) return;
    if (battle::BattleData::BattleState == battle::EBattleState::Battle)
      return battlefield::BattleManager::Instance().DebugEndBattle(true, false);
    // The tower begins with the choice of heroes.
    std::optional<engine::Vec2> hero;
    for (int entry = 100; entry < 400 && !hero; ++entry)
      hero = engine::Places::Touchable(fmt::format("entry_{}", entry));
    if (hero) {
      engine::Input::Tap(*hero);
      Pass(1);
      Touch({-200, 0});
      Pass(1);
    }
    if (!engine::Places::Touchable("btnStartBattle")) return;
    Tap("btnStartBattle");
    Pass(3);
    TapIfShown("btnReturnHome");  // the fight does not start when a rule bars all of his line-up
  }
};

TEST_F(Latecomer, IsLedThroughEveryFeatureAndNeverStuck) {
  data::CsvManager::Init();
  std::vector<int> unseen;
  for (const auto& [id, row] : data::TutorialCsvData::Data)
    if (id > TUTORIAL_END_POINT) unseen.push_back(id);
  ASSERT_NO_FATAL_FAILURE(Begin({.script = "TutorialUnlockDailyQuest", .alsoUnseen = unseen}));
  ASSERT_NO_FATAL_FAILURE(PlayOn());
  // A tutorial that leaves no screen open is not followed by the next one until the player closes a screen.
  for (int visit = 0; visit < 5 && !features::DueTutorial(false).empty(); ++visit) {
    HomeHUD::Instance().OnTapDailyQuest();
    ASSERT_NO_FATAL_FAILURE(PlayOn());
  }

  // These two screens have tutorials of their own.
  HomeHUD::Instance().OnTapArena();
  ASSERT_NO_FATAL_FAILURE(PlayOn());
  HomeHUD::Instance().OnTapMap();
  ASSERT_NO_FATAL_FAILURE(PlayOn());

  // Only these stay unseen: battles that he has long won, training that his first hero has had, and a tutorial of the
  // team's second day.
  std::erase_if(unseen, [](int id) { return GameData::IsTutorialShowed(id) || data::TutorialCsvData::IsBattle(id); });
  EXPECT_THAT(unseen, testing::UnorderedElementsAre(TUTORIAL_LEARN_EQUIPMENT_UP, TUTORIAL_LEARN_HERO_BREAK,
                                                    TUTORIAL_UNLOCK_HERO_EMBLEM, TUTORIAL_FIRST_ENTER_CHAPTER_2,
                                                    TUTORIAL_GUILD_TEAM_SECOND_DAY));
  EXPECT_TRUE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_ARENA));
}

TEST_F(Latecomer, MeetsTheNextTutorialWhenOneIsPassedOver) {
  ASSERT_NO_FATAL_FAILURE(Begin({.script = "TutorialUnlockDailyQuest", .alsoUnseen = {TUTORIAL_UNLOCK_DIALOG_SHOP}}));
  Pass(1);
  Tutorial::Find()->Get<TutorialScript>()->Abort("the test says so");
  EXPECT_TRUE(Until([] { return Tutorial::IsExist(); }));
}

}  // namespace
}  // namespace tutorial
