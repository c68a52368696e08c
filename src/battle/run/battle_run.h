// One battle from start to end, without a screen. The battle screen, the tests and the benchmarks all drive this.
//
//   BattleRun::Init(input);           rules, map and managers
//   BattlePreparation::Start();       or only LoadBattleWaveTroops(), when the player has nothing to arrange
//   BattleRun::StartBattle(seed);     or StartReplay(record)
//   BattleRun::FixedUpdate();         25 times a second, from the preparation on; not while the game is paused
//   BattleRun::Deinit();
//
// What depends on real time, such as fades, dialogues and the pause between the decision and the result, is the
// screen's business.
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
  LostByRule,  // not beaten, but too late or with too little life left for the battle's rules
  Undecided,   // an error kept coming back; there is no result to report
};

// What has decided a battle: the fight or an error, a command from outside, or the player, who has given up.
enum class EBattleEnd { OnField, FromOutside, Quit };

// The path that the player has drawn for a group.
struct StartPath {
  int TargetGroupId = -1;  // the enemy at its end; -1: none
  std::vector<FVector2> WayPoints;
};
using StartPaths = std::map<int, StartPath>;  // by group id

// What a recording keeps of each step beside the replay record. Whole states take about 150 bytes a unit and step.
enum class EStepRecord { Nothing, Hash, HashAndState };

struct BattleRun {
  // These signals keep their listeners from battle to battle.
  static inline Signal<> OnBattleStart;           // the countdown is over
  static inline Signal<Unit&> OnPlayerCastSkill;  // before the unit joins the skill time
  static inline Signal<bool> OnHeroKill;          // the player's side has killed a hero; true for the first
  static inline Signal<EBattleOutcome, EBattleEnd> OnBattleEnd;

  static inline int speedX = 1;  // steps of the fight in one FixedUpdate()
  static inline EStepRecord StepRecord = EStepRecord::Hash;

  // Sets up the battle that `input` and startByHomeData describe. After an error nothing is left of it.
  static void Init(const BattleInitData& input);
  static void Init(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player);  // without rules
  static void Init(int mapWidth, int mapHeight);  // an empty field without rules
  // Restart() goes back to the state after Init(), on the same map. Both release the battle's memory: drop all pointers
  // to its units first.
  static void Restart();
  static void Deinit();  // does no harm when there is no battle
  static bool IsInit();
  static MapData& Data();
  static const BattleMap& Map();

  // Both replace all that is on the field by fresh groups and begin the countdown. A live battle takes its groups from
  // the field. A replay can follow any Init(), as its record brings all but the game's data, the map's size and the
  // rules included; they stay until the next Init(). Only a record without terms is fought under those of the battle
  // set up.
  static void StartBattle(int seed, const StartPaths& paths = {});
  static void StartReplay(const ReplayJsonData& replay);
  static bool IsReplay();

  // Call it 25 times a second. It takes one step before the fight and `speedX` steps in it. In slow motion most calls
  // take none.
  static void FixedUpdate();
  // Takes one step of the state that the battle is in. An error is logged and ends that step alone; when the same one
  // comes back within a second, the battle ends as Undecided.
  static void Step();
  // The inner part of a step: the counters, then the skill time or the whole field. It applies no orders, looks for no
  // outcome and catches no errors.
  static void Simulate();
  // The two halves of a step of the whole field, for developers' scenes that do something between them.
  static void Act();
  static void Move();
  // Steps until there is an outcome, and finishes. Returns None when `maxSteps` were not enough.
  static EBattleOutcome FightToEnd(int maxSteps);

  // Decides the battle; later calls do nothing. The units go on until Finish().
  static void EndBattle(EBattleOutcome outcome, EBattleEnd how = EBattleEnd::OnField);
  static void Finish();
  static EBattleOutcome Outcome();

  // The player's orders. They take effect at the next step of the fight and are recorded. A start forgets
  // those that came before it, and a replay ignores them.
  static void OrderCast(const Unit& hero);
  static void SetAutomaticBattle(bool automatic);
  static bool IsAutomaticBattle();  // what the simulation does now, without waiting orders

  // Whether a tap on the unit would cast. Never during skill time.
  static bool CanCastSkill(const Unit& unit);
  // Pays and starts the cast if the unit can. A cast of the player's side opens the skill time, or joins it.
  static void CastSkill(Unit& unit);

  // The battle so far, up to its decision.
  static BattleRecording Recording();
};

}  // namespace battle
