// Moves its object along way points that a template gives: where figures patrol, how a hand shows a drag.
//
//   { "type": "Route", "points": [[10, 0, 4], [22, 0, 9]], "speed": 3, "turn": true }
#pragma once
#include "engine/scene/component.h"
#include "engine/scene/tween.h"

namespace engine {

class Route : public Component {
 public:
  std::vector<Vec3> points;  // relative to the parent; the way begins where the template puts the object
  float time = 1;            // seconds
  float speed = 0;           // units a second; above 0 it holds instead of `time`
  float delay = 0;
  Easing ease;
  int passes = 1;  // -1: endless
  bool turn = false;
  bool autoStart = false;
  Handlers<> finished;

  // Moves the object from the beginning of the way, after the delay. The tween can be waited for, paused and asked.
  Tween Restart();
  void Pause() { mTween.Pause(); }

  void Created() override { mStart = GetObject().Position(); }
  void Started() override;

 private:
  Vec3 mStart{0};
  Tween mTween;
};

}  // namespace engine
