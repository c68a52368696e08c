// A group's order to a member. The unit makes the command's action its root action, asks it in every step whether it is
// complete, and then tells its group (ActionEventUnitCommandComplete):
//
//   unit.RunCommand(Make<StartIdleCommand>());
//
// A kind of command is declared beside the action that carries it out.
#pragma once
#include "battle/actions/action.h"

namespace battle {

class Command {
 public:
  // Every call makes a new action, without a parent.
  UnitAction* CreateUnitCommandAction(Unit& unit) { return mAction = CreateAction(unit); }
  // True once the action that was made last is complete. When several units share the command, the others don't count.
  bool IsCommandComplete() const { return mAction->IsCommandComplete(); }

 protected:
  ~Command() = default;
  virtual UnitAction* CreateAction(Unit& unit) const = 0;

 private:
  UnitAction* mAction = nullptr;
};

// The command for an action that needs nothing but its unit: `using WanderCommand = CommandFor<WanderAction>;`
template <class ActionClass>
class CommandFor final : public Command {
  UnitAction* CreateAction(Unit& unit) const override { return Make<ActionClass>(unit); }
};

}  // namespace battle
