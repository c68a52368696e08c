// What the developers' panels show of a unit or a group, a value to a line.
#pragma once
#include <string>

namespace battle {

class BattleGroup;
class Unit;

std::string DebugInfo(const Unit& unit);
std::string DebugInfo(const BattleGroup& group);  // empty for a tower's group

}  // namespace battle
