// The light and the air of a scene. The sun stands at the viewer's upper left, whatever way a camera looks.
#pragma once
#include "engine/base/maths.h"

namespace engine {

struct Light {
  Vec3 towardsSun{-0.5f, 0.85f, -0.45f};  // to the right, up, away from the viewer
  Colour sun{1.0f, 0.95f, 0.82f};
  Colour sky{0.62f, 0.70f, 0.84f};     // on faces turned away from the sun: from above
  Colour ground{0.52f, 0.43f, 0.38f};  // and from below

  Colour haze{0.78f, 0.87f, 0.94f};  // what distance fades to
  float hazeFrom = 140, hazeFull = 600;

  // The light on a face with this normal, with the sun in the direction `towards`. Figures are lit in the same way.
  Colour On(Vec3 normal, Vec3 towards) const {
    const float share = glm::dot(normal, towards) * 0.5f + 0.5f, direct = share * share * 0.85f;
    const Colour around = Lerp(ground, sky, normal.y * 0.5f + 0.5f);
    return {sun.r * direct + around.r * 0.62f, sun.g * direct + around.g * 0.62f, sun.b * direct + around.b * 0.62f, 1};
  }

  // The light of the running scene. A scene sets what differs from the defaults when it is built.
  static Light& Current() {
    static Light light;
    return light;
  }
};

}  // namespace engine
