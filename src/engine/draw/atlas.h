// Flat pictures of everything that is seen: sprites drawn from SVG texts into one shared atlas at the size of the
// screen, and textures from picture files or drawn by a camera.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

namespace engine {

struct Bitmap;

// A picture outside the atlas, with a GL texture of its own. Everyone who shows it shares the ownership. The picture is
// lost when the window closes.
class Texture {
 public:
  // From a picture under resources/ by path without extension, read once while somebody holds it. Null when it is
  // missing or damaged: callers keep what they show.
  static std::shared_ptr<Texture> Load(std::string_view path);
  // Loads it and sends it to the graphics card at once, so that the frame that first shows it does not stutter.
  static std::shared_ptr<Texture> Preload(std::string_view path);
  // From the bytes of a PNG, JPEG or SVG file. Null when they are damaged.
  static std::shared_ptr<Texture> FromFile(std::string_view bytes);
  // From rows of red, green, blue, alpha, the top row first; alpha not yet multiplied in.
  static std::shared_ptr<Texture> FromPixels(Bitmap picture);
  // An empty one that a camera draws into (Camera::target).
  static std::shared_ptr<Texture> Target(int width, int height);
  ~Texture();

  Vec2 Size() const { return {float(mWidth), float(mHeight)}; }  // in pixels
  bool IsTarget() const { return mTarget; }
  // The GL texture (a 2D array of one layer); the first call uploads the pixels. `repeated` tiles it over the surface
  // of a mesh.
  unsigned Id(bool repeated = false);

 private:
  Texture() = default;
  void Upload();
  int mWidth = 0, mHeight = 0;
  bool mTarget = false, mRepeated = false;
  unsigned mId = 0;
  int mContext = 0;                     // gl::context of mId
  std::shared_ptr<uint32_t[]> mPixels;  // until uploaded
};

// One drawing by name. Lives as long as the program. (Sprite is the widget that shows one.)
struct AtlasSprite {
  std::string name;
  Vec2 size{0};    // in interface units: width and height of the SVG, or half the pixels of the PNG
  Vec4 border{0};  // left, bottom, right, top: what slicing keeps unstretched, in interface units
  Vec4 margin{0};  // shadows and glows around a widget: part of size and border
};

// Sprites are the files resources/Sprites/**/*.svg, and painted ones (*.png), named by file name without extension:
// names are unique over all folders. The svg element may carry data-border="left bottom right top" for slicing, and
// data-margin, the same way, for the part of it that lies outside a widget's own place. A sprite is drawn into the
// atlas when it is first shown, trimmed to what is visible; places still count the whole size.
struct Sprites {
  // Null for an empty or unknown name, which draws nothing. An unknown name is logged once.
  static const AtlasSprite* Find(std::string_view name);
  static bool Has(std::string_view name);
  static std::vector<std::string> Names();  // sorted

  // Adds or replaces a sprite from code, for shapes made at run time and for tests.
  static const AtlasSprite& Add(std::string name, std::string svg);
};

}  // namespace engine
