// The root objects that widgets are attached to.
#pragma once
#include "engine/scene/object.h"

namespace ui {

struct Roots {
  // The running scene's interface; made when it has none.
  static engine::Object& Scene();
  // Lies above all scenes and stays while they change: boxes that must not be lost, the busy indicator.
  static engine::Object& Overlay();
};

}  // namespace ui
