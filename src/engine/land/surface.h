// Faces under construction, before they become meshes.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace engine {

class Object;

struct Surface {
  std::vector<Vec3> vertices;
  std::vector<Colour> colours;  // of each vertex
  struct Triangle {
    std::array<int, 3> corners;
    Vec3 normal;
  };
  std::vector<Triangle> triangles;

  int Add(Vec3 at, Colour colour) {
    vertices.push_back(at);
    colours.push_back(colour);
    return int(vertices.size()) - 1;
  }
  // `outside`: about where it is seen from. Without a size it is left out.
  void AddTriangle(int a, int b, int c, Vec3 outside);
  void AddQuad(int a, int b, int c, int d, Vec3 outside) {
    AddTriangle(a, b, c, outside);
    AddTriangle(a, c, d, outside);
  }

  // Paints the scene's light onto its faces, the sun in that direction, and spreads them over meshes on children of
  // `parent`: one for each square of that size, so that what a camera does not see is not drawn.
  void Build(Object& parent, Vec3 towardsSun, float square) const;
};

}  // namespace engine
