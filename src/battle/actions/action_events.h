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

// The source has done its work. Most actions repeat this event in every step until they are replaced.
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
// Sent to the attacker's group after each normal attack.
struct UEMakeDamage {
  Unit* source;
  BattleObject* target;
};
// Sent to the unit that was struck.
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
// Sent to the other unit when a unit has requested a battle place for the two.
struct UEActionBattlePlaceCreate {
  BattlePlace* place;
};
struct UEStartGroupMove {};
struct UEAttackAnimationEnd {};

struct GEActionComplete {};
// Sent to the group that was struck, at the first blow of its attacker.
struct GEMadeDamage {
  UnitGroup* damageSource;
};
struct GEAttackTargetDestroyed {
  BattleGroup* destroyedGroup;
};
struct GEAttackTargetDetected {
  BattleGroup* emenyGroup;
};
// Sent to the sender's own group.
struct GEChasePointChanged {
  core::FVector2 destination;
};
struct GEOnChasingTargetInSight {
  BattleGroup* chasingGroup;
};
struct GEOnChasingTargetOutSight {
  BattleGroup* chasingGroup;
};
// Sent to the group that was chosen.
struct GEOnBeChosenAttackTarget {
  UnitGroup* attackingGroup;
};
struct GERangedAttackTargetLost {
  BattleGroup* attackingGroup;
};
struct GERangeStartAttackTarget {
  BattleGroup* attackingGroup;
};
// Sent to every member.
struct GEStartShoot {};
// Sent to the group that is charged.
struct GEMakeChargeAttack {
  UnitGroup* charger;
};
// Sent by a charge to itself and its child.
struct GEStopChasingGroup {};

// Sent by a unit to its group.
struct ActionEventUnitCommandComplete {
  Unit* targetUnit;
  Command* command;
};
struct ActionEventUnitChasePointChanged {
  core::FVector2 destination;
};

// The point of the map under the pointer. The developers' scenes keep it up to date; no battle reads it.
inline core::FVector2 pointerMapPos;

// Sent by the developers' scenes to a group or a unit. Whoever handles a click reads pointerMapPos.
struct ActionEventMouseClick {};
struct ActionEventKeyPressed {
  std::string_view key;  // its text must outlive the next step, as a literal does
};
enum class FlockTestControl { Move, Follow, Attack };
struct ActionEventFlockTest {
  FlockTestControl unitControl;
  core::FVector2 mapPos;
  Unit* selectedUnit;
};

}  // namespace battle
