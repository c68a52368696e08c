// The air of a scene: a painted sky all around, the light, and the haze that distance fades to. It comes before the
// landscape in its template, which is painted in this light.
#pragma once
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"

namespace engine {

class Sky : public Component {
 public:
  Colour top{0.36f, 0.60f, 0.82f}, middle{0.66f, 0.82f, 0.90f};
  Colour horizon{0.90f, 0.92f, 0.88f};  // where it meets the land
  Colour glow{1, 0.86f, 0.6f, 0};       // around the sun; its alpha is its strength
  Vec2 sunAt{-20, 5};                   // degrees to the right of z, and up
  float sunSize = 0;                    // degrees; 0: it is not seen itself
  int ridges = 0;                       // rows of far hills, each paler than the one before it
  float ridgeHeight = 4;                // degrees, of the farthest
  int clouds = 0, seed = 1;
  Colour cloud{1, 0.98f, 0.94f, 1};
  float cloudsFrom = 6, cloudsUpTo = 30;  // degrees above the horizon

  // See Light.
  Colour haze = Light().haze, sunlight = Light().sun, skylight = Light().sky, groundlight = Light().ground;
  float hazeFrom = 140, hazeFull = 600;

  void Created() override;

 private:
  Colour ColourAt(float right, float up) const;  // of the air, in degrees
  void AddDome(Mesh& mesh) const;
  void AddSun(Mesh& mesh) const;
  void AddClouds(Mesh& mesh) const;
  void AddRidges(Mesh& mesh) const;
};

}  // namespace engine
