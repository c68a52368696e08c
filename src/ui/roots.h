// The root objects that widgets are attached to.
#pragma once
#include "engine/scene/object.h"

namespace ui {

struct Roots {
  // The running scene's interface; made when it has none.
  static engine::Object& Scene();
  // The parent of all views of the running scene. Each child lies above the earlier ones of its depth.
  static engine::Object& Popups();
  // Lies above all scenes and stays while they change: boxes that must not be lost, the busy indicator.
  static engine::Object& Overlay();
};

}  // namespace ui
