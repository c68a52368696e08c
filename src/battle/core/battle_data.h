// The state of the one battle that runs at a time: its phase, its step counters, the two teams' skill points, and the
// factors of the damage rules.
#pragma once
#include "battle/core/kinds.h"
#include "battle/core/team_data.h"

namespace battle {

class BattleObject;
class StateWalk;
struct BattleTerms;

enum class EBattleState {
  None,
  Preparation,     // the player arranges the groups, for as long as he likes
  PreBattle,       // two seconds in which the groups march up
  Battle,          // the only state in which battle time passes
  StartEndBattle,  // the outcome is decided and the end sequence runs
  EndBattle,
};

struct BattleData {
  static inline EBattleState BattleState = EBattleState::None;
  static inline int BattleFrameCount = 0;     // steps taken in state Battle
  static inline int PreBattleFrameCount = 0;  // steps left of the countdown
  static inline int TotalFrameCount = 0;      // steps in any state; a start begins it anew
  static inline int PrepareTickCount = 0;
  static inline TeamData Team1Data, Team2Data;
  // Seconds of battle for a skill point. With 0 or less a team gains none over time.
  static inline FInt Team1SkillPointAddRate, Team2SkillPointAddRate;
  static inline bool IsArenaBattle = false;  // an arena battle has gentler damage factors, the same for both sides
  static inline bool DisableLevelDamageFactor = false;

  // Needs the start record, whose kind of battle chooses the damage factors.
  static void Init();
  static void Deinit();
  static void Reset();  // keeps the rates and the countdown
  // Enters PreBattle and gives both teams what they open with. Needs the objects of both sides and the rules in force.
  static void InitStartBattle(const BattleTerms& terms);
  static void StartBattle() { BattleState = EBattleState::Battle; }

  static void Update();      // counts the step, also while a hero's skill holds the field still
  static void GameUpdate();  // adds the skill points that come with time
  static void Walk(StateWalk& walk);

  // Both throw for anything but the two teams.
  static TeamData& GetTeamData(ETeamSide side);
  static FInt& SkillPointAddRate(ETeamSide side);
  // Steps for a skill point: at least 1, or 0 when the team gains none.
  static int SkillPointPeriod(ETeamSide side);

  // The share of damage that gets through: 1 at a rating of 0, a half at 1600, a quarter from 4800 on.
  static FInt GetPhysicalReducePercentage(int armor);
  static FInt GetMagicalReducePercentage(int magicalDef) { return GetPhysicalReducePercentage(magicalDef); }
  // The share of its damage that an attack keeps against a defender of a higher level, 0.28 to 1. In the arena it holds
  // for both sides, elsewhere only for Team1's attacks.
  static FInt GetLevelDifferentialPercentage(int attackerLevel, ETeamSide attackSide, int defenderLevel);
  static FInt GetLevelDifferentialPercentage(const BattleObject& attacker, const BattleObject& defender);
  // Above 1 for melee against riders, riders against ranged and ranged against melee. The battle's rules count.
  static FInt GetTroopRestrictionFactor(ETeamSide side, EArmyType attacker, EArmyType target);
  static FInt GetCriticalDamageFactor(int criticalDamage);
};

}  // namespace battle
