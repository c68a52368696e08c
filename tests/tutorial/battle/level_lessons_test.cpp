#include "battle/groups/battle_group_manager.h"
#include "battle/map/map_helper.h"
#include "battle/setup/map_data.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/heroes/menu_battle_change_hero.h"
#include "battlefield/hud/prepare/battle_hint.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "battlefield/paths/start_path.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "engine/device/services.h"
#include "state/arena/arena_data.h"
#include "tests/tutorial/battle/battle_robot.h"
#include "tutorial/battle/arena_lesson.h"
#include "tutorial/battle/preparation/path_step.h"

namespace tutorial {
namespace {

using state::GameData;

class LevelLessons : public BattleRobot {
 protected:
  static int HeroOn(int cell) { return battle::BattleRun::Data().GetTroopDataIdBySlotId(cell, battle::Side::Player); }
  // True once the fight runs, or the player controls the preparation again.
  static bool IsLessonOver() {
    if (IsFighting()) return true;
    const Tutorial* overlay = Tutorial::Find();
    return State() == EBattleState::Preparation && ui::PlayerInputHandler::Instance().isActive &&
           !Manager().tutorial->CurrentAction() && !engine::InputLock::Locked() &&
           !(overlay && overlay->fullscreenButton->Running()) && Manager().initData.TutorialId != 5;
  }
  static bool SpeakTwoAtOnce() {
    const auto& hint = battlefield::BattleGUIManager::Instance().battleHint;
    return hint && hint->background->Active() && Tutorial::IsExist() && Tutorial::Instance().HasDialog();
  }
  void Win() {
    if (!IsFighting()) StartFight();
    Manager().DebugEndBattle(true, false);
    ASSERT_TRUE(PlayUntil([] { return ui::ViewManager::GetView<battlefield::ViewBattleVictory>() != nullptr; }));
  }
  void FightFirstArenaBattle(Mishap mishap, int completions) {
    ASSERT_NO_FATAL_FAILURE(LogInWithout({111}));
    Spoil(mishap, completions);
    ASSERT_TRUE(
        PlayUntil([] { return battlefield::BattleManager::IsExist() && !app::GameLoadingManager::IsLoading(); }));
    AwaitField();
    StartFight();
  }
};

struct LevelLesson {
  int id, level, touches;
};
void PrintTo(const LevelLesson& lesson, std::ostream* out) { *out << lesson.id; }
class EachLevelLesson : public LevelLessons, public testing::WithParamInterface<LevelLesson> {};
INSTANTIATE_TEST_SUITE_P(All, EachLevelLesson,
                         testing::Values(LevelLesson{5, 101, 9}, LevelLesson{6, 102, 0}, LevelLesson{118, 104, 3},
                                         LevelLesson{119, 105, 1}, LevelLesson{200, 110, 2}, LevelLesson{101, 201, 2},
                                         LevelLesson{100, 414, 1}, LevelLesson{102, 0, 1}));

TEST_P(EachLevelLesson, WaitsForTheStoryAndGivesTheBattleBack) {
  SetUpLesson(GetParam().id, 5);
  Pass(3);
  EXPECT_FALSE(Tutorial::IsExist() && Tutorial::Instance().HasDialog()) << "it talks over the story";
  ASSERT_TRUE(PlayUntil(IsLessonOver, 90));
  EXPECT_GE(touches, GetParam().touches);
}

TEST_P(EachLevelLesson, IsCompletedByItsLevel) {
  const auto [id, level, asked] = GetParam();
  if (level == 0) return;  // no level starts this tutorial
  ASSERT_NO_FATAL_FAILURE(LogInWithout({id}));
  ASSERT_NO_FATAL_FAILURE(EnterLevel(level));
  ASSERT_EQ(Manager().initData.TutorialId, id);
  const auto isOver = [] {
    EXPECT_FALSE(SpeakTwoAtOnce()) << "a hero's advice would lie under the guide's pad";
    return IsLessonOver();
  };
  ASSERT_TRUE(PlayUntil(isOver, 90));
  if (id == 5) EXPECT_THAT((std::vector{HeroOn(24), HeroOn(20), HeroOn(22)}), testing::ElementsAre(106, 109, 100));
  if (id == 101) EXPECT_TRUE(battlefield::BattleGUIManager::Instance().menuChangeHero->IsOpen());
  ASSERT_NO_FATAL_FAILURE(Win());
  EXPECT_TRUE(id < 8 ? GameData::GetCurrentTutorial() == id + 1 : GameData::IsTutorialShowed(id));
}

// Only a victory in 1-4 lets the player draw paths without his guide.
TEST_F(LevelLessons, WhoeverLosesThePathLessonsBattleHearsItAgain) {
  ASSERT_NO_FATAL_FAILURE(LogInWithout({118}));
  ASSERT_NO_FATAL_FAILURE(EnterLevel(104));
  ASSERT_TRUE(PlayUntil(IsFighting, 90));
  Manager().DebugEndBattle(false, true);
  ASSERT_TRUE(PlayUntil([] { return ui::ViewManager::GetView<battlefield::ViewBattleLose>() != nullptr; }));
  EXPECT_FALSE(GameData::IsTutorialShowed(118));
}

TEST_F(LevelLessons, AWrongPathIsTakenAwayAndMayBeDrawnAgain) {
  SetUpLesson(118);
  ASSERT_TRUE(PlayUntil([] { return !TouchWantedOnField().empty(); }));
  std::vector<Vec2> path = TouchWantedOnField();
  path.resize(path.size() / 2);
  Stroke(path);
  EXPECT_TRUE(engine::Scenes::FindAll<battlefield::GroupBattleStartMovingPath>().empty());
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(data::ERId::LOC_WARNING_DRAW_LINE)));
  EXPECT_TRUE(PlayUntil(IsFighting));
}

TEST_F(LevelLessons, OnAPhoneTheGuideHidesNeitherThePathNorTheEnemy) {
  engine::Device::safeMargins = [] { return engine::Vec4(0.056f, 0.054f, 0.056f, 0); };
  engine::Window::Resize(1600, 720);
  SetUpLesson(118);
  EXPECT_TRUE(Until([] { return Tutorial::IsExist() && Tutorial::Instance().HasDialog(); }));
  Pass(2);
  Tutorial::Instance().NextDialog();
  EXPECT_TRUE(Until([] { return !TouchWantedOnField().empty(); }));
  const engine::Rect bubble = engine::Interface::ScreenPlace(Tutorial::Instance().dialog->GetObject());
  engine::Device::safeMargins = nullptr;
  std::vector<Vec2> places = TouchWantedOnField();
  for (const battle::BattleGroup* group : battle::BattleGroupManager::Find(battle::Side::Ai))
    places.emplace_back(engine::Camera::Main()->WorldToScreen(battle::MapHelper::MapToWorld(group->MapPos())));
  EXPECT_GT(places.size(), 3u);
  for (const Vec2 place : places) EXPECT_FALSE(bubble.Contains(place));
}

TEST_F(LevelLessons, TheGuideHidesNeitherButtonsNorTheNumberOfGroups) {
  for (const int lesson : {5, 101, 118})
    for (const auto& [width, height] : {std::pair(1136, 640), {1024, 768}, {1600, 720}}) {
      SCOPED_TRACE(fmt::format("lesson {}, {}x{}", lesson, width, height));
      engine::Window::Resize(width, height);
      SetUpLesson(lesson, 0);  // without the story that comes before it
      ASSERT_TRUE(Until([] { return Tutorial::IsExist() && Tutorial::Instance().HasDialog(); }));
      Pass(1);
      const engine::Rect pad = engine::Interface::ScreenPlace(Tutorial::Instance().dialog->GetObject());
      const auto& hud = PreparationHud();
      std::vector<engine::Object*> parts = {&hud.btnStartBattle->GetObject(), &hud.labelHeroNum->GetObject()};
      // A newcomer has nobody to change in the first lessons.
      if (lesson == 101) parts.push_back(&hud.btnChangeHero->GetObject());
      for (engine::Object* part : parts) {
        const engine::Rect shared = engine::Overlap(pad, engine::Interface::ScreenPlace(*part));
        EXPECT_LE(std::min(shared.Width(), shared.Height()), 0) << part->name;
      }
    }
}

TEST_F(LevelLessons, WithoutTheirHeroesTheyLeadToTheStartButton) {
  for (const int id : {5, 118}) {
    OpenScene().initData = battlefield::BattleTutorialHelper::CreateBattleInitData(id);
    Manager().initData.PlayerDataFile = battle::BattleFile::Load("Map/PlayerData/tutorialPlayerData");
    Manager().StartInit();
    EXPECT_TRUE(PlayUntil([] { return State() > EBattleState::Preparation; })) << id;
  }
}

class NarrowFieldWarning : public LevelLessons, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(RefusedOrDropped, NarrowFieldWarning, testing::Bool());

TEST_P(NarrowFieldWarning, IsReportedAgainAndLeadsToTheHeroMenu) {
  ASSERT_NO_FATAL_FAILURE(LogInWithout({100, 101}));
  ASSERT_NO_FATAL_FAILURE(EnterLevel(201));
  battle::BattleRun::Data().battlePrepareGrid.Cells[34].disabled = true;
  Manager().Restart();
  Spoil(GetParam() ? Mishap::Dropped : Mishap::Refused, 1);
  ASSERT_TRUE(PlayUntil([] { return battlefield::BattleGUIManager::Instance().menuChangeHero->IsOpen(); }, 90));
  EXPECT_EQ(boxes, GetParam() ? 2 : 1) << "the client tells of a lost answer by itself";
  EXPECT_TRUE(GameData::IsTutorialShowed(100));
}

TEST_F(LevelLessons, TheFirstArenaBattleIsReportedAgainAfterADrop) {
  ASSERT_NO_FATAL_FAILURE(FightFirstArenaBattle(Mishap::Dropped, 1));
  ASSERT_NO_FATAL_FAILURE(Win());
  EXPECT_TRUE(GameData::IsTutorialShowed(111));
  EXPECT_EQ(core::VellSave::GetString("VellSaveUnlockArenaDate"), core::TimeClock::CurrentDateString());
}

TEST_F(LevelLessons, ALostFirstArenaBattleCompletesItsTutorialWithoutPoints) {
  ASSERT_NO_FATAL_FAILURE(FightFirstArenaBattle(Mishap::None, 0));
  Manager().DebugEndBattle(false, false);
  ASSERT_TRUE(PlayUntil([] { return ui::ViewManager::GetView<battlefield::ViewBattleLose>() != nullptr; }));
  EXPECT_TRUE(GameData::IsTutorialShowed(111));
  EXPECT_EQ(GameData::GetArenaData().Point, 0);
  EXPECT_EQ(boxes, 0);
}

TEST_F(LevelLessons, AFirstArenaBattleThatIsNeverAcceptedLeadsHome) {
  ASSERT_NO_FATAL_FAILURE(FightFirstArenaBattle(Mishap::Refused, 99));
  Manager().DebugEndBattle(true, false);
  ASSERT_TRUE(PlayUntil(IsAtHome));
  EXPECT_EQ(boxes, 3);
  EXPECT_FALSE(GameData::IsTutorialShowed(111));
}

TEST(FirstArenaDefence, MirrorsTheAttackersColumns) {
  for (const auto& [attack, defence] : {std::pair{20, 10}, {24, 14}, {25, 5}, {29, 9}, {30, 0}, {34, 4}})
    EXPECT_EQ(DefenceCellOf(attack), defence);
}

TEST(PresetPaths, AskForTheLengthAndTheWayPointsInOrder) {
  using Points = std::vector<engine::Vec2>;
  const PresetPath preset{{0, 0}, {{20, 0}, {20, 20}}};
  const Points right{{0, 0}, {20, 9}, {20, 20}};
  EXPECT_TRUE(preset.IsFollowedBy(right, 28.1f));
  EXPECT_TRUE(preset.IsFollowedBy(right, 51.9f));
  EXPECT_FALSE(preset.IsFollowedBy(right, 28));
  EXPECT_FALSE(preset.IsFollowedBy(right, 52));
  EXPECT_FALSE(preset.IsFollowedBy(Points{{20, 20}, {20, 0}}, 40));
  EXPECT_FALSE(preset.IsFollowedBy(Points{{20, 10}}, 40)) << "one point passes one way point";
}

}  // namespace
}  // namespace tutorial
