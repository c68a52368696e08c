// The counters of one team in the running battle: its skill points, its kills and its dead.
#pragma once
#include <vector>

namespace battle {

class BattleObject;
class StateWalk;

struct TeamData {
  struct KillInfo {
    int typeId;  // the record id of those who died
    int count;
    bool operator==(const KillInfo&) const = default;
  };

  int SkillPoint = 0;           // may stand above the maximum until the next point is added
  int SkillTimeFrameCount = 0;  // steps of the fight spent below the maximum
  int StartManaPoint = 2;
  int StartManaPointPercentage = 0;  // of the way to the next point, when the battle opens

  int HeroKillsNumber = 0;  // heroes of the other team
  int TowerDeadNumber = 0;
  int UnitDeadNumber = 0;  // heroes included
  int HeroDeadNumber = 0;
  int TotalBattleObjectHP = 0;         // the sum of the maximum hit points at the start
  std::vector<KillInfo> KillInfoList;  // this team's dead, in the order of each type's first death

  void Init() { *this = {}; }
  void AddSkillPoint(int value);                             // up to the maximum
  void RemoveSkillPoint(int value) { SkillPoint -= value; }  // the caller has checked the cost
  bool IsAtMaxSkillPoint() const;                            // false above the maximum
  void AddToTotalHitPoints(const BattleObject& object);
  void IncreaseBattleObjectDeadNumber(const BattleObject& dead);
  void Walk(StateWalk& walk) const;
};

}  // namespace battle
