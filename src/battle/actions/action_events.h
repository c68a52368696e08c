// The kinds of events that units and groups share (action_event.h says how they are sent and read). UE kinds come from
// unit actions and GE kinds from group actions. They travel upwards unless a comment names a receiver.
#pragma once
#include <string_view>

#include "battle/actions/action_event.h"
#include "core/fvector.h"

namespace battle {

class BattleGroup;
class BattleObject;
class BattlePlace;
class Command;
class Unit;
class UnitGroup;

// Most actions repeat this report in every step until they are replaced.
struct UEActionComplete {};
struct UEAttackTargetDestroy {
  BattleObject* destroyedTarget;
};
struct UEAttackTargetLost {
  BattleObject* lostTarget;
};
struct UETargetInAttackRange {
  BattleObject* target;
};
// To the attacker's group.
struct UEMakeDamage {
  Unit* source;
  BattleObject* target;
};
// To the unit that was struck.
struct UEMakeMeleeAttackDamage {
  Unit* source;
  Unit* target;
};
struct UEHealTargetAtMaxHitPoint {
  Unit* healTarget;
};
// A chasing unit cannot get through to its target.
struct UECrowd {};
// A chasing unit has run for seconds without getting ahead: others block it, or push it back.
struct UEWedged {};
struct UEMoveToBattlePlace {};
// To the unit with which a battle place was requested.
struct UEActionBattlePlaceCreate {
  BattlePlace* place;
};
struct UEStartGroupMove {};
struct UEAttackAnimationEnd {};

struct GEActionComplete {};
// To the group that was struck, at the first blow of its attacker.
struct GEMadeDamage {
  UnitGroup* damageSource;
};
struct GEAttackTargetDestroyed {
  BattleGroup* destroyedGroup;
};
struct GEAttackTargetDetected {
  BattleGroup* emenyGroup;
};
// To the sender's own group.
struct GEChasePointChanged {
  core::FVector2 destination;
};
struct GEOnChasingTargetInSight {
  BattleGroup* chasingGroup;
};
struct GEOnChasingTargetOutSight {
  BattleGroup* chasingGroup;
};
// To the group that was chosen.
struct GEOnBeChosenAttackTarget {
  UnitGroup* attackingGroup;
};
struct GERangedAttackTargetLost {
  BattleGroup* attackingGroup;
};
struct GERangeStartAttackTarget {
  BattleGroup* attackingGroup;
};
// To every member.
struct GEStartShoot {};
// To the group that is charged.
struct GEMakeChargeAttack {
  UnitGroup* charger;
};
// From a charge to itself and its child.
struct GEStopChasingGroup {};

// From a unit to its group.
struct ActionEventUnitCommandComplete {
  Unit* targetUnit;
  Command* command;
};
struct ActionEventUnitChasePointChanged {
  core::FVector2 destination;
};

// The point of the map under the pointer. The developers' scenes keep it up to date; no battle reads it.
inline core::FVector2 pointerMapPos;

// From the developers' scenes to a group or a unit. Whoever handles a click reads pointerMapPos.
struct ActionEventMouseClick {};
struct ActionEventKeyPressed {
  std::string_view key;  // of a text that outlives the next step, such as a literal
};
enum class FlockTestControl { Move, Follow, Attack };
struct ActionEventFlockTest {
  FlockTestControl unitControl;
  core::FVector2 mapPos;
  Unit* selectedUnit;
};

}  // namespace battle
