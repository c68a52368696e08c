/*
 * Goes through two tables of shapes, one for units and one for groups, and draws the ones that are
 * switched on. A row joins a switch, a colour and a drawing function, so a new shape needs just a
 * new row. Update() asks the main switches, fetches the units or groups, and lets DrawGizmos() run
 * each enabled row over the living ones. Nothing is kept here between frames.
 */
#include "battlefield/ground/battle_gizmos.h"

#include "battle/core/battle_object_manager.h"
#include "battle/core/battle_place.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/debug_draw.h"
#include "battle/rules/battle_gizmo_config.h"
#include "battle/units/encircle.h"

namespace battlefield {

COMPONENT(battlefield::BattleGizmos, engine::Component)

namespace {

using battle::BattleGroup;
using battle::DebugDraw;
using battle::Tint;
using battle::Unit;
using Config = battle::BattleGizmoConfig;

// A duration of zero: Update() draws the shapes anew, so a longer life would leave trails behind
// moving units.
constexpr float OneFrame = 0;

template <class Owner>
struct Gizmo {
  // References, not copies: the tables are built before Started() reads the settings, and a switch
  // changed later takes effect in the next frame.
  const bool& isOn;
  const engine::Colour& colour;
  void (*draw)(const Owner& owner, Tint tint);
};

void DrawSpot(core::FVector2 mapPos, Tint tint) { DebugDraw::DrawRect({mapPos, 1, 1}, tint, OneFrame); }

void DrawArrowFrom(core::FVector2 start, core::FVector2 way, Tint tint) {
  // A zero way has no direction, so a standing unit gets no velocity arrow.
  if (way.SqrMagnitude() > 0) DebugDraw::DrawArrow(start, start + way, tint, OneFrame);
}

void DrawSlots(const BattleGroup& group, Tint tint) {
  const battle::UnitGroup* troop = group.AsUnitGroup();
  if (!troop) return;
  // Marks the place in the formation, which may differ from where the unit stands now.
  for (const Unit* unit : troop->CharacterList()) DrawSpot(troop->CalcFormationMapPos(*unit), tint);
}

const Gizmo<Unit> UnitGizmos[] = {
    {Config::DrawUnitPos, Config::UnitPosColor, [](const Unit& unit, Tint tint) { DrawSpot(unit.MapPos(), tint); }},
    {Config::DrawUnitHardCollider, Config::UnitHardColliderColor,
     [](const Unit& unit, Tint tint) {
       DebugDraw::DrawCircle({unit.MapPos(), unit.ColliderRadius()}, tint, OneFrame);
     }},
    {Config::DrawUnitCollider, Config::UnitColliderColor,
     [](const Unit& unit, Tint tint) {
       DebugDraw::DrawCircle({unit.MapPos(), unit.PerceptionRadius()}, tint, OneFrame);
     }},
    {Config::DrawUnitAttackRange, Config::UnitAttackRangeColor,
     [](const Unit& unit, Tint tint) {
       DebugDraw::DrawCircle({unit.MapPos(), unit.AttackRangeRadius()}, tint, OneFrame);
     }},
    {Config::DrawUnitAttackTargetArrow, Config::UnitAttackTargetArrowColor,
     [](const Unit& unit, Tint tint) {
       // The target's position is turned into a way: from (2, 3) to (5, 7) it is (3, 4), and the
       // arrow ends at the target again.
       if (unit.AttackTarget) DrawArrowFrom(unit.MapPos(), unit.AttackTarget->MapPos() - unit.MapPos(), tint);
     }},
    // The ring on which its attackers stand.
    {Config::DrawUnitAttackCircle, Config::UnitAttackCircleColor,
     [](const Unit& unit, Tint tint) {
       // Slot 0 stands for the whole ring. With the centre at (10, 10) and the slot at (13, 14)
       // the radius is 5.
       const core::FVector2 centre = unit.Encircle->Center;
       DebugDraw::DrawCircle({centre, (unit.Encircle->GetSlotPosition(0) - centre).Magnitude()}, tint, OneFrame);
     }},
    {Config::DrawUnitGroupInnerForce, Config::UnitGroupInnerForceColor,
     [](const Unit& unit, Tint tint) { DrawArrowFrom(unit.MapPos(), unit.Forces.Group, tint); }},
    {Config::DrawUnitVelocity, Config::UnitVelocityColor,
     [](const Unit& unit, Tint tint) { DrawArrowFrom(unit.MapPos(), unit.Velocity, tint); }},
};

const Gizmo<BattleGroup> GroupGizmos[] = {
    {Config::DrawGroupPos, Config::GroupPosColor,
     [](const BattleGroup& group, Tint tint) { DrawArrowFrom(group.MapPos(), group.Direction() * 4, tint); }},
    {Config::DrawGroupCenter, Config::GroupCenterColor,
     [](const BattleGroup& group, Tint tint) { DrawSpot(group.Center, tint); }},
    {Config::DrawGroupFOV, Config::GroupCenterFOVColor,
     [](const BattleGroup& group, Tint tint) {
       // The field of view is read from a UnitGroup, so other kinds of group are left out.
       if (const auto* troop = group.AsUnitGroup()) DebugDraw::DrawSector(troop->FOV, tint, OneFrame);
     }},
    {Config::DrawGroupDetectionRange, Config::GroupDetectionRangeColor,
     [](const BattleGroup& group, Tint tint) {
       if (const auto* troop = group.AsUnitGroup()) DebugDraw::DrawBox2D(troop->DetectionRange, tint, OneFrame);
     }},
    {Config::DrawGroupAABBBoundingBox, Config::GroupAABBBoundingBoxColor,
     [](const BattleGroup& group, Tint tint) { DebugDraw::DrawRect(group.AABBBoundingBox, tint, OneFrame); }},
    {Config::DrawGroupSightRange, Config::GroupSightRangeColor,
     [](const BattleGroup& group, Tint tint) { DebugDraw::DrawCircle(group.SightRange, tint, OneFrame); }},
    {Config::DrawGroupColliderRange, Config::GroupColliderRangeColor,
     [](const BattleGroup& group, Tint tint) {
       if (group.IsTowerGroup()) DebugDraw::DrawCircle(group.ColliderRange, tint, OneFrame);
     }},
    {Config::DrawGroupBoxCollider, Config::GroupBoxColliderColor,
     [](const BattleGroup& group, Tint tint) { DebugDraw::DrawBox2D(group.BoxColliderRange, tint, OneFrame); }},
    {Config::DrawGroupFormation, Config::GroupFormationColor, DrawSlots},
};

void DrawGizmos(const auto& gizmos, const auto& owners) {
  for (const auto& gizmo : gizmos) {
    // A shape that is off costs one test, before the owners are walked through.
    if (!gizmo.isOn) continue;
    // The two colour types are separate, so the four channels are handed over one by one.
    const auto [r, g, b, a] = gizmo.colour;
    for (const auto* owner : owners)
      if (!owner->IsDead()) gizmo.draw(*owner, {r, g, b, a});
  }
}

}  // namespace

void BattleGizmos::Started() { Config::Init(); }

void BattleGizmos::Update() {
  // The lists are fetched anew in each frame, and not at all while the switch is off, so no
  // pointer is held over to the next frame.
  if (Config::DrawUnitsGizmo) DrawGizmos(UnitGizmos, battle::BattleObjectManager::FindUnit(battle::ETeamSide::All));
  if (Config::DrawUnitGroupsGizmo) DrawGizmos(GroupGizmos, battle::BattleGroupManager::Find(battle::ETeamSide::All));
  if (Config::DrawBattlePlaceGizmo) battle::BattlePlaceManager::DrawGizmo();
}

}  // namespace battlefield
