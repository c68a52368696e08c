#pragma once
#include "battlefield/effects/effect_layer.h"
#include "engine/draw/visible.h"

namespace battlefield {

// Draws one thing of a layer. Its place, way and turn are in world space here. Flat shapes go into `flat` and solids
// among the view's figures, so all effects together add no draw call to those of sprites and figures.
void DrawEffectThing(const EffectLayer& layer, const EffectThing& thing, engine::SceneView& view,
                     engine::Drawing& flat);

}  // namespace battlefield
