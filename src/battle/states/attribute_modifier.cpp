/*
 * Keeps the timed modifiers of one owner in a sorted list and works out attributes from them.
 * AddModifier renews a matching entry or inserts a new one, CountDown removes those whose time is
 * up, and Apply sums the list anew whenever a value is asked for. mTypes mirrors the types in the
 * list and lets Has, GameUpdate and Walk skip an empty store, so whatever changes the list must
 * call NoteTypes afterwards.
 */
#include "battle/states/attribute_modifier.h"

#include <algorithm>
#include <bit>

#include "battle/battle_memory.h"
#include "battle/groups/unit_group.h"
#include "battle/state_walk.h"
#include "battle/units/unit.h"
#include "core/time_clock.h"
#include "engine/base/log.h"

namespace battle {
namespace {

// A unit's store keeps any single attribute, and a group's only the speed.
template <class Owner>
void CheckAttributeType(EAttributeType type) {
  // The type must be one single bit that this owner's store keeps: a group that is asked for
  // Damage throws, and so does a unit that is asked for All.
  constexpr EAttributeType Kept = std::is_same_v<Owner, Unit> ? EAttributeType::All : EAttributeType::MoveSpeed;
  const unsigned bits = static_cast<unsigned>(type);
  if (std::has_single_bit(bits) && MaskAllows(Kept, type)) return;
  constexpr std::string_view Names[] = {"MoveSpeed", "Damage",   "AttackSpeed", "MadeDamage",
                                        "Armor",     "MagicDef", "Magic"};
  std::string name = type == EAttributeType::All ? "All" : std::to_string(bits);
  // The position of the bit selects the name: the value 4 has bit 2 set and gives AttackSpeed.
  // Zero and mixed bits stay a number.
  if (std::has_single_bit(bits) && MaskAllows(EAttributeType::All, type)) name = Names[std::countr_zero(bits)];
  throw std::runtime_error("Can not handle attribute type " + name);
}

}  // namespace

template <class Owner, class Modifier>
Modifier* ModifierStore<Owner, Modifier>::AddModifier(EAttributeType type, FInt value, FInt duration,
                                                      const IBuffSource* source, EAttriubteModifierType kind) {
  if constexpr (std::is_same_v<Owner, Unit>) {
    // The mask comes before the search, so a refused type does not renew a modifier that is
    // already in the list either.
    if (!MaskAllows(mOwner.ActiveAttributeBuffType, type)) return nullptr;
  }
  if (Modifier* const known = FindModifier(type, source)) {
    known->Value = value;
    known->Duration = duration;
    return known;
  }
  Modifier* const added = Make<Modifier>(Modifier{{value, duration, type, source, kind}, &mOwner});
  // upper_bound places the new one behind those of its own type: among the types 1, 1, 2 a new 1
  // goes to index 2.
  mModifiers.insert(std::ranges::upper_bound(mModifiers, type, {}, &Modifier::Type), added);
  // The types are noted before the owner is told, so that Has and Modified already count the new
  // modifier if the owner asks for a value in its handler.
  NoteTypes();
  mOwner.OnAddAttributeModifier(*added);
  return added;
}

template <class Owner, class Modifier>
bool ModifierStore<Owner, Modifier>::RemoveModifier(const Modifier* modifier) {
  const auto found = std::ranges::find(mModifiers, modifier);
  if (found == mModifiers.end()) return false;
  // This refers to the modifier itself and not to its slot in the list, so it can still be handed
  // to the owner after the erase.
  Modifier& removed = **found;
  mModifiers.erase(found);
  NoteTypes();
  mOwner.OnRemoveAttributeModifier(removed);
  return true;
}

template <class Owner, class Modifier>
Modifier* ModifierStore<Owner, Modifier>::FindModifier(EAttributeType type, const IBuffSource* source) const {
  // Must stay ahead of the test for a null source: AddModifier relies on this call to reject a
  // type that the store does not keep.
  CheckAttributeType<Owner>(type);
  if (!source) return nullptr;
  for (Modifier* const modifier : mModifiers) {
    // Sources are compared by BuffRID and not by address, so two objects with the same id share
    // one modifier.
    if (modifier->Type == type && modifier->Source && modifier->Source->BuffRID() == source->BuffRID()) return modifier;
  }
  return nullptr;
}

template <class Owner, class Modifier>
void ModifierStore<Owner, Modifier>::Clear(EAttributeType type) {
  CheckAttributeType<Owner>(type);
  std::erase_if(mModifiers, [&](const Modifier* modifier) { return modifier->Type == type; });
  NoteTypes();
}

template <class Owner, class Modifier>
void ModifierStore<Owner, Modifier>::Clear() {
  mModifiers.clear();
  NoteTypes();
}

template <class Owner, class Modifier>
FInt ModifierStore<Owner, Modifier>::Sum(EAttributeType type, EAttriubteModifierType kind) const {
  CheckAttributeType<Owner>(type);
  FInt sum;
  for (const Modifier* const modifier : mModifiers) {
    if (modifier->Type == type && modifier->Kind == kind) sum += modifier->Value;
  }
  return sum;
}

template <class Owner, class Modifier>
FInt ModifierStore<Owner, Modifier>::Apply(EAttributeType type, FInt base) const {
  const FInt percentage = GetPercentageAmount(type);
  // An attack speed is a time, so a negative percentage divides it: -1 gives the factor 1 / 2, and
  // a base of 2 seconds becomes 1. Everything else is multiplied: base 10, constant 2 and
  // percentage -0.25 give 12 x 0.75 = 9.
  const FInt factor = type == EAttributeType::AttackSpeed && percentage < 0 ? 1 / (1 - percentage) : 1 + percentage;
  // Percentages of -0.7 and -0.6 make the factor -0.3; a positive base would turn negative, and is
  // held at 0.
  return std::max((base + GetConstantAmount(type)) * factor, FInt::Zero);
}

// All count down before the first is removed, because the owner's listeners may add and remove others.
template <class Owner, class Modifier>
void ModifierStore<Owner, Modifier>::CountDown() {
  std::vector<const Modifier*> expired;
  for (Modifier* const modifier : mModifiers) {
    modifier->Duration -= core::TimeClock::DeltaTime;
    if (modifier->Duration <= 0) expired.push_back(modifier);
  }
  // A listener may have removed a later entry by now. RemoveModifier then finds nothing, and the
  // owner is not told twice.
  for (const Modifier* const modifier : expired) RemoveModifier(modifier);
}

template <class Owner, class Modifier>
void ModifierStore<Owner, Modifier>::NoteTypes() {
  // Built anew from the whole list, because another modifier of the same type may remain after one
  // is removed.
  mTypes = 0;
  for (const Modifier* const modifier : mModifiers) mTypes |= static_cast<int>(modifier->Type);
}

template <class Owner, class Modifier>
void ModifierStore<Owner, Modifier>::WalkModifiers(StateWalk& walk) const {
  for (const Modifier* const modifier : mModifiers) {
    walk("modifier", modifier->Type);
    walk("value", modifier->Value);
    walk("duration", modifier->Duration);
  }
}

// The member functions are defined in this source file, so a store for another kind of owner needs
// its own line here.
template class ModifierStore<Unit, UnitModifier>;
template class ModifierStore<UnitGroup, GroupModifier>;

FInt UnitAttributeModifier::GetMoveSpeed() const { return Modified(EAttributeType::MoveSpeed, mOwner.BaseMoveSpeed); }
int UnitAttributeModifier::GetDamage() const { return Modified(EAttributeType::Damage, mOwner.BaseDamage).ToInt(); }
FInt UnitAttributeModifier::GetAttackSpeed() const {
  return Modified(EAttributeType::AttackSpeed, mOwner.BaseAttackSpeed);
}
FInt UnitAttributeModifier::GetArmor() const { return Modified(EAttributeType::Armor, mOwner.BaseArmor); }
FInt UnitAttributeModifier::GetMagicDef() const { return Modified(EAttributeType::MagicDef, mOwner.BaseMagicDef); }
FInt UnitAttributeModifier::GetMagic() const { return Modified(EAttributeType::Magic, mOwner.BaseMagic); }

FInt GroupAttributeModifier::GetMoveSpeed() const { return Modified(EAttributeType::MoveSpeed, mOwner.BaseSpeed); }

}  // namespace battle
