// A dark veil over the whole screen with a window in it, which highlights the spot where its object stands.
#pragma once
#include "engine/scene/component.h"

namespace ui {

class HighlightMesh : public engine::Component {
 public:
  void BuildMesh(float size);  // of the square window, in interface units
  void Started() override { BuildMesh(130); }
};

}  // namespace ui
