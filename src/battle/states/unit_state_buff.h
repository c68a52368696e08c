// The timed states of one unit: poison, shields, links and the like, at most one of each type.
//
//   unit.StateBuff.AddModifier(EUnitStateModiferType::Poision, 8, this);
//
// A state takes effect when it is added. It ends by its time, by removal or with its unit, and its end step runs once.
#pragma once
#include <vector>

#include "battle/core/kinds.h"
#include "battle/states/state_kinds.h"

namespace battle {

class BaseSkill;
class BattleObject;
class StateWalk;
class Unit;
class UnitStateModifier;

class UnitStateBuff {
 public:
  explicit UnitStateBuff(Unit& unit) : mUnit(unit) {}

  // Returns null when the unit's mask refuses the type. If the unit has such a state already, that one only gets the
  // longer of the two times. `param` is the interval in seconds for Cure, the share that heals for HealthSteal, the
  // linked group's id for SoulLink, and the damage of a tick for an Ignite without a skill.
  UnitStateModifier* AddModifier(EUnitStateModiferType type, FInt duration, FInt param, BaseSkill* sourceSkill);
  UnitStateModifier* AddModifier(EUnitStateModiferType type, FInt duration, BaseSkill* sourceSkill) {
    return AddModifier(type, duration, 0, sourceSkill);
  }
  bool Contains(EUnitStateModiferType type) const { return mTypes & static_cast<int>(type); }
  UnitStateModifier* FindModifier(EUnitStateModiferType type) const;
  bool RemoveModifier(EUnitStateModiferType type);
  bool RemoveModifier(const UnitStateModifier& state);  // removes the state of the same type

  void GameUpdate() {
    if (mTypes) UpdateStates();
  }
  void Deinit();  // ends them all

  // The unit tells its states what it does and what happens to it (unit_state.h).
  void OnDoAttack(const BattleObject& target, int damagePoint, int realDamage);  // after each melee hit
  void OnStartCastSkill();
  int ShareDamage(int damage);  // returns the damage that is left for the unit

  void Walk(StateWalk& walk) const {
    if (mTypes) WalkStates(walk);
  }

 private:
  // Calls `act` with each state that is still there when its turn comes.
  void ForEach(auto&& act);
  void UpdateStates();
  void WalkStates(StateWalk& walk) const;

  Unit& mUnit;
  int mTypes = 0;                           // the bits of the types in the list
  std::vector<UnitStateModifier*> mStates;  // as they were added
};

}  // namespace battle
