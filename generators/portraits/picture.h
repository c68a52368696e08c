// Flat pictures and what a painter does to them after the figure was drawn.
#pragma once
#include <filesystem>
#include <vector>

#include "engine/base/maths.h"

// Square; colours with their alpha multiplied in, the top row first.
struct Picture {
  explicit Picture(int size) : size(size), pixels(size_t(size) * size_t(size) * 4) {}
  uint8_t* Pixel(int x, int y) { return &pixels[(size_t(y) * size_t(size) + size_t(x)) * 4]; }
  const uint8_t* Pixel(int x, int y) const { return const_cast<Picture*>(this)->Pixel(x, y); }
  float Alpha(int x, int y) const { return float(Pixel(x, y)[3]) / 255; }
  engine::Vec4 At(int x, int y) const {
    const uint8_t* pixel = Pixel(x, y);
    return engine::Vec4(pixel[0], pixel[1], pixel[2], pixel[3]) / 255.0f;
  }
  void Set(int x, int y, engine::Vec4 colour) {
    for (int i = 0; i < 4; ++i) Pixel(x, y)[i] = uint8_t(std::clamp(colour[i], 0.0f, 1.0f) * 255 + 0.5f);
  }

  int size;
  std::vector<uint8_t> pixels;  // red, green, blue, alpha
};

Picture Shrunk(const Picture& picture, int times);
// Light from behind, at the upper right edge of everything.
void AddRimLight(Picture& picture);
// A dark line around the figure, as wide as that share of the picture.
void AddOutline(Picture& picture, float width);
// A framed plate of that colour behind the figure, which is cut off at its frame.
void PutOnPlate(Picture& picture, engine::Colour colour);
// Only what lies in the ellipse, softly ended. Its measures are shares of the picture, from the upper left.
void KeepEllipse(Picture& picture, engine::Vec2 middle, engine::Vec2 radius);
// Saves the picture as a PNG file, unless the file already holds it.
void Save(const Picture& picture, const std::filesystem::path& file);
