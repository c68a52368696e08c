/*
 * Keeps a sprite's corners between frames and remakes them only when the drawing is stale or a
 * value they depend on has changed. Colour and the object's place are handed over at each draw, so
 * changing them rebuilds nothing.
 */
#include "engine/draw/sprite2d.h"

#include "engine/scene/type.h"

namespace engine {

COMPONENT(Sprite2D, Visible, (name, colour, mirrorX, mirrorY, scale, size, mode, pivot, unitsPerWorld, material))

void Sprite2D::Draw(SceneView& view) {
  const Shown wanted{name, mirrorX, mirrorY, scale, size, pivot, mode, unitsPerWorld, material.IsPlain()};
  if (mDrawing.Stale() || wanted != mShown) {
    mShown = wanted;
    mDrawing.Clear();
    if (!mShown.plain) mDrawing.Use(&material);
    if (const AtlasSprite* sprite = Sprites::Find(name)) {
      // Pivot 0.5 on a 100 by 60 sprite puts its lower left at -50, -30.
      const Vec2 whole = size.x > 0 ? size : sprite->size, low = -pivot * whole;
      mDrawing.Put(sprite, {low.x, low.y, low.x + whole.x, low.y + whole.y},
                   {.mode = mode, .mirrorX = mirrorX, .mirrorY = mirrorY});
      for (Corner& corner : mDrawing.Corners()) corner.at *= Vec3(scale / unitsPerWorld, 1);
    }
  }
  if (mDrawing.Empty()) return;
  view.Add(*this, mDrawing, GetObject().World(), colour);
}

}  // namespace engine
