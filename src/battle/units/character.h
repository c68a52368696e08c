#pragma once
#include "battle/units/unit.h"

namespace battle {

// Every unit but a hero: soldiers, monsters, and the base of the bosses. How it dies depends on its record and on the
// blow that kills it.
class Character : public Unit {
 public:
  explicit Character(int rid) : Unit(rid, EObjectClass::Unit) {}

  bool IsTargetShowHP() const override;

 protected:
  void OnDeadEnd(IDamageSource& source) final;
  // Called after the group has been told of the death. If it returns null, the body is gone in the next step.
  virtual UnitDeadAction* CreateDeadAction(IDamageSource& source);
};

}  // namespace battle
