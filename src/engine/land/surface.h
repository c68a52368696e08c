// Collects faces, paints the scene's light onto them, and spreads them over meshes: one for each square of the ground,
// so that what a camera does not see is not drawn.
#pragma once
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "engine/land/carving.h"

namespace engine {

class Surface {
 public:
  using Corner = Carving::Corner;

  // The meshes become children of `parent`. `square` is the side of a square, in world units.
  Surface(Object& parent, Vec3 towardsSun, float square) : mParent(parent), mSun(towardsSun), mSquare(square) {}

  // A flat face: triangles from the first corner to each pair of the others.
  void AddFan(std::span<const Corner> corners, Vec3 normal);

  struct Standing {
    const Carving* carving;  // it must live until Finish()
    Vec3 foot;
    float turn, scale;  // degrees about the vertical
    Colour tint;        // multiplies its colours
  };
  void Add(const Standing& model);

  // Adds the faces of all models to the meshes. They wait until now, so that each mesh allocates its memory once.
  void Finish();

 private:
  struct Part {
    Mesh* mesh = nullptr;
    std::array<int, 1024> latest{};  // 1 + index of a vertex, by a hash of its place
    std::vector<Standing> models;
    int Share(Vec3 at, PackedColour colour);
  };
  Part& PartAt(Vec3 point);
  void Put(const Standing& model, Mesh& mesh) const;

  Object& mParent;
  const Light mLight = Light::Current();
  Vec3 mSun;
  float mSquare;
  std::map<int, Part> mParts;  // by row and column
};

}  // namespace engine
