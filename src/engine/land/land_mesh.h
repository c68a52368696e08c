// Cuts a land out of its layers: all faces and colours of the ground, and the shadows that layers throw.
#pragma once
#include "engine/land/land.h"
#include "engine/land/surface.h"

namespace engine {

void CutLand(const Land& land, Vec3 towardsSun, Surface& into);

// The height at which a model stands on the ground, or floats on the water, in world units.
float SurfaceAt(const Land& land, Vec2 point);

}  // namespace engine
