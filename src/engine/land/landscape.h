// A landscape in the scene: its ground, and what is scattered over it, cut and carved once into a few meshes.
// Children of its object stand on the ground: their height counts from there, and nothing is scattered where they are.
#pragma once
#include "engine/land/land.h"
#include "engine/scene/component.h"

namespace engine {

class Landscape : public Component {
 public:
  std::string land;  // a file below resources/Lands/

  // For developers: while true, new landscapes have a child "Ground" and one for each model, with the model's name.
  static inline bool inLayers = false;

  const Land& GetLand() const { return *mLand; }
  float HeightAt(Vec3 point) const;  // of the ground, or the water; points relative to its object

  void Created() override;
  void Update() override;
  // Makes the meshes, unless they exist. The component calls it as soon as there is a window to draw them in.
  void Build();

 private:
  void AddRipples() const;

  std::shared_ptr<const Land> mLand;
  bool mIsBuilt = false;
  std::vector<Vec3> mTaken;  // place and radius of what stands on it
};

}  // namespace engine
