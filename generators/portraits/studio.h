// A figure sits for its portrait: one scene, one camera, drawn as in the game.
#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "picture.h"

// Head: face and shoulders. Whole: all of him, without his base plate. Blow: about to strike.
enum class View { Head, Whole, Blow };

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
  engine::Rect Seen(const engine::ModelData::Piece& piece) const;  // its place in the camera's view, in world units
  const engine::ModelData::Piece* FacePiece() const;               // null for wagons
  void Aim(View view);

  engine::Camera& mCamera;
  engine::Model& mModel;
  float mSize = 1;  // of the latest picture, in world units
};
