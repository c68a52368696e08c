// A surface built in code: strips, grids, grounds.
#pragma once
#include "engine/draw/material.h"
#include "engine/draw/shape.h"
#include "engine/draw/visible.h"

namespace engine {

// A colour in the four bytes that the graphics card takes.
struct PackedColour {
  PackedColour(const Colour& colour = {}) : bytes(Pack(colour)) {}
  bool operator==(const PackedColour&) const = default;
  uint8_t Alpha() const { return uint8_t(bytes >> 24); }
  uint32_t bytes;
};

class Mesh : public Visible {
 public:
  ~Mesh() override;

  // In the object's space. Texture points and colours may be fewer than vertices: the rest counts as 0 and white. Both
  // sides of a triangle are seen.
  std::vector<Vec3> vertices;
  std::vector<Vec2> uvs;
  std::vector<PackedColour> colours;
  std::vector<int> triangles;                      // three indices each
  void Changed() { mStale = mUnmeasured = true; }  // after every change of these
  void Clear();

  Material material;

  void Draw(SceneView& view) override;
  void DrawNow(bool inDepth) const;  // into the view of the running camera

 private:
  void Measure() const;  // after changes
  bool Seen(const SceneView& view) const;
  bool IsSolid() const;  // hides what stands behind it
  void Upload() const;
  size_t ColoursAt() const { return mSent * sizeof(Vec3); }  // bytes into the vertex buffer
  size_t UvsAt() const { return ColoursAt() + mSent * sizeof(PackedColour); }

  mutable bool mStale = true, mUnmeasured = true;
  mutable bool mClear = false;  // some colour lets light through
  mutable Vec3 mMiddle{0};
  mutable float mRadius = 0;  // of a ball around mMiddle that holds all vertices
  bool mDrawnSolid = false;
  mutable size_t mSent = 0;  // vertices on the graphics card
  mutable bool mSentUvs = false;
  mutable int mCount = 0, mContext = 0;
  mutable unsigned mVertices = 0, mIndices = 0;
};

}  // namespace engine
