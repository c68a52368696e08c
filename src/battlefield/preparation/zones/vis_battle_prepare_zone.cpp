/*
 * Ties a zone of cells to a sprite of the same size, whose alpha pulses until Deinit().
 */
#include "battlefield/preparation/zones/vis_battle_prepare_zone.h"

#include "battle/map/map_helper.h"

namespace battlefield {

COMPONENT(battlefield::VisBattlePrepareZone, engine::Component)

void VisBattlePrepareZone::Init(battle::FVector2 bottomLeft, int width, int height) {
  // A second Init() thus replaces the zone and ends the old pulse, which would write to the same
  // alpha.
  Deinit();
  mZone.emplace(battle::CellRange(battle::MapHelper::MapToCellCoord(bottomLeft), width, height));
  GetObject().SetWorldPosition(battle::MapHelper::MapToWorld(bottomLeft));
  sprite->size = engine::Vec2(width, height) * sprite->unitsPerWorld;

  const auto fade = [this](float from, float to) {
    return engine::CountTo(this, from, to, 1.5f, [this](float alpha) { sprite->colour.a = alpha; })
        .Eased(engine::Ease::InQuad);
  };
  // From 1 to 0.2 and back, so a round ends at the alpha with which the next begins.
  mPulse = engine::Sequence(this).Append(fade(1, 0.2f)).Append(fade(0.2f, 1)).Loop(-1);
}

void VisBattlePrepareZone::Deinit() {
  mZone.reset();
  mPulse.Kill();
}

}  // namespace battlefield
