// For an animated world sprite (Sprite2D and Animator) below a widget, where the engine draws it among the widgets.
#pragma once
#include "engine/scene/type.h"

namespace ui {

class SpriteWidgetAdapter : public engine::Component {
 public:
  bool FIELD(updatePosition, true);  // keeps z equal to y, so that a sprite lower on the screen is nearer

  void PlayAnimation(const std::string& anim);  // logs a warning for an unknown clip
  void StopAnimation();                         // the sprite keeps its current frame

  void Update() override;
};

}  // namespace ui
