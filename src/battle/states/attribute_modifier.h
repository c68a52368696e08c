// Timed changes of a unit's attributes and of a group's speed.
//
//   unit.AddAttributeModifier(EAttributeType::MoveSpeed, -0.3_fi, 8, this, EAttriubteModifierType::Percentage);
//
// Modifiers of different sources add up. If the owner has one from a source with the same id, a new one only replaces
// its value and its time, even by a shorter time; the kind stays, and the owner is not told.
#pragma once
#include <vector>

#include "battle/core/damage_source.h"
#include "battle/core/kinds.h"
#include "battle/states/state_kinds.h"

namespace battle {

class StateWalk;
class Unit;
class UnitGroup;

struct TimedModifier {
  FInt Value;
  FInt Duration;  // seconds left; the modifier ends at 0 or below
  EAttributeType Type;
  const IBuffSource* Source;  // null: the modifier matches no other
  EAttriubteModifierType Kind;
};
struct UnitModifier : TimedModifier {
  Unit* TargetUnit;
};
struct GroupModifier : TimedModifier {
  UnitGroup* TargetGroup;
};

// The modifiers of one owner, a unit or a group. The owner is told of each modifier that comes or goes. A type that the
// store does not keep throws std::runtime_error.
template <class Owner, class Modifier>
class ModifierStore {
 public:
  explicit ModifierStore(Owner& owner) : mOwner(owner) {}

  // The returned pointer stays valid after the modifier has ended. It is null when a unit's mask refuses the type.
  Modifier* AddModifier(EAttributeType type, FInt value, FInt duration, const IBuffSource* source,
                        EAttriubteModifierType kind);
  bool RemoveModifier(const Modifier* modifier);  // false for null and for one that has ended
  Modifier* FindModifier(EAttributeType type, const IBuffSource* source) const;
  // These two do not tell the owner.
  void Clear(EAttributeType type);
  void Clear();

  void GameUpdate() {
    if (mTypes) CountDown();
  }
  bool Has(EAttributeType type) const { return mTypes & static_cast<int>(type); }
  FInt GetPercentageAmount(EAttributeType type) const { return Sum(type, EAttriubteModifierType::Percentage); }
  FInt GetConstantAmount(EAttributeType type) const { return Sum(type, EAttriubteModifierType::Constant); }
  // (base + constants) x (1 + percentages), and at least 0. Without a modifier it is the base, even a negative one.
  FInt Modified(EAttributeType type, FInt base) const { return Has(type) ? Apply(type, base) : base; }

  void Walk(StateWalk& walk) const {
    if (mTypes) WalkModifiers(walk);
  }

 protected:
  Owner& mOwner;

 private:
  FInt Sum(EAttributeType type, EAttriubteModifierType kind) const;
  FInt Apply(EAttributeType type, FInt base) const;
  void CountDown();
  void NoteTypes();
  void WalkModifiers(StateWalk& walk) const;

  int mTypes = 0;                     // the bits of the types in the list
  std::vector<Modifier*> mModifiers;  // by type, and within a type as they were added
};

extern template class ModifierStore<Unit, UnitModifier>;
extern template class ModifierStore<UnitGroup, GroupModifier>;

// The modifiers of one unit, and the unit's attributes with them applied.
class UnitAttributeModifier : public ModifierStore<Unit, UnitModifier> {
 public:
  using ModifierStore::ModifierStore;

  FInt GetMoveSpeed() const;  // before the factor of the battle's rules
  int GetDamage() const;
  // Seconds for one attack. A percentage of -p raises the rate of attacks by p: -0.5 gives two thirds of the time.
  FInt GetAttackSpeed() const;
  FInt GetArmor() const;
  FInt GetMagicDef() const;
  FInt GetMagic() const;
  int GetMadeDamage(int damage) const { return Modified(EAttributeType::MadeDamage, damage).ToInt(); }
};

// The modifiers of one group. It keeps only MoveSpeed, and has no mask.
class GroupAttributeModifier : public ModifierStore<UnitGroup, GroupModifier> {
 public:
  using ModifierStore::ModifierStore;

  FInt GetMoveSpeed() const;  // before the factor of the battle's rules
};

}  // namespace battle
