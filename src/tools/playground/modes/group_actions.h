// The actions of groups that the playground can make by name.
#pragma once
#include <span>
#include <string_view>

namespace battle {
class UnitGroup;
class UnitGroupAction;
}  // namespace battle

namespace tools {

// The class names, and "GroupBattle" for what StartBattleAction() gives.
std::span<const char* const> GroupActionNames();
// Creates an action without a parent. An action that needs a goal gets the group's position. Throws for an unknown
// name.
battle::UnitGroupAction* CreateGroupAction(std::string_view actionName, battle::UnitGroup& group);
// The group marches and fights as its kind of troop does.
battle::UnitGroupAction* StartBattleAction(battle::UnitGroup& group);

}  // namespace tools
