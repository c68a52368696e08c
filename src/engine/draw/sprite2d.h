// A sprite that stands in the world, in its object's x and y.
#pragma once
#include "engine/draw/material.h"
#include "engine/draw/visible.h"

namespace engine {

class Sprite2D : public Visible {
 public:
  std::string name;  // of the atlas; empty or unknown: nothing is seen
  Colour colour;
  bool mirrorX = false, mirrorY = false;
  Vec2 scale{1};  // its own, apart from the object's
  Vec2 size{0};   // of sliced and tiled ones, in the sprite's units; 0: the sprite's own
  Look::Mode mode = Look::Mode::Plain;
  Vec2 pivot{0.5f, 0.5f};    // the point of it at the object's place, in shares from the lower left
  float unitsPerWorld = 50;  // sprite units in a world unit
  Material material;         // "Sprite/Outline", "Sprite/Flat" or plain

  void Draw(SceneView& view) override;

 private:
  struct Shown {
    bool operator==(const Shown&) const = default;
    std::string name;
    bool mirrorX = false, mirrorY = false;
    Vec2 scale{0}, size{0}, pivot{0};
    Look::Mode mode = Look::Mode::Plain;
    float unitsPerWorld = 0;
    bool plain = true;  // then it is drawn in one call with others
  };
  Shown mShown;
  Drawing mDrawing;
};

}  // namespace engine
