#include "battlefield/bars/health_bar.h"
#include "battlefield/figures/vis_unit.h"
#include "tests/tutorial/battle/battle_robot.h"

namespace tutorial {
namespace {

using battle::BattleObjectManager;
using battle::BattleRun;
using state::GameData;

class Prologue : public BattleRobot {
 protected:
  static void Slay(battle::Unit& unit) { unit.MadeDamage(unit, 100'000'000, true, false); }
  static void SlayAll(const auto& living) {
    for (battle::Unit* unit : std::vector(living)) Slay(*unit);
  }
  void ExpectNothingLeftOfLessons() {
    EXPECT_FALSE(Tutorial::IsExist());
    EXPECT_FALSE(Manager().IsPaused());
    EXPECT_FALSE(engine::InputLock::Locked());
  }
  void PlayWith(Mishap mishap, int completions) {
    ASSERT_NO_FATAL_FAILURE(LogInWithout({1}));
    Spoil(mishap, completions);
    ASSERT_TRUE(PlayUntil(IsFighting));
    BattleRun::EndBattle(battle::EBattleOutcome::Won);
    ASSERT_TRUE(PlayUntil([] { return IsInSecondBattle() && IsFighting(); }, 180));
    ASSERT_TRUE(PlayUntil(IsAtHome, 120));
  }
};

TEST_F(Prologue, ThreeHeroesCastBeforeTheCrowdFallsAndTheRegentHasTheLastWord) {
  std::vector<int> casters;
  const engine::Referable listener;
  ASSERT_NO_FATAL_FAILURE(LogInWithout({1}));
  BattleRun::OnPlayerCastSkill.Listen(&listener, [&](battle::Unit& hero) { casters.push_back(hero.RID); });
  EXPECT_TRUE(PlayUntil([&] { return casters.size() == 3; }, 60));
  BattleRun::OnPlayerCastSkill.Remove(&listener);
  EXPECT_THAT(casters, testing::ElementsAre(400, 402, 401));
  EXPECT_EQ(BattleRun::Outcome(), battle::EBattleOutcome::None);
  EXPECT_TRUE(PlayUntil([] { return !IsFighting(); }, 12)) << "the player has nothing more to do, and waits";

  ASSERT_TRUE(PlayUntil([] { return IsInSecondBattle() && IsFighting(); }));
  ExpectNothingLeftOfLessons();
  EXPECT_EQ(GameData::GetCurrentTutorial(), 3);
  ASSERT_TRUE(PlayUntil([] { return Manager().IsPlayingCutscene(); }));
  EXPECT_EQ(BattleRun::Outcome(), battle::EBattleOutcome::None);
  ASSERT_TRUE(PlayUntil(IsAtHome));
  EXPECT_EQ(GameData::GetCurrentTutorial(), 4);
}

TEST_F(Prologue, RefusedCompletionsAreShownAndTheLastIsSentAgain) {
  PlayWith(Mishap::Refused, 3);
  EXPECT_EQ(boxes, 3);
  EXPECT_EQ(GameData::GetCurrentTutorial(), 4);
}

TEST_F(Prologue, AServerThatAlwaysRefusesStillLetsThePlayerGoHome) {
  PlayWith(Mishap::Refused, 99);
  EXPECT_EQ(GameData::GetCurrentTutorial(), 1);
}

TEST_F(Prologue, DroppedCompletionsHoldNobodyUp) {
  PlayWith(Mishap::Dropped, 3);
  EXPECT_EQ(GameData::GetCurrentTutorial(), 4);
}

TEST_F(Prologue, EnemiesWhoDieDuringALessonLeaveNothingOfIt) {
  SetUpLesson(1, 0);
  ASSERT_TRUE(
      PlayUntil([] { return LivingPlayerHero(402) && IsFighting() && LivingPlayerHero(402)->SkillPointCost < 99; }));
  SlayAll(BattleObjectManager::FindUnit(battle::Side::Ai));
  ASSERT_TRUE(Until(IsInSecondBattle));
  ExpectNothingLeftOfLessons();
}

TEST_F(Prologue, ADeadHerosLessonIsLeftOutAndWithoutHeroesTheBattleEnds) {
  SetUpLesson(1, 0);
  ASSERT_TRUE(PlayUntil(IsFighting));
  Slay(*LivingPlayerHero(400));
  ASSERT_TRUE(Until([] { return LivingPlayerHero(402)->SkillPointCost < 99; }));
  EXPECT_FALSE(Manager().IsPaused());
  SlayAll(BattleObjectManager::FindHero(battle::Side::Player));
  ASSERT_TRUE(Until(IsInSecondBattle));
  ExpectNothingLeftOfLessons();
}

TEST_F(Prologue, APlayerWhoHesitatesFindsTheBattleWaiting) {
  SetUpLesson(1, 0);
  ASSERT_TRUE(PlayUntil(IsFighting));
  for (const int rid : {402, 401}) {
    ASSERT_TRUE(PlayUntil([rid] { return LivingPlayerHero(rid)->SkillPointCost < 99; })) << rid;
    ASSERT_TRUE(Until([] { return Manager().IsPaused(); })) << rid;
    EXPECT_TRUE(Tutorial::Instance().HasDialog());
    Pass(2);
    Stroke({Vec2(5, 5)});
    EXPECT_TRUE(Manager().IsPaused()) << "a tap beside the hero";
    const auto* view = battlefield::VisObject::Of(LivingPlayerHero(rid));
    const auto& bar = dynamic_cast<const battlefield::HeroHealthBar&>(*view->GetHealthBar());
    Stroke({Vec2(engine::Camera::Main()->WorldToScreen(bar.medal->WorldPosition()))});
    ASSERT_TRUE(Until([] { return !Manager().IsPaused(); })) << "a tap on his badge";
    EXPECT_FALSE(Tutorial::Instance().HasDialog());
  }
}

TEST_F(Prologue, WhoeverFallsBeforeTheRegentsSkillTheStoryGoesOn) {
  for (const battle::ETeamSide side : {battle::Side::Ai, battle::Side::Player}) {
    SetUpLesson(3);
    ASSERT_TRUE(PlayUntil(IsFighting));
    SlayAll(BattleObjectManager::FindUnit(side));
    EXPECT_TRUE(PlayUntil([] { return Manager().IsPlayingCutscene(); }, 15));
  }
}

}  // namespace
}  // namespace tutorial
