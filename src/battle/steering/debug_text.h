// Texts that the DebugInfo() of several actions share. The developers' panels show them.
#pragma once
#include <string>

#include "battle/core/battle_object.h"

namespace battle {

inline std::string FlagText(bool flag) { return flag ? "True" : "False"; }
inline std::string TargetText(const BattleObject* target) {
  return "\ntarget: " + std::to_string(target ? target->Id : -1);
}
inline std::string WayPointText(std::size_t pointsLeft) { return "WayPointNum: " + std::to_string(pointsLeft); }
inline std::string ChaseText(bool isChased, FVector2 chasePoint) {
  return "IsChased: " + FlagText(isChased) + "\nChase Position: " + chasePoint.ToString() + "\n";
}

}  // namespace battle
