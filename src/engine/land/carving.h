// Turns models into faces of a surface: trees, rocks and fences that never move cost nothing then, however many there
// are. Their sides are flat, as if folded from paper.
#pragma once
#include "engine/draw/model_data.h"
#include "engine/land/surface.h"

namespace engine {

// The model as it was built, without clips. `tint` multiplies its colours.
void Carve(const ModelData& model, const Mat4& place, Colour tint, Surface& into);

}  // namespace engine
