// The shared atlas behind sprites and letters: one texture array, filled as things are first shown and laid out anew
// when the interface changes its scale. Everything works without a GL context; pixels wait until one draws.
#pragma once
#include <span>

#include "engine/draw/atlas.h"

namespace engine {

// Where a picture stands in the atlas.
struct AtlasPlace {
  int layer = 0;
  Rect part;  // texture coordinates; bottom is the picture's lower edge
};

struct Atlas {
  // Pixels with alpha multiplied in, top row first; the next row begins `stride` pixels further on. Edges are repeated
  // outwards, so that neighbours never shine in.
  static AtlasPlace Put(int width, int height, const uint32_t* pixels, int stride);
  static AtlasPlace White();  // a spot of plain white

  // Rises whenever all places given before become invalid.
  static uint32_t Revision();
  static float PixelsPerUnit();
  static void Reset(float pixelsPerUnit);
  // Called between frames: clears the atlas when it has grown full of letters that are no longer shown.
  static void Tidy();

  // Uploads what is new. Needs the GL context.
  static unsigned TextureId();
  static void FreeTexture();

  static constexpr int Size = 2048;  // of a layer, in pixels
};

// A sprite as it stands in the atlas: drawn when first asked for.
struct SpriteImage {
  AtlasPlace place;
  Rect part;  // the part of the sprite that is in the atlas, in interface units from its lower left
};
const SpriteImage& ImageOf(const AtlasSprite& sprite);

// Reads a picture file into red, green, blue, alpha bytes; `scale` enlarges drawings (SVG). Empty when damaged.
struct Bitmap {
  int width = 0, height = 0;
  std::shared_ptr<uint32_t[]> pixels;
  std::span<uint32_t> All() const { return {pixels.get(), size_t(width) * size_t(height)}; }
  void MultiplyAlpha();
};
Bitmap ReadPicture(std::string_view bytes, float scale = 1);

}  // namespace engine
