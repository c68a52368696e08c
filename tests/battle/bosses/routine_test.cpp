// In which order bosses use their skills, and that nothing leaves them standing.
#include <map>
#include <regex>

#include "battle/bosses/group_actions.h"
#include "battle/bosses/kinds/astaroth.h"
#include "battle/states/abnormal_state.h"
#include "tests/battle/bosses/boss_field.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

using namespace data::ERId;

// Replaces whatever the boss group was doing with its attack routine against this enemy group.
// Astaroth has no such routine, and for him this call throws.
void Engage(BossField& field, BattleGroup& enemy) {
  field.boss.Group->ChangeAction(Make<BossGroupAttackAction>(*field.boss.UnitGroup(), enemy));
}
void Kill(Unit& unit) { unit.MadeDamage(DebugDamageSource(), unit.CurHitPoint, true, true); }
// Multiplies before it divides, so that whole-number division does not swallow the percentage:
// 10000 * 71 / 100 is 7100.
void SetHealth(Unit& unit, int percent) { SetHitPoints(unit, unit.MaxHitPoint * percent / 100); }

// What the boss does, as text: a letter for each skill and a dot for each normal attack. Ends after so many skills or
// steps.
std::string RotaOf(BossField& field, int skills, int maxSteps = 8000) {
  // The opening of each boss, be it a leap or a charge, has the letter L, and the wolf and the
  // minotaur share 1 and 2, so one pattern can serve both. Child actions that are not in this
  // table leave no letter.
  static const std::map<std::string, char> Letters = {
      {"DragonJumpAttackAction", 'L'},         {"DragonTailKickAction", 'T'},
      {"DragonSkillAttackAction", 'F'},        {"DragonWeakAction", 'W'},
      {"IceBearSkillJumpAction", 'L'},         {"IceBearSkillShakeAction", 'Q'},
      {"IceBearSkillSnowBallAction", 'B'},     {"IceBearSkillRoarAction", 'R'},
      {"IceBearSkillCureAction", 'C'},         {"DesertWolfSkillChargeAction", 'L'},
      {"DesertWolfSkillSandStormAction", '1'}, {"DesertWolfSkillSandShadowStrikeAction", '2'},
      {"MinotaurSkillJumpAction", 'L'},        {"MinotaurSkillPrairieFireAction", '1'},
      {"MinotaurSkillMagicFireAction", '2'},
  };
  std::string rota;
  // Null at first, so a listed skill that is already under way when the function is called gets
  // its letter on the first step in which it still runs.
  const UnitAction* last = nullptr;
  int swings = field.boss.AttackCounter;
  for (int step = 0; step < maxSteps && skills > 0; ++step) {
    field.Step();
    field.ClearCues();
    // Tough heroes are refilled after each step, so that a long rota does not wear them down. The
    // dead stay dead, and heroes with another maximum keep their wounds.
    if (field.hero.MaxHitPoint == BossField::Tough && !field.hero.IsDead()) SetHealth(field.hero, 100);
    // The exchange stores the new counter and returns the old one. A step adds at most one dot,
    // however far the counter moved.
    if (std::exchange(swings, field.boss.AttackCounter) != field.boss.AttackCounter) rota += '.';
    const UnitAction* const child = static_cast<UnitAction*>(field.boss.CurAction)->CurrentAction();
    // The exchange has to come first in this condition, so that unlisted children are remembered
    // too. Actions are compared by address and not by name, so the same skill is written again
    // once another child has run in between.
    if (std::exchange(last, child) == child || !Letters.contains(field.Doing())) continue;
    rota += Letters.at(field.Doing());
    // Swings do not count, so a rota that reaches its number of skills ends with a letter. One
    // that ends with dots has run out of steps.
    --skills;
  }
  return rota;
}

TEST(BossRoutine, FollowsItsRota) {
  // A dragon's swing takes 60 steps, so two or three of them pass in 75 to 124. With the one enemy at its feet, a leap
  // into the ring becomes a kick.
  const struct {
    int boss;
    const char* order;
    const char* mustOccur;
  } cases[] = {
      {BOSS_DRAGON, "LTF[LT][LTF]+", "LTF"},
      {BOSS_ICE_BEAR, "L([BQ]RQ)+", "BQ"},
      {BOSS_ICE_BEAR_SON_GUILD, "L(Q+BC)+Q*B?", "C"},
      {BOSS_DESERT_WOLF, "L12(12|212)+(1|2|21)?", "12"},
      {BOSS_MINOTAUR_GUILD, "L12(12|212)+(1|2|21)?", "12"},
  };
  // Each order is checked with two seeds, since part of the choice is random.
  for (const auto& [rid, order, mustOccur] : cases) {
    for (const int seed : {1, 2}) {
      BossField field(rid, seed);
      Engage(field, *field.hero.Group);
      std::string rota = RotaOf(field, 16);
      SCOPED_TRACE(rota);
      // The opening and 15 more skills make the 16 asked for, with one to three swings before each
      // of the 15.
      EXPECT_TRUE(std::regex_match(rota, std::regex(R"(L(\.{1,3}\w){15})")));
      // A single dot between two letters is ruled out for all but the dragon, which leaves them
      // two or three swings.
      if (rid != BOSS_DRAGON) EXPECT_FALSE(std::regex_search(rota, std::regex(R"(\w\.\w)")));
      std::erase(rota, '.');
      // The whole rota must match, so the patterns allow for a round cut short by the limit. For
      // the ice bear, 16 letters are L and five full rounds of three. For the wolf, L12 and the
      // groups after it mean that 1 never comes twice in a row and 2 at most twice.
      EXPECT_TRUE(std::regex_match(rota, std::regex(order)));
      // The pattern alone would accept an ice bear that picks Q each time and never throws B.
      for (const char letter : std::string_view(mustOccur)) EXPECT_THAT(rota, testing::Contains(letter));
    }
  }
}

TEST(BossRoutine, WolfAndMinotaurKeepTheirSkillsForHeroesNearby) {
  for (const int rid : {BOSS_DESERT_WOLF, BOSS_MINOTAUR}) {
    BossField field(rid);
    // With the hero far off and only a soldier close by, the boss opens and then just swings: 800
    // steps bring no second skill.
    field.hero.SetMapPos({155, 90});
    Engage(field, *field.AddToughSoldier({50, 48}).Group);
    EXPECT_THAT(RotaOf(field, 2, 800), testing::MatchesRegex("L\\.{5,}"));
    // Once the hero is near, the held-back skill 1 follows after at most one more swing.
    field.hero.SetMapPos(field.boss.MapPos() + FVector2{0, 30});
    EXPECT_THAT(RotaOf(field, 1), testing::MatchesRegex("\\.?1"));
  }
}

// One threshold lies at 70 percent, for 71 brings no weakness and 70 does. A second lies somewhere
// from 15 to 60. Falling from 100 to 15 passes both and gives two W, while a dragon that starts at
// 15 has none left to pass.
TEST(BossRoutine, TheDragonIsWeakOnceAtEachThreshold) {
  const struct {
    int percentAtStart, percentLater;
    const char* rota;
  } cases[] = {
      {100, 71, "L\\.+T\\.+F\\.+[LT]"}, {100, 70, "LW\\.+T\\.+F"},       {100, 15, "LW\\.W\\.+T"},
      {60, 15, "LW\\.+T\\.+F"},         {15, 15, "L\\.+T\\.+F\\.+[LT]"},
  };
  for (const auto& [percentAtStart, percentLater, rota] : cases) {
    BossField field(BOSS_DRAGON);
    field.boss.MaxHitPoint = 10000;
    // Health is set once before the routine starts and again after it, because thresholds already
    // passed at the start do not count.
    SetHealth(field.boss, percentAtStart);
    Engage(field, *field.hero.Group);
    SetHealth(field.boss, percentLater);
    EXPECT_THAT(RotaOf(field, 4), testing::MatchesRegex(rota)) << percentAtStart << " to " << percentLater;
  }
}

TEST(BossRoutine, StartsAndRestsOnTime) {
  // Counts from the moment of the call, so successive calls measure one stage after another and
  // cannot be reordered.
  const auto stepsUntil = [](BossField& field, const std::string& action) {
    const int from = field.Steps();
    EXPECT_TRUE(field.StepUntil([&] { return field.Doing() == action; })) << action;
    return field.Steps() - from;
  };
  {
    BossField field(BOSS_ICE_BEAR_SON);
    Engage(field, *field.hero.Group);
    EXPECT_EQ(stepsUntil(field, "IceBearSkillJumpAction"), 10);
  }
  {
    BossField field(BOSS_DRAGON);
    Engage(field, *field.hero.Group);
    SetHealth(field.boss, 50);
    EXPECT_EQ(stepsUntil(field, "DragonJumpAttackAction"), 1);
    // The leap lasts 55 steps, and the routine hears of its end one step later.
    EXPECT_EQ(stepsUntil(field, "DragonWeakAction"), 55 + 1);
    EXPECT_EQ(stepsUntil(field, "BossAttackEnemyAction"), 250 + 58);
  }
  BossField field(BOSS_ASTAROTH);
  field.boss.BaseAttackSpeed = 2;
  field.boss.Group->ChangeAction(Make<AstarothBattleAction>(*field.boss.UnitGroup()));
  field.hero.Group->ChangeAttackTarget(*field.boss.Group);
  field.Step(200);
  EXPECT_EQ(field.Doing(), "UnitIdleAction") << "a hero alone does not rouse him";
  field.AddToughSoldier({70, 40}).Group->ChangeAttackTarget(*field.boss.Group);
  EXPECT_LE(stepsUntil(field, "AstarothAttackNormalAttackAction"), 25);
  // An interval of 2 seconds is 50 steps of 0.04, and one more passes until the script reacts. The
  // strike after the 24 idle steps therefore starts 75 steps after the one before it, which is the
  // 50 + 25 expected for the skill below.
  EXPECT_EQ(stepsUntil(field, "UnitIdleAction"), 50 + 1);
  EXPECT_EQ(stepsUntil(field, "AstarothAttackNormalAttackAction"), 24);
  EXPECT_EQ(stepsUntil(field, "AstarothAttackSkillAttackAction"), 50 + 25);
  // The reference is used again after many more steps, so it relies on this script staying the
  // boss's current action. The cast throws if another action is in place.
  const auto& script = dynamic_cast<AstarothAttackAction&>(*field.boss.CurAction);
  EXPECT_FALSE(script.IsCastSkill());
  EXPECT_EQ(stepsUntil(field, "UnitIdleAction"), 129 + 1);
  // The condition describes leaving the rest, and it must not come true: for 200 steps he stays
  // idle with the skill marked as cast.
  EXPECT_FALSE(field.StepUntil([&] { return field.Doing() != "UnitIdleAction" || !script.IsCastSkill(); }, 200));
}

TEST(BossRoutine, AstarothHasNone) {
  BossField field(BOSS_ASTAROTH);
  EXPECT_THAT([&] { Engage(field, *field.hero.Group); },
              testing::ThrowsMessage<std::runtime_error>("Can not handle boss rid: 1001"));
}

TEST(BossRoutine, MarchesUpAndGoesThroughOneTroopAfterAnother) {
  for (const int rid : {BOSS_DRAGON, BOSS_ICE_BEAR, BOSS_ICE_BEAR_SON, BOSS_DESERT_WOLF, BOSS_MINOTAUR}) {
    BossField field(rid);
    // The hero dies first so that only the troops and the tower are left to beat. His body still
    // passes the check for the dead below.
    Kill(field.hero);
    SetMaxHitPoints(field.boss, BossField::Tough);
    field.boss.BaseDamage = 5000;
    field.AddTroop(Side::Player, chara::Swordman, 4, {120, 48});
    field.AddTroop(Side::Player, chara::Archer, 4, {150, 10});
    field.AddTower(Side::Player, 10001, {20, 85});
    field.Fight();
    const auto& enemies = BattleObjectManager::Find(Side::Player);
    EXPECT_TRUE(field.StepUntil([&] { return std::ranges::all_of(enemies, &BattleObject::IsDead); }, 5000)) << rid;
  }
}

TEST(BossRoutine, GoesOnAfterItWasGivenToAStunnedBoss) {
  BossField field(BOSS_ICE_BEAR);
  field.boss.AddAbnormalState(Make<SBUnitStateStun>(field.boss, 1));
  Engage(field, *field.hero.Group);
  EXPECT_TRUE(field.StepUntil([&] { return !field.hero.IsFullHp(); }, 200));
}

TEST(BossRoutine, GivesUpABodyThatWasThrownOutOfReach) {
  BossField field(BOSS_ICE_BEAR);
  Unit& victim = field.AddToughSoldier({90, 48});
  Engage(field, *victim.Group);
  field.Step(30);
  victim.SetMapPos({130, 48});
  ASSERT_TRUE(field.StepUntil([&] { return field.boss.AttackTarget == &victim; }));
  Kill(victim);
  // The body is moved only after the kill, so the boss is left with a dead target he is not
  // standing next to, and has to choose the living hero.
  victim.SetMapPos({130, 90});
  EXPECT_TRUE(field.StepUntil([&] { return field.boss.AttackTarget == &field.hero; }, 500));
}

TEST(BossRoutine, TurnsOnThoseWhoKeepHimFromHisTarget) {
  for (const int rid : {BOSS_DRAGON, BOSS_ICE_BEAR, BOSS_ICE_BEAR_SON, BOSS_DESERT_WOLF, BOSS_MINOTAUR}) {
    BossField field(rid);
    Unit& victim = field.AddToughSoldier({90, 48});
    Engage(field, *victim.Group);
    field.Step(30);
    victim.SetMapPos({150, 48});
    ASSERT_TRUE(field.StepUntil([&] { return field.boss.AttackTarget == &victim; })) << rid;
    const auto turnsWhilePushedBack = [&] {
      // The condition also acts: each check sets the boss back by a twentieth of his velocity. A
      // step lasts only a twenty-fifth of a second, so he never gets nearer to the victim.
      field.boss.SetMapPos(field.boss.MapPos() - field.boss.Velocity / 20);
      return field.boss.AttackTarget == &field.hero;
    };
    EXPECT_TRUE(field.StepUntil(turnsWhilePushedBack, 130)) << rid;
  }
}

TEST(BossRoutine, ReplacesADeadTargetAlsoBeforeItsOpening) {
  BossField field(BOSS_DESERT_WOLF);
  Unit& gone = field.AddToughSoldier({62, 48});
  Unit& next = field.AddToughSoldier({64, 48});
  Kill(gone);
  Engage(field, *gone.Group);
  // No step has run yet, so the dead target must have been replaced while the order was being
  // given.
  ASSERT_EQ(field.boss.AttackTarget, &next);
  ASSERT_TRUE(field.StepUntil([&] { return field.boss.AttackCounter == 4; }));
  Kill(next);
  EXPECT_TRUE(field.StepUntil([&] { return field.boss.AttackTarget == &field.hero; }, 100));
}

}  // namespace
}  // namespace battle
