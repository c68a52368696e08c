/*
 * Sets the light of the scene and paints the sky as a single mesh of coloured corners. Created()
 * writes the light first, then adds dome, sun, clouds and ridges, each nearer to the middle than
 * the one before it. All of them take their colours from ColourAt(), so their edges can melt into
 * the air behind them.
 */
#include "engine/land/sky.h"

#include "engine/land/land.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Sky, Component,
          (top, middle, horizon, glow, sunAt, sunSize, ridges, ridgeHeight, clouds, seed, cloud, cloudsFrom, cloudsUpTo,
           haze, sunlight, skylight, groundlight, hazeFrom, hazeFull))

constexpr float Radius = 100;

// A point of the sky's dome. Both angles are in degrees.
static Vec3 At(float right, float up) {
  // A `right` of 0 looks along z and 90 along x; an `up` of 90 is straight overhead.
  const float a = glm::radians(right), b = glm::radians(up);
  return Vec3(std::sin(a) * std::cos(b), std::sin(b), std::cos(a) * std::cos(b)) * Radius;
}

void Sky::Created() {
  // This light is shared, and a Surface copies it when it is made. What is painted earlier keeps
  // the old light.
  Light& light = Light::Current();
  light.sun = sunlight;
  light.sky = skylight;
  light.ground = groundlight;
  light.haze = haze;
  light.hazeFrom = hazeFrom;
  light.hazeFull = hazeFull;
  Mesh& mesh = GetObject().Add<Mesh>();
  mesh.material.shader = "Mesh/Sky";
  AddDome(mesh);
  if (sunSize > 0) AddSun(mesh);
  AddClouds(mesh);
  AddRidges(mesh);
  mesh.Changed();
}

// The air goes from horizon to middle over the first 18 degrees and on to top at 50, so 34 lies
// halfway between the last two. Below the horizon it keeps the horizon's colour.
Colour Sky::ColourAt(float right, float up) const {
  const Colour air = up < 18 ? Lerp(horizon, middle, std::clamp(up / 18, 0.0f, 1.0f))
                             : Lerp(middle, top, std::min((up - 18) / 32, 1.0f));
  // The remainder takes the short way round: 350 against a sun at -20 is 10 degrees apart, not
  // 370. The glow ends 75 degrees to the side and 32 degrees up.
  const float apart = std::abs(std::remainder(right - sunAt.x, 360.0f));
  const float near = std::max(0.0f, 1 - apart / 75) * std::max(0.0f, 1 - std::max(up, 0.0f) / 32);
  return Lerp(air, glow.WithAlpha(1), near * near * glow.a);
}

void Sky::AddDome(Mesh& mesh) const {
  // Rows are close together near the horizon, where the colours change fastest, and lie on 0, 18
  // and 50, where the blend in ColourAt() bends.
  static constexpr float ups[] = {-90, 0, 2.5f, 6, 11, 18, 30, 50, 90};
  constexpr int around = 36, rows = std::size(ups);
  for (const float up : ups)
    for (int i = 0; i <= around; ++i) {
      const float right = float(i) * 360 / around;
      mesh.vertices.push_back(At(right, up));
      mesh.colours.push_back(ColourAt(right, up));
    }
  for (int row = 0; row + 1 < rows; ++row)
    for (int i = 0; i < around; ++i) {
      // A row has 37 corners, as the last repeats the place of the first; `a` and `b` stand above
      // each other in neighbouring rows.
      const int a = row * (around + 1) + i, b = a + around + 1;
      mesh.triangles.insert(mesh.triangles.end(), {a, a + 1, b + 1, a, b + 1, b});
    }
}

// The sun is a disc in a ring of light.
void Sky::AddSun(Mesh& mesh) const {
  constexpr int around = 28;
  const Colour core = Lerp(glow.WithAlpha(1), Colour(), 0.75f);
  // The ring comes first and a little farther out, so the disc lies before it. It is 4.5 times as
  // wide and fades to the colour of the air at its rim.
  for (const bool disc : {false, true}) {
    const int middle = int(mesh.vertices.size());
    const auto add = [&](float right, float up, float light) {
      mesh.vertices.push_back(At(right, up) * (disc ? 0.99f : 0.995f));
      mesh.colours.push_back(Lerp(ColourAt(right, up), core, light));
    };
    add(sunAt.x, sunAt.y, disc ? 1 : 0.75f);
    for (int i = 0; i < around; ++i) {
      const float angle = float(i) / around * glm::two_pi<float>(), size = sunSize * (disc ? 1 : 4.5f);
      add(sunAt.x + std::cos(angle) * size, sunAt.y + std::sin(angle) * size, disc ? 1 : 0);
      mesh.triangles.insert(mesh.triangles.end(), {middle, middle + 1 + i, middle + 1 + (i + 1) % around});
    }
  }
}

// Clouds look cut from paper: a flat foot and a few round heads.
void Sky::AddClouds(Mesh& mesh) const {
  constexpr int pieces = 9;
  for (int number = 0; number < clouds; ++number) {
    const auto chance = [&](int i) { return Chance(number, i, seed); };
    // Each cloud begins in the first 80 per cent of its own slice: of 6 clouds, number 2 with a
    // chance of 0.5 stands at 2.4 * 60 = 144 degrees.
    const float right = (float(number) + chance(0) * 0.8f) * 360 / float(clouds),
                up = Lerp(cloudsFrom, cloudsUpTo, chance(1)), width = Lerp(2.2f, 5.0f, chance(2));
    // The angle is brought to between -180 and 180 before it is compared, so 340 counts as -20. A
    // cloud that would cover the sun is left out, not moved.
    if (sunSize > 0 && std::abs(right - 360 * std::round(right / 360) - sunAt.x) < width + sunSize * 1.5f) continue;
    const int heads = 3 + int(chance(3) * 2.99f);
    // Neighbours overlap: at the same distance, rounding would decide which of them is seen.
    const float distance = 0.974f + 0.003f * float(number % 3);
    for (int head = 0; head < heads; ++head) {
      // Heads are spread evenly from -1 to 1 and shrink towards the ends: three stand at -0.67, 0
      // and 0.67, the outer ones at 0.73 of the size before chance changes it.
      const float along = (float(head) + 0.5f) / float(heads) * 2 - 1,
                  size = width * 0.42f * (1 - along * along * 0.6f) * Lerp(0.75f, 1.25f, chance(4 + head));
      const int middle = int(mesh.vertices.size());
      const auto add = [&](float x, float y) {
        mesh.vertices.push_back(At(right + x, up + y) * distance);
        // The foot takes 0.45 of the cloud's colour and higher points more, up to all of it at
        // about 0.39 of the width. The cloud's alpha weakens this blend; the mesh itself stays
        // opaque.
        mesh.colours.push_back(
            Lerp(ColourAt(right, up), cloud.WithAlpha(1), std::min(0.45f + y / width * 1.4f, 1.0f) * cloud.a));
      };
      add(along * width, 0);
      for (int i = 0; i <= pieces; ++i) {
        const float angle = float(i) / pieces * glm::pi<float>();
        add(along * width + std::cos(angle) * size * 1.35f, std::sin(angle) * size);
      }
      for (int i = 0; i < pieces; ++i)
        mesh.triangles.insert(mesh.triangles.end(), {middle, middle + 1 + i, middle + 2 + i});
    }
  }
}

// Ridges look cut from paper too, one sheet before the other.
void Sky::AddRidges(Mesh& mesh) const {
  constexpr int around = 240;
  for (int ridge = 0; ridge < ridges; ++ridge) {
    // Later ridges are nearer and lower: with 3 ridges and a height of 4, the factors 0.9, 0.65
    // and 0.4 give 3.6, 2.6 and 1.6 degrees before the noise.
    const float near = float(ridge + 1) / float(ridges), height = ridgeHeight * (1.15f - near * 0.75f);
    for (int i = 0; i <= around; ++i) {
      // The last column takes the noise of the first, so the ring closes without a step.
      const float right = float(i) * 360 / around, along = float(i % around);
      const float up = height * (0.25f + 0.75f * Noise({along / 11, float(ridge) * 9}, seed + 40) +
                                 0.22f * Noise({along / 3, float(ridge) * 9}, seed + 41));
      const Colour colour = Lerp(ColourAt(right, up), haze * Colour{0.92f, 0.95f, 0.98f, 1}, 0.4f + 0.6f * near);
      for (const bool top : {true, false}) {
        mesh.vertices.push_back(At(right, top ? up : -15) * (0.97f - 0.01f * float(ridge)));
        mesh.colours.push_back(top ? colour : Lerp(colour, haze, 0.6f));
      }
      const int next = int(mesh.vertices.size());
      // These triangles already name the two corners that the next column will add, which is why
      // the last column makes none.
      if (i < around) mesh.triangles.insert(mesh.triangles.end(), {next - 2, next - 1, next, next - 1, next, next + 1});
    }
  }
}

}  // namespace engine
