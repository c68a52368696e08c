// Finds units that wait or run for something that never comes.
#pragma once
#include <fmt/format.h>

#include <map>
#include <string>

#include "battle/core/battle_object_manager.h"
#include "battle/tactics/standing.h"
#include "battle/units/unit.h"

namespace battle {

// Counts for how many seconds each unit has done nothing that counts. Ask it once for each second in which the field
// moves: while a hero casts, everybody else stands still.
class IdleWatch {
 public:
  // Says what is wrong with the first unit that has stood idle for half a minute, or has run for more than 12 seconds
  // without a blow and is still no further away than two seconds take it. Waiting for a gap in the crowd counts like
  // running when every enemy is far. Seconds in which nobody bars its way don't count: on its way to another enemy it
  // may pass where it started. Empty when there is none.
  std::string FindIdler(int step) {
    for (const Unit* unit : BattleObjectManager::FindUnit(ETeamSide::All)) {
      Seen& seen = mSeen[unit->Id];
      const FInt way = (unit->MapPos() - seen.position).Magnitude();
      const bool strikes = unit->AttackCounter != seen.swings;
      const bool isHeld = unit->Status != EBattleObjStatus::Normal;
      seen.idleSeconds = isHeld || strikes || way > 0 ? 0 : seen.idleSeconds + 1;
      const FInt wayInVain = (unit->MapPos() - seen.startOfVain).Magnitude();
      const bool getsOn = wayInVain > unit->MoveSpeed() * 2;
      if (strikes || unit->IsDead() || getsOn || !(IsRunning(*unit) || WaitsFarOff(*unit))) {
        seen.vainSeconds = 0;
        seen.startOfVain = unit->MapPos();
      } else if (!isHeld && way < unit->MoveSpeed() * 2 / 3) {
        ++seen.vainSeconds;
      }
      seen.position = unit->MapPos();
      seen.swings = unit->AttackCounter;
      if (seen.idleSeconds > 30) return Describe(*unit, "stands idle", step);
      if (seen.vainSeconds > 12) return Describe(*unit, "runs in vain", step);
    }
    return "";
  }

 private:
  struct Seen {
    FVector2 position, startOfVain;
    int swings = 0;
    int idleSeconds = 0, vainSeconds = 0;
  };

  static bool IsRunning(const Unit& unit) {
    return unit.MovingState == EUnitMovingState::Moving && !unit.Velocity.IsZero() && !unit.IsRooted();
  }
  static bool WaitsFarOff(const Unit& unit) {
    constexpr FInt Far = 12;  // from an enemy's middle
    const auto isNear = [&](const BattleObject* enemy) {
      return !enemy->IsDead() && (enemy->MapPos() - unit.MapPos()).Magnitude() <= Far;
    };
    return unit.CurAction && unit.CurAction->CurrentActionIs<UnitBlockingAction>() &&
           std::ranges::none_of(BattleObjectManager::Find(unit.EnemySide), isNear);
  }
  static std::string Describe(const Unit& unit, std::string_view fault, int step) {
    return fmt::format("unit {} ({}) {} in step {}", unit.Id, unit.RID, fault, step);
  }

  std::map<int, Seen> mSeen;
};

}  // namespace battle
