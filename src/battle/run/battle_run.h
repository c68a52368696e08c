// One battle from start to end, without a screen. The battle screen, the tests and the benchmarks all drive this.
//
//   BattleRun::Init(input);           rules, map and managers
//   BattlePreparation::Start();       or only LoadBattleWaveTroops(), when the player has nothing to arrange
//   BattleRun::StartBattle(seed);     or StartReplay(record)
//   BattleRun::FixedUpdate();         25 times a second, from the preparation on; not while the game is paused
//   BattleRun::Deinit();
//
// What waits for the clock on the wall, such as fades, dialogues and the time between the decision and the result, is
// the screen's business.
#pragma once
#include <map>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/core/signal.h"

namespace battle {

class BattleMap;
class MapData;
class Unit;
struct BattleInitData;
struct BattleMapJsonData;
struct BattleMapPlayerJsonData;
struct BattleRecording;
struct ReplayJsonData;

enum class EBattleOutcome {
  None,  // not yet
  Won,
  Lost,
  Undecided,  // an error kept coming back; there is no result to report
};

// What has decided a battle: the units or an error, a command from outside, or the player, who has given up.
enum class EBattleEnd { OnField, FromOutside, Quit };

// The way that the player has drawn for a group.
struct StartPath {
  int TargetGroupId = -1;  // the enemy at its end; -1: none
  std::vector<FVector2> WayPoints;
};
using StartPaths = std::map<int, StartPath>;  // by group id

// What is kept of each step beside the replay record. Whole states take about 150 bytes a unit and step.
enum class EStepRecord { Nothing, Hash, HashAndState };

struct BattleRun {
  // These keep their listeners from battle to battle.
  static inline Signal<> OnBattleStart;           // the countdown is over
  static inline Signal<Unit&> OnPlayerCastSkill;  // before the unit joins the skill time
  static inline Signal<bool> OnHeroKill;          // by the player; true for his first
  static inline Signal<EBattleOutcome, EBattleEnd> OnBattleEnd;

  static inline int speedX = 1;  // steps of the fight in one FixedUpdate()
  static inline EStepRecord StepRecord = EStepRecord::Hash;

  // Sets up the battle that `input` and startByHomeData describe. After an error nothing is left of it.
  static void Init(const BattleInitData& input);
  static void Init(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player);  // without rules
  static void Init(int mapWidth, int mapHeight);  // an empty field without rules
  // Back to where Init() left off, on the same map. Both release the battle's memory: let go of its units first.
  static void Restart();
  static void Deinit();  // does no harm when there is no battle
  static bool IsInit();
  static MapData& Data();
  static const BattleMap& Map();

  // Both replace all that is on the field by fresh groups and begin the countdown. A live battle takes its groups from
  // the field. A replay can follow any Init(), as its record brings all that decides it, the map's size and the rules
  // included; they stay until the next Init(). Only a record without terms is fought under those of the battle set up.
  static void StartBattle(int seed, const StartPaths& paths = {});
  static void StartReplay(const ReplayJsonData& replay);
  static bool IsReplay();

  // One beat of the clock: a step before the fight, `speedX` steps in it, and none in most beats of a slow motion.
  static void FixedUpdate();
  // One step of the state that the battle is in. An error is logged and ends that step alone; when the same one comes
  // back within a second, the battle ends as Undecided.
  static void Step();
  // The heart of a step: the counters, then the skill time or the whole field. No orders, no outcome, no safety net.
  static void Simulate();
  // The halves of the whole field's step, for developers' scenes that put something between them.
  static void Act();
  static void Move();
  // Steps until there is an outcome, and finishes. Gives None when `maxSteps` were not enough.
  static EBattleOutcome FightToEnd(int maxSteps);

  // Decides the battle. The first outcome stands. The units go on until Finish().
  static void EndBattle(EBattleOutcome outcome, EBattleEnd how = EBattleEnd::OnField);
  static void Finish();
  static EBattleOutcome Outcome();

  // The player's orders. They take effect at the next step of the fight and are recorded. A start forgets
  // those that came before it, and a replay ignores them.
  static void OrderCast(const Unit& hero);
  static void SetAutomaticBattle(bool automatic);
  static bool IsAutomaticBattle();  // as the simulation has it now

  // Whether a tap on the unit would cast. Never during skill time.
  static bool CanCastSkill(const Unit& unit);
  // Pays and starts the cast if the unit can. A cast of the player's side opens the skill time, or joins it.
  static void CastSkill(Unit& unit);

  // The battle so far, up to its decision.
  static BattleRecording Recording();
};

}  // namespace battle
