/*
 * Draws a flat, faded ring and plays its entry and exit. BuildMesh needs only a radius, while
 * Forward and Reverse share two paused tweens that Init makes on first use. The tweens run side by
 * side, one for size and one for opacity.
 */
#include "battlefield/preparation/markers/attack_area_circle.h"

namespace battlefield {

COMPONENT(battlefield::RangedUnitsAttackAreaCircle, engine::Component)

void RangedUnitsAttackAreaCircle::BuildMesh(float radius) {
  constexpr int Steps = 360;
  constexpr float Edge = 0.2f, Band = 4;  // it fades over these lengths outwards and inwards
  const float radii[] = {radius, radius - Edge, radius - Edge - Band};
  engine::Mesh& mesh = *Get<engine::Mesh>();
  mesh.Clear();
  for (int ring = 0; ring < 3; ++ring) {
    for (int degree = 0; degree < Steps; ++degree) {
      const float angle = glm::radians(float(degree));
      // Opacity grows with the angle from +X. With a cutoff of 30 it is 0 up to 60 degrees, 0.3 at
      // 105 and 0.8 at 180. The cutoff must stay below 180, or the division fails.
      const float alpha = (float(std::min(degree, Steps - degree)) - cutoff) / (180 - cutoff) - 0.2f;
      mesh.vertices.push_back(radii[ring] * engine::Vec3(std::cos(angle), 0, std::sin(angle)));
      mesh.colours.push_back(engine::Colour{1, 1, 1, ring == 1 ? std::max(alpha, 0.0f) : 0});
    }
  }
  for (int i = 0; i < 2 * Steps; ++i) {
    // Wraps within a ring, so that 359 is followed by 0 and 719 by 360; this closes the seam.
    const int next = i / Steps * Steps + (i + 1) % Steps;
    mesh.triangles.insert(mesh.triangles.end(), {next, i, next + Steps, i + Steps, next + Steps, i});
  }
}

void RangedUnitsAttackAreaCircle::Init() {
  // A second setup could take a half-grown scale for the full size.
  if (mGrow) return;
  constexpr engine::Colour Yellow = {1, 0.92f, 0.016f, 1};
  const auto tint = [this](engine::Colour colour) { Get<engine::Mesh>()->material.SetColour(colour); };
  mGrow = engine::ScaleTo(GetObject(), GetObject().Scale(), 0.35f).From(engine::Vec3(0.5f));
  mGrow.Eased(engine::Ease::OutBack).OnRewound({this, [this] { Show(false); }}).Paused();
  mFade = engine::CountTo(this, Yellow.WithAlpha(0), Yellow, 0.35f, tint).Eased(engine::Ease::OutQuint).Paused();
  tint(Yellow.WithAlpha(0));
}

void RangedUnitsAttackAreaCircle::Forward() {
  Init();
  Show(true);
  mGrow.Forward();
  mFade.Forward();
}

void RangedUnitsAttackAreaCircle::Reverse(bool animation) {
  Init();
  if (animation && mGrow.Share() > 0) {
    mGrow.Backward();
    mFade.Backward();
    return;
  }
  mFade.Rewind();
  mGrow.Rewind();
  Show(false);
}

}  // namespace battlefield
