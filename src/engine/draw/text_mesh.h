// Text that stands in the world, in its object's x and y: damage numbers, levels, names.
#pragma once
#include "engine/draw/text.h"
#include "engine/draw/visible.h"

namespace engine {

class TextMesh : public Visible {
 public:
  std::string text;
  Font font = Font::Title;
  float size = 1;  // height of a Chinese character in world units
  Colour colour;
  Colour secondColour;  // at the foot of the letters, with `gradient`
  bool gradient = false;
  Colour outline{0, 0, 0, 1};
  float outlineWidth = 0.06f;  // as a share of the size; 0: none
  Align align = Align::Centre;

  Vec2 Size();  // measured, in world units
  void Draw(SceneView& view) override;

 private:
  Text& Current();
  Text mText;
};

}  // namespace engine
