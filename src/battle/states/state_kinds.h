// The kinds of modifiers and states that a unit can have for a while. Each value has a bit of its own, so that a unit's
// masks can name several.
#pragma once
#include <type_traits>

namespace battle {

enum class EAttributeType {
  None = 0,
  MoveSpeed = 1,
  Damage = 2,
  AttackSpeed = 4,  // the time of one attack, so less is faster
  MadeDamage = 8,   // the damage that the unit takes
  Armor = 16,
  MagicDef = 32,
  Magic = 64,
  All = 127,
};

// A constant is added to the base. A percentage is a share of it: 0.2 adds a fifth.
enum class EAttriubteModifierType { Constant, Percentage };

enum class EUnitStateModiferType {
  None = 0,
  AttackImmune = 1,
  Poision = 2,
  Cure = 4,
  FlameShield = 8,
  SprayAttack = 16,
  ManaShield = 32,
  HealthSteal = 64,
  SoulLink = 128,
  BossWeak = 256,
  Suicide = 512,
  Ignite = 1024,
  All = 2047,
};

enum class EUnitAbnormalStateKind {
  None = 0,
  Knockback = 1,
  BlowOff = 2,
  BlowOffAndStun = 4,
  BlowAndStepBack = 8,
  BlowHelix = 16,
  Stun = 32,
  Suicide = 64,
  All = 127,
};

// Whether `mask` has every bit of `kind`. None passes every mask.
template <class Flags>
  requires std::is_enum_v<Flags>
constexpr bool MaskAllows(Flags mask, Flags kind) {
  return (static_cast<int>(mask) & static_cast<int>(kind)) == static_cast<int>(kind);
}

}  // namespace battle
