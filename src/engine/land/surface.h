// Collects faces, paints the scene's light onto them, and spreads them over meshes: one for each square of the ground,
// so that what a camera does not see is not drawn.
#pragma once
#include <deque>

#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "engine/land/carving.h"

namespace engine {

class Surface {
 public:
  using Corner = Carving::Corner;

  // The meshes become children of `parent`. `square` is the side of a square, in world units.
  Surface(Object& parent, Vec3 towardsSun, float square) : mParent(parent), mSun(towardsSun), mSide(square) {}
  Surface(const Surface&) = delete;

  // Flat faces on their way into a surface. Several lists can be filled at once, each by a thread of its own.
  class Faces {
   public:
    explicit Faces(const Surface& surface) : mSurface(surface) {}
    // Triangles from the first corner to each pair of the others.
    void AddFan(std::span<const Corner> corners, Vec3 normal);

   private:
    friend class Surface;
    struct Part {
      int square;
      std::vector<Vec3> vertices;
      std::vector<PackedColour> colours;
      std::vector<int> triangles;
      std::array<int, 1024> latest{};  // one more than the index of a vertex, by its place
      int Share(Vec3 at, PackedColour colour);
    };
    Part& PartAt(int square);
    const Surface& mSurface;
    std::deque<Part> mParts;  // in the order of their first faces
  };
  void Add(Faces faces) { mFaces.push_back(std::move(faces)); }

  struct Standing {
    const Carving* carving;  // it must live until Finish()
    Vec3 foot;
    float turn, scale;  // degrees about the vertical
    Colour tint;        // multiplies its colours
  };
  void Add(const Standing& model) { mModels.push_back(model); }

  // Makes the meshes from all faces and models. They wait until now, so that each mesh allocates its memory once.
  void Finish();

 private:
  int SquareAt(Vec3 point) const;  // a number made of the square's row and column
  void Put(const Faces::Part& part, Mesh& mesh) const;
  void Put(const Standing& model, Mesh& mesh) const;

  Object& mParent;
  const Light mLight = Light::Current();
  Vec3 mSun;
  float mSide;
  std::vector<Faces> mFaces;
  std::vector<Standing> mModels;
};

}  // namespace engine
