// Draws a ribbon with an arrow head. Its shape comes from strip_geometry.h.
#pragma once
#include "battlefield/paths/strip_geometry.h"
#include "engine/draw/mesh.h"
#include "engine/scene/type.h"

namespace battlefield {

enum class EArrowStripStyle {
  None,
  Green,   // the player is drawing it; its pattern moves
  Yellow,  // finished
  Tutorial
};

class BaseArrowStrip : public engine::Component {
 public:
  PART(engine::Mesh, line, arrow);
  engine::Colour FIELD(greenColour), FIELD(yellowColour), FIELD(tutorialColour);
  float FIELD(startWidth, 1), FIELD(endWidth, 0.5f), FIELD(widthChangePercentage, 0.2f);
  float FIELD(headHeight), FIELD(headWidth);  // see ArrowHeadMesh()
  float FIELD(uvAnimSpeed, 2);                // repeats of the pattern a second

  virtual void FeedPoint(engine::Vec2 mapPos) = 0;
  virtual void Clear() = 0;
  void ChangeStyle(EArrowStripStyle style);  // throws for None

  void Update() override;

 protected:
  // Makes the meshes anew. A line of two units or less is invisible.
  void Rebuild(std::span<const StripSample> samples, engine::Vec3 endDirection);

 private:
  bool mScrolls = false;
};

// A line that follows a finger over the ground.
class DraggableArrowStrip : public BaseArrowStrip {
 public:
  float FIELD(fitError, 0.2f), FIELD(maxLength, INFINITY);

  const DrawnLine& Line() const { return mLine; }
  void FeedPoint(engine::Vec2 mapPos) override;
  void Clear() override;

  void Created() override;

 private:
  DrawnLine mLine;
};

// An arc through the air from shooters to their target.
class ArcArrowStrip : public BaseArrowStrip {
 public:
  float FIELD(arcDegrees, 150);

  const ArcLine& Line() const { return mLine; }
  void FeedPoint(engine::Vec2 mapPos) override;
  void Clear() override;

  void Created() override { mLine.arcRadian = glm::radians(arcDegrees); }

 private:
  ArcLine mLine;
};

}  // namespace battlefield
