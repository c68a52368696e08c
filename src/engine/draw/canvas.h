// Collects the flat drawings of a frame, and draws them in their order, clipped, tinted and packed into few draw calls.
// The interface has one (Renderer::drawInterface hands it out each frame); cameras use their own for world sprites.
#pragma once
#include <functional>
#include <vector>

#include "engine/draw/drawing.h"

namespace engine {

class Canvas {
 public:
  // How one drawing is shown.
  struct Placement {
    int64_t order = 0;  // higher is drawn later, above; equal ones in the order they were added
    Colour tint;        // multiplied in; alpha too
    float grey = 0;     // 1: without colour
  };
  // Copies the corners, moved by `world`: the drawing may change afterwards. What lies outside the clip is left out.
  void Add(const Drawing& drawing, const Mat4& world, const Placement& placement);
  void Add(const Drawing& drawing, const Mat4& world) { Add(drawing, world, Placement()); }
  // Draws something else at its place in the order, by own GL calls: figures among widgets.
  void Add(std::function<void()> draw, int64_t order);

  // Only what lies inside `rect` (in the space of `world`) is drawn, until the matching PopClip. Clips nest: the
  // inner one never shows more than the outer. A rotated `world` clips to its upright bounds.
  void PushClip(const Mat4& world, Rect rect);
  void PopClip();
  // Whether any part of `rect` lies inside the present clip. Lists skip the rows that don't.
  bool Sees(const Mat4& world, Rect rect) const;

  // For the renderer. With `inDepth`, objects that stand in front hide the drawings.
  void Clear();
  void Draw(bool inDepth);
  // For views straight from the front: the world point at the middle of the screen and the pixels in a world unit.
  // Letters are then moved to whole pixels.
  void SetGrid(Vec2 middle, float pixelsPerUnit) {
    mGridMiddle = middle;
    mGridPixels = pixelsPerUnit;
  }

 private:
  struct Item {
    int64_t order;
    int first, end;  // corners
    int texture;     // index into mTextures; -1: the atlas
    const Material* material;
    int hook;  // index into mHooks, or -1
  };
  Mat4 Snapped(const Mat4& world, float letterPixelsPerUnit) const;
  void AddClipped(const Corner* corners);
  void AddItem(Item item);
  void Sort();

  std::vector<Item> mItems;
  std::vector<Corner> mCorners, mSorted;
  std::vector<std::shared_ptr<Texture>> mTextures;
  std::vector<std::function<void()>> mHooks;
  std::vector<Rect> mClips;
  Vec2 mGridMiddle{0};
  float mGridPixels = 0;
};

}  // namespace engine
