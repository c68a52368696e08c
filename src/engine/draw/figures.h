// Draws the solids of all figures in a view (rounded boxes, cylinders, bows), thousands of them in a few draw calls.
#pragma once
#include <array>

#include "engine/draw/gl.h"

namespace engine {

// Round: cylinders, capsules, cones, discs, balls. Tube: the same, smooth when bent.
enum class Solid : uint8_t { Box, Round, Tube };

struct SolidInstance {
  Vec4 rows[3];  // from the solid's space to the world
  Vec3 halfSize{0.5f};
  float radius = 0;  // of its edges
  float top = 1;     // width at the top as a share of that at the foot
  float bend = 0;    // radians over its whole height, towards x
  float grown = 0;   // enlarged by so much in every direction, for outlines
  float shine = 0;
  uint32_t colour = 0xFFFFFFFF;
  uint32_t glow = 0;  // mixed over the colour by its alpha; an outline's colour
};

class FigureBatch {
 public:
  // Lined: solid, with one outline around all lined pieces. Callers add these once more, grown, as Outline.
  enum class Pass : uint8_t { Solid, Fading, Lined, Outline };
  static constexpr int Details = 3;  // levels of detail; 0: far away

  void Add(Solid solid, int detail, Pass pass, const SolidInstance& instance) {
    mLists[size_t(pass)][size_t(solid)][size_t(detail)].push_back(instance);
  }
  void Clear();
  bool Empty() const;
  // Draws everything added since Clear into the view set by Shaders::SetView.
  void Draw();

  static void Free();  // frees the shapes, before the GL context goes

 private:
  std::array<std::array<std::array<std::vector<SolidInstance>, Details>, 3>, 4> mLists;
};

}  // namespace engine
