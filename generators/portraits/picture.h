// Pictures, and the effects that are added after the figure was drawn.
#pragma once
#include <filesystem>
#include <vector>

#include "engine/base/maths.h"

// A square picture with premultiplied alpha, the top row first.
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
// Adds light from behind at the upper right edges of the figure.
void AddRimLight(Picture& picture);
// Adds a dark line around the figure. `width` is a share of the picture's side.
void AddOutline(Picture& picture, float width);
// Puts a framed plate of this colour behind the figure, and cuts the figure off at the frame.
void PutOnPlate(Picture& picture, engine::Colour colour);
// Makes everything outside the ellipse transparent, with a soft edge. `middle` (from the upper left) and `radius` are
// shares of the picture's side.
void KeepEllipse(Picture& picture, engine::Vec2 middle, engine::Vec2 radius);
// Saves the picture as a PNG file, unless the file already holds it.
void Save(const Picture& picture, const std::filesystem::path& file);
