// Widgets that show pictures: sprites of the atlas by name, and textures by path or from a camera.
#pragma once
#include "engine/draw/camera.h"
#include "engine/widgets/widget.h"

namespace engine {

// A drawing of the atlas. An empty or unknown name draws nothing. Without a size of its own it has the drawing's.
class Sprite : public Widget {
 public:
  std::string name;
  Look::Mode mode = Look::Mode::Sliced;  // drawings without borders are stretched
  Look::Fill fill = Look::Fill::All;
  float share = 1;       // how much of it is seen, along `fill`
  bool fromEnd = false;  // fills from the right, from the top, counter-clockwise
  bool grows = false;    // a smaller share is a shorter sprite, not a cut one: round ends stay round
  bool mirrorX = false, mirrorY = false;
  bool additive = false;               // adds light: glows
  std::optional<Colour> bottomColour;  // with it, a gradient from white at the top, times `colour`

  const Drawing* Shape() override;

 protected:
  Vec2 Needed() override;

 private:
  std::string mName;  // as it was drawn
  Look mLook;
  Rect mPlace;
  Drawing mDrawing;
};

// Shows a texture. When the object has only a width or only a height, the other follows from the picture's shape.
class Picture : public Widget {
 public:
  enum class Fit {
    Stretch,  // fills its size
    Inside,   // whole, in the middle of its size
    Cover     // fills its size, cut at two sides
  };
  BOOST_DESCRIBE_NESTED_ENUM(Fit, Stretch, Inside, Cover)

  Fit fit = Fit::Stretch;
  std::string path;                  // for templates: as for SetPath(), but the file is read when it is first shown
  std::shared_ptr<Texture> texture;  // null draws nothing
  PartRef<Camera> camera;            // shows what it draws into its target, instead of the texture

  // Shows a picture of the resources, by path without extension. Returns false, and keeps the old picture, when it is
  // missing.
  bool SetPath(const std::string& file);

  const Drawing* Shape() override;

 protected:
  Vec2 Needed() override;

 private:
  std::shared_ptr<Texture> Seen();

  std::shared_ptr<Texture> mDrawn;
  Rect mPlace;
  Fit mFit = Fit::Stretch;
  Drawing mDrawing;
};

}  // namespace engine
