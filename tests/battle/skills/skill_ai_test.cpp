/*
 * Steps the skill AI by itself and checks whom it chooses, how long it waits and when it lets a
 * cast go. Casters join the field through AddCaster, Start hands their weights to SkillAI, and
 * Think or StepsToCast then drives GameUpdate at 0.04 seconds a step. The results are read from
 * static battle state through `ai` and `points`.
 */
#include "battle/skills/skill_ai.h"

#include <gmock/gmock.h>

#include "battle/rules/battle_config.h"
#include "battle/run/battle_run.h"
#include "battle/states/abnormal_state.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {
namespace {

constexpr int FriendlySkill = data::ERId::SKILL_RECOVER_TARGET;
constexpr int EnemySkill = data::ERId::SKILL_LIGHTNING;

// Counts as an attack that has begun in whatever step the AI looks, which an enemy skill needs
// before it is cast.
class EndlessSwing final : public UnitAction {
 public:
  using UnitAction::UnitAction;
  bool IsStartAttack() const override { return true; }
};

// The AI is stepped alone here, so cool-downs and skill points stand still.
struct SkillAITest : testing::Test {
  SkillAITest() { points = 10; }
  // The switch is static and would carry over into the next test.
  ~SkillAITest() override { BattleConfig::DisableSkillAI = false; }

  Hero& AddCaster(int skill, int weight = 10, ETeamSide side = Side::Ai) {
    // The ids fall from 50 as casters are added, so the order of adding is not the order of the
    // ids.
    const int dataId = 50 - static_cast<int>(weights.size());
    Hero& hero = field.AddHero(side, Field::AnyHero, {80, dataId});
    const_cast<BattleHeroParam&>(hero.HeroParam()).DId = dataId;
    hero.SkillType = skill;
    hero.SkillPointCost = 4;
    hero.SkillCoolDownTimer = 0;
    weights[dataId] = weight;
    return hero;
  }
  void Start() { SkillAI::Init(&weights, nullptr, &weights, nullptr); }
  static void Think(int steps) {
    for (int i = 0; i < steps; ++i) SkillAI::GameUpdate();
  }
  // 0 when there is no cast within 8 seconds.
  int StepsToCast() {
    const int before = ai.CastCount;
    for (int step = 1; step <= 200; ++step) {
      Think(1);
      if (ai.CastCount > before) return step;
    }
    return 0;
  }
  static void Kill(Unit& unit) { unit.MadeDamage(DebugDamageSource(), unit.CurHitPoint, true, true); }

  Field field;
  CastWeights weights;
  SkillAITeam& ai = SkillAI::Team2AI;
  int& points = BattleData::Team2Data.SkillPoint;
};

TEST_F(SkillAITest, ChoosesAmongTheLivingByOneDrawOverTheirWeights) {
  // With no points nobody can pay the 4, so the choice stays in CastSkillHero to be read.
  points = 0;
  Hero& first = AddCaster(FriendlySkill, 2);
  AddCaster(FriendlySkill, -3);
  Kill(AddCaster(FriendlySkill, 50));
  Hero& second = AddCaster(FriendlySkill, 3);
  Unit& soldier = field.AddUnit(Side::Ai, chara::Swordman, {20, 20});
  soldier.SkillPointCost = 4;
  CastWeights units;
  units[soldier.Id] = 1;
  units[first.Id] = 99;  // ignored, as he has a weight in `weights`
  units[777] = 99;       // ignored, as no unit has this id
  // The weights 2, 3 and 1 of the living add up to 6, and the negative one counts as nothing.
  // Draws 0 and 1 fall to the first hero, 2 to 4 to the second, 5 to the soldier.
  const Unit* const byDraw[] = {&first, &first, &second, &second, &second, &soldier};
  for (int seed = 1; seed <= 30; ++seed) {
    SkillAI::Init(nullptr, nullptr, &weights, &units);
    core::SyncRandom::Sync.Reset(seed);
    Think(7);
    EXPECT_EQ(ai.CastSkillHero, nullptr);
    Think(100);
    core::LCG dice(seed);
    EXPECT_EQ(ai.CastSkillHero, byDraw[dice.Range(0, 6)]) << seed;
    EXPECT_EQ(core::SyncRandom::Sync.RandReal(), dice.RandReal());
  }
}

TEST_F(SkillAITest, OnlyTheFirstFriendlyCastWaitsTwoSeconds) {
  Hero& hero = AddCaster(FriendlySkill);
  Start();
  // Thinking takes 0.3 / 0.04 = 7.5, so 8 steps, and two seconds are 50 more.
  EXPECT_EQ(StepsToCast(), 8 + 50);
  EXPECT_TRUE(hero.CastAction());
  EXPECT_EQ(points, 6);
  hero.EndSoloAction();
  hero.SkillCoolDownTimer = 0;
  EXPECT_EQ(StepsToCast(), 8);
}

TEST_F(SkillAITest, CastsAtTheEnemyOnlyDuringASwing) {
  Hero& hero = AddCaster(EnemySkill);
  Start();
  field.TakeDraws();
  Think(9);
  EXPECT_EQ(ai.CastSkillHero, nullptr);
  EXPECT_EQ(field.TakeDraws(), 1);
  hero.ChangeAction(Make<EndlessSwing>(hero));
  // The AI thought in step 8 and found no swing. Its next turn is step 16, which is 7 after the 9
  // taken.
  EXPECT_EQ(StepsToCast(), 7);
}

TEST_F(SkillAITest, WaitsForPointsAndForAShortCoolDownButNotForALongOne) {
  Hero& hero = AddCaster(EnemySkill);
  hero.ChangeAction(Make<EndlessSwing>(hero));
  hero.SkillCoolDownTimer = 2.1_fi;
  points = 3;
  Start();
  Think(20);
  EXPECT_EQ(ai.CastSkillHero, &hero);
  points = 4;
  // The hero was held while points were short. Now that they suffice, a cool-down of 2.1 is too
  // long to wait for, whereas 2 is waited out below.
  Think(1);
  EXPECT_EQ(ai.CastSkillHero, nullptr);
  hero.SkillCoolDownTimer = 2;
  EXPECT_EQ(StepsToCast(), 0);
  EXPECT_TRUE(ai.PendingCastSkill);
  hero.SkillCoolDownTimer = 0;
  EXPECT_EQ(StepsToCast(), 1);
}

TEST_F(SkillAITest, HoldsTheCastOfAStunnedHeroAndGivesUpADeadOne) {
  Hero& hero = AddCaster(FriendlySkill);
  hero.AddAbnormalState(Make<SBUnitStateStun>(hero, 1));
  Start();
  EXPECT_EQ(StepsToCast(), 0);
  EXPECT_TRUE(ai.PendingCastSkill);
  Kill(hero);
  field.TakeDraws();
  // One step drops the dead hero and 8 more bring the next round of thinking, which finds nobody
  // and draws nothing.
  Think(9);
  EXPECT_FALSE(ai.PendingCastSkill);
  EXPECT_EQ(ai.WaitThinkingTimer, 999);
  EXPECT_EQ(field.TakeDraws(), 0);
}

TEST_F(SkillAITest, AsksAnotherWhenThePlayerHasCastTheDecidedSkillHimself) {
  Hero& hero = AddCaster(FriendlySkill);
  Start();
  Think(20);
  EXPECT_TRUE(ai.PendingCastSkill);
  hero.SkillCoolDownTimer = 14;
  Think(1);
  EXPECT_EQ(ai.CastSkillHero, nullptr);
  EXPECT_EQ(ai.WaitThinkingTimer, 0.3_fi);
}

TEST_F(SkillAITest, RestsOutsideTheFightWhenSwitchedOffAndForAPlayerWhoCastsHimself) {
  AddCaster(FriendlySkill);
  AddCaster(FriendlySkill, 10, Side::Player);
  Start();
  BattleData::BattleState = EBattleState::PreBattle;
  EXPECT_EQ(StepsToCast(), 0);
  BattleData::BattleState = EBattleState::Battle;
  BattleConfig::DisableSkillAI = true;
  EXPECT_EQ(StepsToCast(), 0);
  EXPECT_EQ(SkillAI::Team1AI.WaitThinkingTimer, 0.3_fi);

  BattleData::Team1Data.SkillPoint = 4;
  BattleRun::SetAutomaticBattle(true);
  // Sixty steps leave room for the 8 + 50 of a first friendly cast, and the 4 points pay for one.
  for (int step = 0; step < 60; ++step) BattleRun::Step();
  EXPECT_EQ(SkillAI::Team1AI.CastCount, 1);
}

}  // namespace
}  // namespace battle
