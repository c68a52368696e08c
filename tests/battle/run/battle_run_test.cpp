/*
 * Whole battles are run step by step here, from the countdown to an outcome, and then replayed
 * from their recordings. The fixture sets up two small sides, and the tests drive them through
 * BattleRun's static functions: Step makes a single step, while FixedUpdate also applies speed and
 * slow motion. Countdown steps come first, and battle frames count from their end. Replay tests
 * send a recording through JSON, change one thing and let CheckReplay compare the step hashes. The
 * last test drives a Battle object directly.
 */
#include "battle/run/battle_run.h"

#include <gmock/gmock.h>

#include "battle/battle_memory.h"
#include "battle/driver/battle.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_recording.h"
#include "battle/run/skill_time.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/files/map_file.h"
#include "battle/state_walk.h"
#include "core/json.h"
#include "tests/battle/field.h"
#include "tests/battle/hit_points.h"
#include "tests/battle/run/scripted_battle.h"
#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A hero and a spearman against a spearman, too far apart to meet within a test.
struct BattleRunTest : testing::Test {
  static constexpr int HealSkill = 5;

  BattleRunTest() {
    BattleTroopParam healer = BattleDatabase::GetTroopParamByCsvHeroInfo(Field::AnyHero);
    // Both heroes are built from this parameter, so they share the same skill.
    healer.HeroParam->SkillRId = HealSkill;
    field.Add(Side::Player, healer, {490, 48});
    field.AddUnit(Side::Player, chara::Swordman, {490, 30});
    field.Add(Side::Ai, healer, {20, 48});
  }
  // The listener is filed under this fixture and captures a local of the test, so it must not stay
  // in the static event.
  ~BattleRunTest() override { BattleRun::OnBattleEnd.Remove(this); }

  static void Steps(int count) {
    for (int i = 0; i < count; ++i) BattleRun::Step();
  }
  // Fifty steps use up the countdown, so the next Step makes battle frame 1.
  static void Begin() {
    BattleRun::StartBattle(1);
    Steps(50);
  }
  static Hero& HeroOf(ETeamSide side) { return *BattleObjectManager::FindHero(side).at(0); }
  static void KillAll(ETeamSide side) {
    for (BattleObject* object : BattleObjectManager::Find(side))
      object->MadeDamage(DebugDamageSource(), object->CurHitPoint, true, false);
  }

  // An action that throws in those steps for which `fails` returns true.
  struct Failing final : UnitAction {
    // The condition is a plain function pointer, so a lambda passed here cannot capture anything.
    Failing(Unit& unit, bool (*fails)(int step)) : UnitAction(unit, nullptr), mFails(fails) {}
    void ActionUpdate() override {
      // The counter moves on before the throw, so a failed step is counted and the next update
      // asks about the following one.
      if (mFails(mStep++)) throw std::runtime_error("out of order");
    }
    bool (*mFails)(int step);
    int mStep = 0;
  };

  Field field{1, 512, 96};
};

TEST_F(BattleRunTest, GoesThroughItsStatesAndTheFirstOutcomeStands) {
  std::vector<std::pair<EBattleOutcome, EBattleEnd>> ends;
  BattleRun::OnBattleEnd.Add(this, [&](EBattleOutcome outcome, EBattleEnd how) { ends.emplace_back(outcome, how); });
  BattleRun::speedX = 2;
  BattleRun::StartBattle(1);
  // Speed 2 does not shorten the countdown: after 49 beats it is still running and the 50th ends
  // it. The next beat makes two steps, which gives frame 2.
  for (int i = 0; i < 49; ++i) BattleRun::FixedUpdate();
  EXPECT_EQ(BattleData::BattleState, EBattleState::PreBattle);
  BattleRun::FixedUpdate();
  BattleRun::FixedUpdate();
  EXPECT_EQ(BattleData::BattleFrameCount, 2);

  // When both sides fall in the same step the player wins. That step is frame 3, and the second
  // step of the beat is no longer made. The later call to EndBattle must neither change the
  // outcome nor raise the event again.
  KillAll(ETeamSide::All);
  BattleRun::FixedUpdate();
  BattleRun::EndBattle(EBattleOutcome::Lost, EBattleEnd::Quit);
  EXPECT_THAT(ends, ElementsAre(std::pair(EBattleOutcome::Won, EBattleEnd::OnField)));
  EXPECT_EQ(BattleData::BattleState, EBattleState::StartEndBattle);
  EXPECT_EQ(BattleData::BattleFrameCount, 3);

  BattleRun::Finish();
  const int steps = BattleData::TotalFrameCount;
  BattleRun::FixedUpdate();
  EXPECT_EQ(BattleData::TotalFrameCount, steps);
  // One hash for the start, 50 for the countdown and 3 for the battle frames.
  EXPECT_EQ(BattleRun::Recording().StepHashes.size(), 1 + 50 + 3u);
}

TEST_F(BattleRunTest, RulesChangeWhatWins) {
  using enum EBattleOutcome;
  enum Rule { NoRule, Survive, Within, Health };
  // `frame` is the frame in which the outcome is judged, `falls` the side killed just before it,
  // and `percentLeft` the health of the player's units.
  struct Case {
    Rule rule;
    int frame;
    ETeamSide falls;
    int percentLeft;
    EBattleOutcome outcome;
  };
  constexpr auto Nobody = ETeamSide::None;
  // A limit of 30 seconds is reached at frame 750, as a step lasts 0.04 seconds. At that frame the
  // time limit loses the battle even if the enemy falls in it, but with the survival rule the same
  // moment wins. The health rule wants 50 percent and is applied when the enemy has fallen: 10
  // percent decides nothing while both sides stand, 52 wins and 48 loses.
  const Case cases[] = {
      {NoRule, 9000, Nobody, 100, None},
      {NoRule, 1, Side::Player, 100, Lost},
      {NoRule, 1, Side::Ai, 1, Won},
      {Survive, 749, Nobody, 100, None},
      {Survive, 750, Nobody, 100, Won},
      {Survive, 5, Side::Ai, 100, Won},
      {Survive, 750, Side::Player, 0, Lost},
      {Within, 749, Side::Ai, 100, Won},
      {Within, 750, Side::Ai, 100, LostByRule},
      {Within, 750, Nobody, 100, LostByRule},
      {Health, 1, Nobody, 10, None},
      {Health, 1, Side::Ai, 52, Won},
      {Health, 1, Side::Ai, 48, LostByRule},
  };
  BattleRun::StartBattle(1);
  ReplayJsonData start = BattleRun::Recording().Replay;
  for (const Case& c : cases) {
    // The assignment empties the rules and yields the reference, so nothing is carried over from
    // the previous case.
    BattleRules& rules = start.Terms->Rules = {};
    if (c.rule == Survive) rules.Add(WinBattleSurviveJammingRule{{Side::Ai}, 30});
    if (c.rule == Survive || c.rule == Within) rules.Add(WinBattleTimeJammingRule{{Side::Player}, 30});
    if (c.rule != NoRule) rules.Add(WinBattleTroopHealthJammingRule{{Side::Player}, 50});
    // The replay takes its rules from the start data, so each case begins a new battle with the
    // same troops.
    BattleRun::StartReplay(start);
    Steps(50);
    // Moving the counter spares the test hundreds of steps: the next Step makes exactly frame
    // `c.frame`.
    BattleData::BattleFrameCount = c.frame - 1;
    for (Unit* unit : BattleObjectManager::FindUnit(Side::Player))
      SetHitPoints(*unit, std::max(unit->MaxHitPoint * c.percentLeft / 100, 1));
    if (c.falls != Nobody) KillAll(c.falls);
    BattleRun::Step();
    EXPECT_EQ(BattleRun::Outcome(), c.outcome) << "case " << &c - cases;
  }
}

TEST_F(BattleRunTest, AnErrorCostsItsStepAndEndsTheBattleWhenItComesBackWithinASecond) {
  Begin();
  // The action counts its own updates from 0. The failures at 0 and 26 are 26 steps apart, just
  // over a second of 25 steps, so the battle goes on. The one at 51 comes 25 steps after the
  // second and ends it.
  HeroOf(Side::Ai).StartSoloAction(Make<Failing>(HeroOf(Side::Ai), [](int n) { return n == 0 || n == 26 || n == 51; }));
  Steps(51);
  EXPECT_EQ(BattleRun::Outcome(), EBattleOutcome::None);
  // The first failure is in step 51 because the 50 countdown steps are counted too.
  EXPECT_THAT(field.TakeErrors(), ElementsAre(HasSubstr("out of order | battle step 51"), HasSubstr("out of order")));

  BattleRun::Step();
  EXPECT_EQ(BattleRun::Outcome(), EBattleOutcome::Undecided);
  Steps(5);
  EXPECT_EQ(field.TakeErrors().size(), 1u);
}

TEST_F(BattleRunTest, ThePlayersCastHoldsTheFieldStillAndSlowsTheClock) {
  Begin();
  Steps(5);
  Hero& hero = HeroOf(Side::Player);
  TeamData& team = BattleData::GetTeamData(Side::Player);
  // The skill fires at tick 20, where skill time ends although the cast itself runs to 30. Ticks 5
  // to 8 are the slow ones.
  hero.CastTicks.Fire = 20;
  hero.CastTicks.Total = 30;
  hero.CastTicks.BeginSlow = 5;
  hero.CastTicks.EndSlow = 9;
  team.SkillPoint = hero.SkillPointCost - 1;
  EXPECT_FALSE(BattleRun::CanCastSkill(hero));
  team.SkillPoint = hero.SkillPointCost + 1;
  EXPECT_TRUE(BattleRun::CanCastSkill(hero));
  const FVector2 enemyAt = HeroOf(Side::Ai).MapPos();
  const int clock = team.SkillTimeFrameCount;

  BattleRun::OrderCast(hero);
  int beats = 0;
  // The order takes effect in the next step, so skill time is not yet running before the first
  // beat. The bound keeps a cast that never ends from hanging the test.
  do {
    BattleRun::FixedUpdate();
    ++beats;
  } while (SkillTime::IsRunning() && beats < 1000);

  EXPECT_EQ(BattleData::BattleFrameCount, 5 + 20);
  // Four slow steps with 7 skipped beats after three of them make 20 + 21 = 41.
  EXPECT_EQ(beats, 20 + 3 * 7);  // slow motion skips 7 frames after each slow step but the first
  EXPECT_EQ(HeroOf(Side::Ai).MapPos(), enemyAt);
  // The cost is taken once, which leaves 1 point, and the team's skill clock stands still
  // meanwhile.
  EXPECT_EQ(std::pair(team.SkillPoint, team.SkillTimeFrameCount), std::pair(1, clock));
  BattleRun::Step();
  EXPECT_NE(HeroOf(Side::Ai).MapPos(), enemyAt);
}

TEST_F(BattleRunTest, ACastThatIsStillRunningIsNotPaidForAgainAndTheEnemyGetsNoSkillTime) {
  // With no cooldown and points for two casts, the cast still in progress is the one thing left
  // that can refuse the second.
  JammingRuleManager::Add(SkillCooldownJammingRule{{Side::Ai}, 0});
  Begin();
  Hero& enemy = HeroOf(Side::Ai);
  BattleData::GetTeamData(Side::Ai).SkillPoint = 2 * enemy.SkillPointCost;
  BattleRun::CastSkill(enemy);
  EXPECT_FALSE(BattleRun::CanCastSkill(enemy));
  BattleRun::CastSkill(enemy);
  EXPECT_EQ(BattleData::GetTeamData(Side::Ai).SkillPoint, enemy.SkillPointCost);
  EXPECT_FALSE(SkillTime::IsRunning());
}

TEST_F(BattleRunTest, OrdersAreFiledUnderTheFrameThatAppliesThemAndAReplayTakesNoNewOnes) {
  using enum BattleOperator::EKind;
  BattleRun::StartBattle(1);
  BattleRun::SetAutomaticBattle(true);  // during the countdown
  // Three frames follow the countdown, so the orders given next are filed under frame 3, while the
  // one from the countdown is under 0. The cast ordered after the end is not recorded.
  Steps(53);
  BattleRun::SetAutomaticBattle(false);
  BattleRun::OrderCast(HeroOf(Side::Player));
  BattleRun::Step();
  BattleRun::EndBattle(EBattleOutcome::Lost);
  BattleRun::OrderCast(HeroOf(Side::Player));
  BattleRun::Step();

  ReplayJsonData replay = BattleRun::Recording().Replay;
  EXPECT_EQ(replay.OperatorDic.size(), 2u);
  EXPECT_THAT(replay.OperatorDic[0], ElementsAre(BattleOperator{SetAutomaticBattle, 1, 0}));
  EXPECT_THAT(replay.OperatorDic[3],
              ElementsAre(BattleOperator{SetAutomaticBattle, 0, 3}, BattleOperator{CastHeroSkill, 0, 3}));

  // A replayed cast without a unit is reported and one for a unit that is no hero does nothing,
  // and neither stops the replay.
  replay.OperatorDic[1] = {{CastHeroSkill, 777, 1}, {CastHeroSkill, 1, 1}};  // no unit, and the spearman
  BattleRun::StartReplay(replay);
  BattleRun::SetAutomaticBattle(false);
  // The replay stops before the step that applies the orders of frame 3. Automatic battle is
  // therefore still on from frame 0, which shows that the call above was ignored.
  Steps(53);
  EXPECT_TRUE(BattleRun::IsAutomaticBattle());
  EXPECT_FALSE(SkillTime::IsRunning());
  EXPECT_THAT(field.TakeErrors(), ElementsAre(HasSubstr("777")));
}

TEST_F(BattleRunTest, ADrawnPathIsPartOfTheStartData) {
  const int spearman = BattleObjectManager::FindUnit(1)->Group->Id;
  BattleRun::StartBattle(1, {{spearman, {.WayPoints = {{480, 30}, {480, 80}, {410, 80}}}}});
  const ReplayJsonData replay = BattleRun::Recording().Replay;
  EXPECT_LT(490, replay.Team1GroupData[1].StartPosition.X);  // the group was set back, to march in from behind

  // No path is passed here, so the spearman can get from 30 to beyond 70 only by the way points
  // kept in the recording.
  BattleRun::StartReplay(replay);
  Steps(400);
  EXPECT_GT(BattleObjectManager::FindUnit(1)->MapPos().Y, 70);
}

TEST_F(BattleRunTest, ARecordingKeepsCarriedLosses) {
  BattleTroopParam tower(BattleTowerParam(10001, 5, 1));
  tower.TowerParam->InitHPLose = 30;
  tower.TowerParam->DifferentLevel = 9;
  field.Add(Side::Ai, tower, {450, 48});
  BattleTroopParam hero = BattleDatabase::GetTroopParamByCsvHeroInfo(Field::AnyHero);
  hero.HeroParam->InitHPLose = 20;
  field.Add(Side::Player, hero, {470, 48});
  BattleRun::StartBattle(1);
  Steps(200);

  // Going through text shows that the losses are written and read back. CheckReplay gives a value
  // when it finds a difference, so false means an equal replay.
  BattleRecording read = BattleRecording::Read({"whole", BattleRun::Recording().ToJsonObject().ToString()});
  EXPECT_FALSE(CheckReplay(read));
  // Without this second check, the first would also pass if losses had no effect on the battle.
  read.Replay.Team1GroupData.back().TroopParam.HeroParam.value().InitHPLose = 0;
  EXPECT_TRUE(CheckReplay(read)) << "the loss matters";
}

TEST_F(BattleRunTest, ARecordingWithoutTermsIsRefusedAndABareRecordTakesThoseOfTheBattle) {
  BattleRun::StartBattle(1);
  Steps(60);
  core::JSONObject old = BattleRun::Recording().ToJsonObject();
  // Renaming the key makes the terms unfindable while the rest of the recording stays as it was.
  std::ranges::replace(old.list[0].keys, "terms", "gone");
  EXPECT_THAT(ErrorOf([&] { BattleRecording::Read({"old", old.ToString()}); }), HasSubstr("old: comes from an older"));

  BattleRecording bare = BattleRecording::Read({"bare", old["replay"].ToString()});
  // The hashes of the live run give the bare record something to be compared with.
  bare.StepHashes = BattleRun::Recording().StepHashes;
  EXPECT_FALSE(CheckReplay(bare));
}

TEST_F(BattleRunTest, ARecordingKeepsTheHeightFromWhichAScaledCannonFires) {
  BattleTroopParam cannon(BattleTowerParam(Tower::CannonRid, 5, 1));
  cannon.TowerParam->ScaleFactor = 3;
  field.Add(Side::Ai, cannon, {450, 48});
  field.Add(Side::Player, BattleDatabase::GetTroopParamByCsvHeroInfo(Field::AnyHero), {480, 48});
  BattleRun::StartBattle(1);
  Steps(200);

  const BattleRecording live = BattleRun::Recording();
  BattleRecording read = BattleRecording::Read({"whole", live.ToJsonObject().ToString()});
  EXPECT_FALSE(CheckReplay(read));
  // The same counter-check as for losses: at scale 1 the replay must differ, so the scale has to
  // survive the text.
  read.Replay.Team2GroupData.back().TroopParam.TowerParam.value().ScaleFactor = 1;
  EXPECT_TRUE(CheckReplay(read)) << "the scale matters";
}

TEST_F(BattleRunTest, AReplayThatDiffersTellsFirstWhatHasChangedInTheGameSince) {
  Begin();
  Steps(40);
  BattleRecording read = BattleRecording::Read({"whole", BattleRun::Recording().ToJsonObject().ToString()});
  // Flipping one bit is sure to change the hash. Index 0 belongs to the start, so index 30 is step
  // 30.
  read.StepHashes[30] ^= 1;
  EXPECT_EQ(CheckReplay(read)->Description, "The replay differs from its original in step 30");
  // A changed entry and a missing one are both named, in order of their names and not of these
  // changes.
  read.MadeWith["SkillConfigFiles/Tornado"] = "another";
  read.MadeWith.erase("CsvBin/Skill");
  EXPECT_EQ(CheckReplay(read)->Description,
            "This battle was recorded with another program or other data (CsvBin/Skill, SkillConfigFiles/Tornado). "
            "The replay differs from its original in step 30");
}

TEST_F(BattleRunTest, TheHashSeesADifferenceThatMovesNobodyWithinOneRoundOfTurns) {
  Begin();
  BattleRun::Step();
  // The timer is changed from outside and is not in the recording, so the replay runs without it.
  HeroOf(Side::Ai).SkillCoolDownTimer = 100;
  // One full round gives the hash time to reach the timer, even though nobody moves differently.
  Steps(StateWalk::Turns);
  EXPECT_TRUE(CheckReplay(BattleRun::Recording()));
}

TEST(BattleDriver, LetsOnlyThePerformersMoveForTheLongestTimeAskedFor) {
  LoadTables();
  const BattleInitData input = ScriptedBattle("101", {100}, 1);
  Battle battle(BattleMapJsonData::Read(input.BattleMapFile), BattleMapPlayerJsonData::Read(*input.PlayerDataFile));
  std::string steps;
  battle.OnNormalUpdateEvent.Add(&steps, [&] { steps += "n"; });
  battle.OnPerformingUpdateEvent.Add(&steps, [&] { steps += "p"; });
  battle.OnStartPerformingEvent.Add(&steps, [&] { steps += "("; });
  battle.OnEndPerformingEvent.Add(&steps, [&] { steps += ")"; });
  Unit& performer = *BattleObjectManager::CreateUnit(chara::Swordman, {50, 50}, {1, 0}, Side::Player);
  Unit& other = *BattleObjectManager::CreateUnit(chara::Swordman, {50, 60}, {1, 0}, Side::Player);
  battle.Update();
  performer.Velocity = other.Velocity = {1, 0};

  // The longest request counts, not the last: 0.1 seconds needs three steps of 0.04, where 0.05
  // would need two and 0.01 one.
  for (const FInt seconds : {0.05_fi, 0.1_fi, 0.01_fi}) battle.StartPerforming(performer, seconds);
  battle.speedX = 3;
  battle.Update();
  EXPECT_EQ(performer.MapPos().X, 50 + 3 * 0.04_fi);
  EXPECT_EQ(other.MapPos().X, 50);
  battle.Update();
  // The first update makes one normal step. At speed 3 the next makes three performing steps and
  // the last three normal ones. Three requests still give a single start and a single end.
  EXPECT_EQ(steps, "n(ppp)nnn");
}

}  // namespace
}  // namespace battle
