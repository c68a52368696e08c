// The shapes that developers can draw over a battle (battlefield/ground/battle_gizmos.cpp).
#pragma once
#include "battle/setup/files/settings.h"

namespace battle {

// The first three switch everything of their kind; the others say which shapes belong to it, each with its colour.
struct BattleGizmoConfig {
  // Stands ahead of the settings because statics like these are initialised in the order of their
  // declaration, so it is constructed before a setting that needs it at start-up.
  static inline Settings All{"-BattleGizmoConfig"};
  static void Init() { All.Read(); }

  // A shape appears only if the switch of its kind and its own switch are both on. For the
  // velocity of units that means DrawUnitsGizmo and DrawUnitVelocity, and a colour in
  // UnitVelocityColor.
  static inline bool SETTING(DrawUnitsGizmo, false);
  static inline bool SETTING(DrawUnitGroupsGizmo, false);
  // Battle places have no shapes of their own further down, so this is the one setting for them.
  static inline bool SETTING(DrawBattlePlaceGizmo, false);

  // The default of every colour below. A shape that is switched on without a colour stays
  // invisible.
  static constexpr engine::Colour Unseen{0, 0, 0, 0};
  // From here the settings come in pairs, a switch and then its colour, first for units and then
  // for groups.
  static inline bool SETTING(DrawUnitPos, false);
  static inline engine::Colour SETTING(UnitPosColor, Unseen);
  static inline bool SETTING(DrawUnitHardCollider, false);
  static inline engine::Colour SETTING(UnitHardColliderColor, Unseen);
  static inline bool SETTING(DrawUnitCollider, false);
  static inline engine::Colour SETTING(UnitColliderColor, Unseen);
  static inline bool SETTING(DrawUnitAttackRange, false);
  static inline engine::Colour SETTING(UnitAttackRangeColor, Unseen);
  static inline bool SETTING(DrawUnitAttackTargetArrow, false);
  static inline engine::Colour SETTING(UnitAttackTargetArrowColor, Unseen);
  static inline bool SETTING(DrawUnitAttackCircle, false);
  static inline engine::Colour SETTING(UnitAttackCircleColor, Unseen);
  static inline bool SETTING(DrawUnitGroupInnerForce, false);
  static inline engine::Colour SETTING(UnitGroupInnerForceColor, Unseen);
  static inline bool SETTING(DrawUnitVelocity, false);
  static inline engine::Colour SETTING(UnitVelocityColor, Unseen);

  static inline bool SETTING(DrawGroupPos, false);
  static inline engine::Colour SETTING(GroupPosColor, Unseen);
  static inline bool SETTING(DrawGroupCenter, false);
  static inline engine::Colour SETTING(GroupCenterColor, Unseen);
  static inline bool SETTING(DrawGroupFOV, false);
  // Belongs to DrawGroupFOV, although its name also has "Center" in it; a search for the switch's
  // name does not find it.
  static inline engine::Colour SETTING(GroupCenterFOVColor, Unseen);
  static inline bool SETTING(DrawGroupDetectionRange, false);
  static inline engine::Colour SETTING(GroupDetectionRangeColor, Unseen);
  static inline bool SETTING(DrawGroupAABBBoundingBox, false);
  static inline engine::Colour SETTING(GroupAABBBoundingBoxColor, Unseen);
  static inline bool SETTING(DrawGroupSightRange, false);
  static inline engine::Colour SETTING(GroupSightRangeColor, Unseen);
  static inline bool SETTING(DrawGroupColliderRange, false);
  static inline engine::Colour SETTING(GroupColliderRangeColor, Unseen);
  static inline bool SETTING(DrawGroupBoxCollider, false);
  static inline engine::Colour SETTING(GroupBoxColliderColor, Unseen);
  static inline bool SETTING(DrawGroupFormation, false);
  static inline engine::Colour SETTING(GroupFormationColor, Unseen);
};

}  // namespace battle
