// Turns models into faces for a surface: trees, rocks and fences that never move cost nothing then, however many there
// are. Their sides are flat, as if folded from paper.
#pragma once
#include "engine/draw/model_data.h"

namespace engine {

// A model as it was built, without clips, in its own space and at its own size.
struct Carving {
  struct Corner {
    Vec3 at;
    Colour colour;
  };
  struct Face {
    Vec3 normal;
    int end;  // of its corners, which follow those of the face before it
  };
  std::vector<Corner> corners;
  std::vector<Face> faces;
  std::vector<int> triangles;  // three corners each
  float reach = 0;             // radius around its middle, over the ground
};

// Carves each model once for all sizes that look alike: a wood has thousands of trees, and a dozen shapes.
class Carvings {
 public:
  // The carving of a model for this scale: the larger it is, the more sides round pieces get. The reference is valid as
  // long as this object lives.
  const Carving& Of(const ModelData& model, float scale);

 private:
  struct Known {
    std::vector<Mat4> places;         // of its pieces
    std::vector<float> limits;        // the scales at which one of them changes its shape, in order
    std::map<int, Carving> carvings;  // by the number of limits below the scale
  };
  std::map<const ModelData*, Known> mKnown;
};

}  // namespace engine
