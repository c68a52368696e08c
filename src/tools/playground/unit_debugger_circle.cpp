/*
 * Moves, turns and sizes the ring each frame to fit the held unit, and hides it when there is
 * none.
 */
#include "tools/playground/unit_debugger_circle.h"

#include "battle/map/map_helper.h"
#include "battle/units/unit.h"

namespace tools {

COMPONENT(tools::UnitDebuggerCircle, engine::Component)

void UnitDebuggerCircle::LateUpdate() {
  ring->Show(mUnit != nullptr);
  if (!mUnit) return;
  const float radian = std::atan2(mUnit->Direction.Y.ToFloat(), mUnit->Direction.X.ToFloat());
  GetObject().SetWorldPosition(battle::MapHelper::MapToWorld(mUnit->MapPos()));
  // The map angle is negated for the yaw: direction (0, 1) gives 90 degrees and a yaw of -90.
  GetObject().SetWorldRotation(engine::FromEuler({0, -glm::degrees(radian), 0}));
  ring->scale = engine::Vec2(2 * mUnit->PerceptionRadius().ToFloat());
}

}  // namespace tools
