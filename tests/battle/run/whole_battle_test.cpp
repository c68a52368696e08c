/*
 * Fights battles on the game's maps through BattleRun and checks that a fight depends on nothing
 * but its input, seed and orders. SetUpLevel loads a map and line-up, Prepare runs the phase in
 * which the troops walk to their slots, and Play fights and returns a recording, which CheckReplay
 * fights again and compares by the hash of each step. BattleRun and startByHomeData are shared
 * static state, so the calls must come in that order, and the fixture's destructor puts back what
 * a test has changed.
 */
#include <gmock/gmock.h>

#include "battle/battle_memory.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_recording.h"
#include "battle/run/battle_run.h"
#include "battle/run/prepare_group.h"
#include "battle/setup/map_data.h"
#include "core/json.h"
#include "engine/base/files.h"
#include "tests/battle/field.h"
#include "tests/battle/hit_points.h"
#include "tests/battle/run/scripted_battle.h"

namespace battle {
namespace {

using testing::HasSubstr;

struct WholeBattle : testing::Test {
  static constexpr int TenMinutes = 10 * 60 * 25;

  WholeBattle() { LoadTables(); }
  // StepRecord outlives Deinit and one test changes it, so it is set back here. An error that was
  // logged at any time during the test makes it fail.
  ~WholeBattle() override {
    BattleRun::Deinit();
    BattleRun::StepRecord = EStepRecord::Hash;
    startByHomeData = {};
    for (const engine::LogEntry& entry : log.entries) ADD_FAILURE() << entry.text;
  }

  static void SetUpLevel(int level, int heroLevel = 6) {
    startByHomeData = {.LevelId = level};
    BattleRun::Init(ScriptedBattle(std::to_string(level), {100, 105, 106, 109}, heroLevel));
  }
  static void Prepare(int steps) {
    BattlePreparation::Start();
    for (int i = 0; i < steps; ++i) BattleRun::FixedUpdate();
  }
  // The player casts with every hero who is ready, and leaves the casting to the computer from the 20th to the 30th
  // second. He acts on even frames only, because double speed shows him no others.
  static BattleRecording Play(int seed, int speed = 1) {
    BattleRun::StartBattle(seed);
    BattleRun::speedX = speed;
    // A beat is one FixedUpdate, which at double speed can advance more than one frame, so the
    // limit of 15000 beats is ten minutes only at speed 1. Frame 0 gets no orders, because
    // lastFrame starts at 0.
    for (int beat = 0, lastFrame = 0; beat < TenMinutes && BattleRun::Outcome() == EBattleOutcome::None; ++beat) {
      const int frame = BattleData::BattleFrameCount;
      if (frame % 2 == 0 && std::exchange(lastFrame, frame) != frame) {
        // Frame 500 switches the automatic battle on and 750 switches it off, at 25 frames a
        // second.
        if (frame == 500 || frame == 750) BattleRun::SetAutomaticBattle(frame == 500);
        for (const Hero* hero : BattleObjectManager::FindHero(Side::Player))
          if ((frame < 300 || frame > 750) && BattleRun::CanCastSkill(*hero)) BattleRun::OrderCast(*hero);
      }
      BattleRun::FixedUpdate();
    }
    return BattleRun::Recording();
  }
  static std::string DifferenceOfReplay(const BattleRecording& recording) {
    // CheckReplay fights on the shared BattleRun, so Outcome() afterwards is that of the replay.
    // An empty result means that no step differed.
    const auto difference = CheckReplay(recording);
    return difference ? difference->Write(testing::TempDir() + "battle_replay") : "";
  }

  // Members are built before the constructor's body runs, so errors from LoadTables are caught
  // too.
  engine::LogCapture log{engine::LogLevel::Error};
};

TEST_F(WholeBattle, EndsAndReplaysFromItsJsonFormStepForStep) {
  for (const int level : {101, 102, 201}) {
    SCOPED_TRACE(level);
    SetUpLevel(level);
    Prepare(30);
    const BattleRecording live = Play(level);
    const EBattleOutcome outcome = BattleRun::Outcome();
    ASSERT_THAT(outcome, testing::AnyOf(EBattleOutcome::Won, EBattleOutcome::Lost));
    EXPECT_FALSE(live.Replay.OperatorDic.empty());

    // The heroes loaded here are of level 1 instead of 6. The replay can match only if it takes
    // its troops from the recording and not from the battle that happens to be set up.
    SetUpLevel(level, 1);
    const BattleRecording read = BattleRecording::Read({"replay", live.ToJsonObject().ToString()});
    ASSERT_EQ(read.StepHashes, live.StepHashes);
    EXPECT_EQ(DifferenceOfReplay(read), "");
    EXPECT_EQ(BattleRun::Outcome(), outcome);
  }
}

TEST_F(WholeBattle, IsTheSameAtDoubleSpeedAndAfterARestartButNotWithAnotherSeed) {
  SetUpLevel(201, 3);
  const auto fight = [](int seed, int speed, int stepsToPrepare) {
    BattleRun::Restart();
    EXPECT_EQ(BattleMemory::BytesInUse(), 0u);
    core::SyncRandom::Sync.Reset(1);  // formations draw random numbers, and the groups' places depend on them
    Prepare(stepsToPrepare);
    return Play(seed, speed);
  };
  const BattleRecording first = fight(7, 1, 100);
  // An entry at 750 proves that the fight lasted through the automatic stretch, so the hashes
  // compared below cover both switches.
  ASSERT_TRUE(first.Replay.OperatorDic.contains(750));
  // Preparing for 300 steps instead of 100 must leave no trace in the hashes either.
  EXPECT_EQ(fight(7, 2, 300).StepHashes, first.StepHashes);
  EXPECT_NE(fight(8, 1, 100).StepHashes.back(), first.StepHashes.back());
}

TEST_F(WholeBattle, AReplayThatDiffersNamesTheFirstStepAndWritesBothStates) {
  SetUpLevel(101);
  BattlePreparation::LoadBattleWaveTroops();
  BattleRun::StepRecord = EStepRecord::HashAndState;
  BattleRun::StartBattle(3);
  for (int step = 1; step <= 70; ++step) {
    // The change is made before the 60th call of Step, so the hash of step 60 is the first to
    // differ, and the ten steps after it must not be reported instead.
    if (step == 60) SetHitPoints(*BattleObjectManager::FindUnit(2), 7);  // a change that the recording knows nothing of
    BattleRun::Step();
  }
  const auto difference = CheckReplay(BattleRun::Recording());
  ASSERT_TRUE(difference);

  const std::string name = testing::TempDir() + "tampered_battle";
  EXPECT_THAT(difference->Write(name), HasSubstr("in step 60"));
  EXPECT_THAT(*engine::Files::Read(name + ".recorded.txt"), HasSubstr("hitPoint=7 "));
  EXPECT_THAT(*engine::Files::Read(name + ".replayed.txt"), testing::Not(HasSubstr("hitPoint=7 ")));
}

TEST_F(WholeBattle, ABrokenMapLeavesNothingBehind) {
  BattleInitData input = ScriptedBattle("101", {100}, 1);
  // 500 characters end in the middle of the JSON, so Init fails while reading and has to undo
  // whatever it had already set up.
  input.BattleMapFile.Text.resize(500);
  EXPECT_THROW(BattleRun::Init(input), std::runtime_error);
  EXPECT_FALSE(BattleRun::IsInit());
  EXPECT_TRUE(BattleObjectManager::OnBatlteObjectDeadEvent.Empty());
}

TEST_F(WholeBattle, TroopsWalkUpToWholeCellsOfTheirSlots) {
  SetUpLevel(101);
  Prepare(200);
  EXPECT_EQ(BattleData::BattleState, EBattleState::Preparation);
  int occupied = 0;
  for (const BattlePrepareGrid::Cell& cell : BattleRun::Data().battlePrepareGrid.Cells) {
    if (!cell.group) continue;
    ++occupied;
    PrepareGroup footprint(*cell.group);
    // The corner is read before the footprint snaps, so the difference below is how far the group
    // stands from whole cells.
    const FVector2 corner = footprint.BoundingBottomLeft();
    EXPECT_LT((footprint.SnapToNearestGrid() - corner).Magnitude(), 0.01_fi);
    EXPECT_LT((cell.group->MapPos() - cell.GroupPosition()).Magnitude(), 1);
  }
  EXPECT_EQ(occupied, 4);
}

TEST_F(WholeBattle, AHeroWhoIsTakenOffFreesHisSlotAtOnceAndNeverFights) {
  SetUpLevel(101);
  Prepare(10);
  MapData& map = BattleRun::Data();
  const auto groups = [] { return BattleGroupManager::GetBattleGroupNum(Side::Player); };
  const int slot = map.GetBattleSlotId(105, Side::Player);
  BattlePreparation::RemoveStartBattleGroup(105);
  BattlePreparation::RemoveStartBattleGroup(105);
  BattlePreparation::AddStartBattleGroup(map.GetTroopData(105, Side::Player), slot);
  // The hero who was taken off stays on the field for 25 steps, one second, while his successor
  // already has the slot: three others, the old group and the new one make 5, then 4. Removing him
  // twice must do no harm.
  for (int i = 0; i < 24; ++i) BattleRun::Step();
  EXPECT_EQ(groups(), 5);
  BattleRun::Step();
  EXPECT_EQ(groups(), 4);

  BattlePreparation::RemoveStartBattleGroup(100);
  EXPECT_FALSE(map.ContansTroopInSlot(100, Side::Player));
  BattleRun::StartBattle(1);
  for (int i = 0; i < 60; ++i) BattleRun::Step();
  EXPECT_EQ(groups(), 3);
}

TEST_F(WholeBattle, AGuildArenaLineUpComesBackAsItWasLeft) {
  SetUpLevel(101);
  Prepare(1);
  BattlePreparation::UpdateCurrentGuildArenaDefenderLineup();
  const BattlePreparation::Lineup first = BattlePreparation::GuildArenaDefenderLineup(1);
  ASSERT_EQ(first.size(), 4u);

  // Line-up 2 has never been filled, so switching to it empties the field, and the heroes seen
  // after switching back can come only from the saved line-up 1.
  BattlePreparation::ChangeGuildArenaDefenderLineup(2);
  EXPECT_TRUE(BattleObjectManager::Find(Side::Player).empty());
  BattlePreparation::ChangeGuildArenaDefenderLineup(1);
  EXPECT_EQ(BattleObjectManager::FindHero(Side::Player).size(), 4u);
  for (const auto& hero : first) EXPECT_EQ(BattleRun::Data().GetBattleSlotId(hero.Id, Side::Player), hero.Pos);
}

}  // namespace
}  // namespace battle
