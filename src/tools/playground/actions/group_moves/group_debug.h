// The root actions of the playground's groups: each click sends the group to the point under the pointer.
#pragma once
#include "battle/actions/action.h"

namespace battle {

// The members keep apart, and until the group's first click each walks to clicks of its own.
class SBUnitGroupDebug final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

  void Enter() override;

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
};

// The group marches as it does in a battle.
class SBUnitGroupBuildingDebug final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;

 private:
  void HandleActionEvent(ActionEvent& event) override;
};

}  // namespace battle
