// Letters that lie on those of another text cannot be read.
#pragma once
#include "engine/scene/object.h"

namespace ui {

// Fails for each two texts below an object that touch, unless something between them hides the lower one. Texts that a
// table puts side by side may.
void CheckTextsApart(const engine::Object& object);

}  // namespace ui
