/*
 * Checks tutorial scripts from the inside out: first the queue of actions alone, then scripts that
 * run in a real battle, and at last which tutorial a level brings. The fixture empties the
 * registry of scripts, so only those that a test provides can be found. What the chosen battle is
 * comes from the shared startByHomeData, which has to be set before the input is built.
 */
#include "battle/setup/map_data.h"
#include "battlefield/tutorial/battle_tutorial_helper.h"
#include "battlefield/tutorial/simple_actions.h"
#include "data/tables/Heroes.h"
#include "data/tables/Tutorial.h"
#include "proto/tutorial.sproto.h"
#include "tests/battlefield/battle_test.h"

namespace battlefield {
namespace {

using state::GameData;

bool Always() { return true; }

TEST(BattleTutorialQueue, RunsOneActionAtATimeWithAStepBetween) {
  BattleTutorial script;
  bool ready = false;
  const BattleAction* const first = &script.AddAction<BattleActionGeneric>(2, [&] { return ready; });
  script.AddAction<BattleActionGeneric>(0, Always);
  script.AddAction<BattleActionGeneric>(0, nullptr);
  script.Init();
  std::string steps;
  for (int step = 0; step < 10; ++step) {
    ready = step == 2;
    script.Update();
    steps += !script.CurrentAction() ? '.' : (script.CurrentAction() == first ? '1' : '2');
  }
  // One character for each step, with a dot where no action is current. The first action starts in
  // step 2, the only one in which its condition holds, and still lasts through steps 3 and 4. Step
  // 5 is the gap, step 6 the second action. The third has no condition and does not become
  // current.
  EXPECT_EQ(steps, "..111.2...");
}

struct ScriptThatMovesOn : BattleTutorial {
  void OnInit() override { AddAction<BattleActionChangeLevel>(5, Always); }
  // The action that changes the level must still run while this pause holds, or the test would
  // wait in vain for tutorial 2.
  void OnStartBattleInner() override { BattleManager::Instance().PauseGameAi(); }
};

// Runs without the game's tutorial scripts, and puts them back at its end.
class BattleTutorials : public BattleTest {
 protected:
  BattleTutorials() { BattleTutorialHelper::Makers().clear(); }
  ~BattleTutorials() override { BattleTutorialHelper::Makers() = mScripts; }

 private:
  // A copy, not a reference, hence remove_reference_t. Members are initialised before the
  // constructor's body runs, so it is taken while the registry is still full.
  const std::remove_reference_t<decltype(BattleTutorialHelper::Makers())> mScripts = BattleTutorialHelper::Makers();
};

TEST_F(BattleTutorials, AScriptRunsInItsOwnPauseAndCanChangeTheLevel) {
  BattleTutorialHelper::Provide<ScriptThatMovesOn>({1});
  BattleTutorialHelper::Provide<BattleTutorial>({2});
  Open(BattleTutorialHelper::CreateBattleInitData(1), "battle_Boss");
  EXPECT_TRUE(Manager().PlayPrologue());
  ASSERT_TRUE(Until([] { return Manager().initData.TutorialId == 2; }));
  EXPECT_FALSE(Manager().IsPaused());
  EXPECT_FALSE(dynamic_cast<ScriptThatMovesOn*>(Manager().tutorial.get()));
  EXPECT_TRUE(battle::BattleRun::IsInit());
}

TEST_F(BattleTutorials, EveryTutorialBattleCanBeSetUpWithoutALogin) {
  for (const auto& [id, row] : data::TutorialCsvData::Data) {
    const battle::BattleInitData input = BattleTutorialHelper::CreateBattleInitData(id);
    ASSERT_EQ(input.PlayerDataFile.has_value(), row.IsBattle) << id;
    if (!row.IsBattle) continue;
    EXPECT_FALSE(input.UploadBattleResult || input.UseServerPlayerData) << id;
    // Each Init follows the last without a Deinit between them; one at the end is enough.
    EXPECT_NO_THROW(battle::BattleRun::Init(input)) << id;
  }
  battle::BattleRun::Deinit();
}

TEST_F(BattleTutorials, TheFirstLevelsLendTheHeroesAtThePlayersOwnLevels) {
  GameData::Player.AccountId = "player";
  GameData::AddHero({.id = data::ERId::HERO_BAREN, .lv = 2, .evl = 1});
  battle::startByHomeData = {.LevelId = 104};
  battle::BattleRun::Init(
      BattleTutorialHelper::CreateBattleInitData(data::ERId::TUTORIAL_BATTLE_LEARN_DRAG_BATTLE_LINE));
  // Only Baren is owned, at level 2; the heroes that are lent without being owned come at level 1.
  for (const auto& troop : battle::BattleRun::Data().GetTroopData(battle::Side::Player))
    EXPECT_EQ(troop.Param.HeroParam->DifferentLevel, troop.Param.HeroType == data::ERId::HERO_BAREN ? 2 : 1);
  battle::BattleRun::Deinit();
}

TEST_F(BattleTutorials, ALevelBringsItsTutorialUntilThatIsShown) {
  GameData::Player.AccountId = "player";
  BattleTutorialHelper::Provide<BattleTutorial>({100, 101, 111, 118, 119, 200});
  const auto tutorialOf = [](int level) {
    battle::startByHomeData = {.LevelId = level};
    return InputOfChosenBattle().TutorialId;
  };
  for (const auto& [level, tutorial] : {std::pair{104, 118}, {105, 119}, {110, 200}, {414, 100}, {201, 0}})
    EXPECT_EQ(tutorialOf(level), tutorial) << level;
  // With six heroes level 201 brings tutorial 101, where it brought none before. Once 118 is
  // completed, level 104 falls back to 101 as well.
  for (const int id : {100, 101, 105, 106, 109, 112}) GameData::AddHero({.id = id, .lv = 1, .evl = 1});
  EXPECT_EQ(tutorialOf(201), 101) << "the sixth hero has somebody to swap with";
  GameData::Update(state::wire::CompleteTutorial::response{}, 118);
  EXPECT_EQ(tutorialOf(104), 101);
  // The last call above has left level 104 chosen. Its tutorial does not replace the level's own
  // map.
  EXPECT_EQ(InputOfChosenBattle().BattleMapFile.Name, "Map/BattleMap/104");
}

}  // namespace
}  // namespace battlefield
