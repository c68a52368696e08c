// A figure sits for its portrait: one scene, one camera, drawn as in the game.
#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "picture.h"

// Head: face and shoulders. Whole: all of him, without his base plate. Blow: about to strike. Speaker: all people in
// one scale, whatever they wear and carry, and standing on the picture's lower edge.
enum class View { Head, Whole, Blow, Speaker };

class Studio {
 public:
  static constexpr int Size = 768;  // side of each picture, in pixels

  Studio();  // throws without OpenGL
  ~Studio();

  // Chooses the next figure: a file of resources/Models, the palette of a side, the colour of the trim.
  void Seat(const std::string& model, const std::string& palette, engine::Colour trim);
  Picture Paint(View view);
  // Where the face stands in the picture painted last: middle and radius as shares of its side, from the upper left.
  std::pair<engine::Vec2, engine::Vec2> Face() const;

 private:
  engine::Rect Seen(const engine::ModelData::Piece& piece) const;   // its place in the camera's view, in world units
  const engine::ModelData::Piece* PieceOf(const char* bone) const;  // the first one; null for wagons without a "head"
  // What the picture shows, in world units: its middle and its side.
  struct Frame {
    engine::Vec2 middle;
    float size;
  };
  Frame FrameFor(View view) const;
  void Aim(View view);

  engine::Camera& mCamera;
  engine::Model& mModel;
  float mStature = 0;  // the sitter's height, in world units
  float mSize = 1;     // of the latest picture, in world units
};
