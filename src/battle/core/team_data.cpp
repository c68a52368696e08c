/*
 * Keeps one team's counters as the fight changes them. Skill points are capped as they are added,
 * each death is counted by kind and by record id, and the sum of hit points stops at the largest
 * int instead of overflowing.
 */
#include "battle/core/team_data.h"

#include <algorithm>

#include "battle/core/battle_object.h"
#include "battle/rules/battle_config.h"
#include "battle/state_walk.h"

namespace battle {

// Also pulls a higher count down: were the maximum 10, adding 1 to 12 would give 10.
void TeamData::AddSkillPoint(int value) { SkillPoint = std::min(SkillPoint + value, BattleConfig::MaxSkillPointCount); }

bool TeamData::IsAtMaxSkillPoint() const { return SkillPoint == BattleConfig::MaxSkillPointCount; }

void TeamData::AddToTotalHitPoints(const BattleObject& object) {
  TotalBattleObjectHP =
      static_cast<int>(std::min<std::int64_t>(std::int64_t{TotalBattleObjectHP} + object.MaxHitPoint, INT32_MAX));
}

void TeamData::IncreaseBattleObjectDeadNumber(const BattleObject& dead) {
  ++(dead.IsTower() ? TowerDeadNumber : UnitDeadNumber);
  if (dead.IsHero()) ++HeroDeadNumber;
  // Deaths of the ids 7, 9 and 7 give {7, 2}, {9, 1}.
  const auto known = std::ranges::find(KillInfoList, dead.RID, &KillInfo::typeId);
  if (known != KillInfoList.end())
    ++known->count;
  else
    KillInfoList.push_back({dead.RID, 1});
}

void TeamData::Walk(StateWalk& walk) const {
  walk("skillPoint", SkillPoint);
  walk("skillTime", SkillTimeFrameCount);
  walk("heroKills", HeroKillsNumber);
  walk("totalHitPoint", TotalBattleObjectHP);
}

}  // namespace battle
