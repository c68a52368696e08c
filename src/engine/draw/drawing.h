// Flat geometry of one widget, sprite or text, in the units and axes of its owner (y up). Built when the owner
// changes, kept, and placed anew on a Canvas every frame.
#pragma once
#include <boost/describe/enum.hpp>
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/atlas.h"

namespace engine {

class Material;

// How a sprite or picture fills its place.
struct Look {
  bool operator==(const Look&) const = default;
  enum class Mode : uint8_t { Plain, Sliced, Tiled };  // stretched; stretched inside its borders; repeated
  enum class Fill : uint8_t { All, Horizontal, Vertical, Radial };

  Colour colour;                       // multiplied in; alpha too
  std::optional<Colour> bottomColour;  // a gradient from `colour` at the top down to this
  Mode mode = Mode::Plain;
  Fill fill = Fill::All;
  float share = 1;       // how much of it is seen, 0 to 1: from the left, from the bottom, clockwise from the top
  bool fromEnd = false;  // from the right, from the top, counter-clockwise
  bool mirrorX = false, mirrorY = false;
  bool additive = false;  // adds light instead of covering
  float grey = 0;         // 1: without colour, as on disabled widgets
};
BOOST_DESCRIBE_ENUM(Look::Mode, Plain, Sliced, Tiled)
BOOST_DESCRIBE_ENUM(Look::Fill, All, Horizontal, Vertical, Radial)

// One corner. Every shape is a list of four corners; triangles repeat their last one.
struct Corner {
  Vec3 at;
  Vec2 uv;
  uint32_t colour;    // red in the lowest byte, alpha not multiplied in
  uint8_t layer = 0;  // of the texture array
  uint8_t additive = 0;
  uint8_t grey = 0;
  uint8_t untinted = 0;  // tints change its alpha alone
};

class Drawing {
 public:
  void Clear();
  bool Empty() const { return mCorners.empty(); }
  // True once the atlas was laid out anew (the window changed its size): build it again. Also true before it was
  // ever built.
  bool Stale() const;

  // A null sprite draws nothing. `place` is where its whole size goes.
  void Put(const AtlasSprite* sprite, Rect place, const Look& look = {});
  // A picture, or what a camera saw (Camera::target); `part` in shares of the picture from its lower left.
  void Put(std::shared_ptr<Texture> texture, Rect place, const Look& look = {}, Rect part = {0, 0, 1, 1});
  // Plain colour.
  void Put(Rect place, const Look& look);

  // Shapes put after this are drawn with a material of the owner's, which must outlive the drawing; null ends it.
  void Use(const Material* material);

  // Above 0 in texts: the pixels per unit at which the letters were drawn. The canvas moves them to whole pixels of the
  // screen, so that they stay sharp.
  float letterPixelsPerUnit = 0;

  // What the canvas reads: runs of corners that share a texture (null: the atlas) and a material.
  struct Run {
    std::shared_ptr<Texture> texture;
    const Material* material = nullptr;
    int end = 0;  // index after its last corner
  };
  const std::vector<Run>& Runs() const { return mRuns; }
  std::vector<Corner>& Corners() { return mCorners; }
  const std::vector<Corner>& Corners() const { return mCorners; }
  // Appends 4 * `shapes` corners with this texture, for callers that fill in the corners themselves.
  std::span<Corner> Add(int shapes, const std::shared_ptr<Texture>& texture = nullptr);

 private:
  void Close(const std::shared_ptr<Texture>& texture);  // gives the new corners this texture and mMaterial
  std::vector<Corner> mCorners;
  std::vector<Run> mRuns;
  const Material* mMaterial = nullptr;
  uint32_t mAtlasRevision = 0;
};

}  // namespace engine
