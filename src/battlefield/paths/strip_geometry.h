// The geometry of drawn paths: a line that follows a finger, an arc through the air, and the meshes of ribbon and arrow
// head that show either. Input points are map positions; (x, y) lies at (x, 0, y).
#pragma once
#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/maths.h"

namespace battlefield {

struct StripSample {
  engine::Vec3 point;
  engine::Vec3 normal;  // horizontal, of length 1, to the left of the line
  float length;         // along the line from its start
};

// Smooths points into a chain of cubic Bezier curves as they come. A new point changes only the last curve.
class DrawnLine {
 public:
  using Curve = std::array<engine::Vec2, 4>;
  static constexpr float PointSpacing = 1;

  float error = 0.2f;          // how far a curve may lie from a point
  float maxLength = INFINITY;  // a longer line takes no more points

  // Adds points at even spacing on the way to `point`. Returns false when the curves have not changed.
  bool FeedPoint(engine::Vec2 point);
  void Clear();

  const std::vector<Curve>& Curves() const { return mCurves; }
  const std::vector<StripSample>& Samples() const { return mSamples; }  // ten for each curve, and the end
  float TotalLength() const { return mSamples.empty() ? 0 : mSamples.back().length; }
  // Returns a point about every two units of length, both ends included; only the start for a shorter line.
  std::vector<engine::Vec2> EvenPoints() const;

 private:
  void Extend(engine::Vec2 point);
  void SampleFrom(size_t firstCurve);

  std::vector<engine::Vec2> mTail;  // the points of the last curve
  std::vector<Curve> mCurves;
  std::vector<StripSample> mSamples;
};

// An upright arc of a circle from the first point to the latest. It stops short of the end, so the target stays
// visible.
class ArcLine {
 public:
  float arcRadian = 2.6179938f;  // the angle of the whole arc
  int segmentNum = 30;
  float arrowHeight = 5;  // the length that is left out at the end

  void FeedPoint(engine::Vec2 point);
  void Clear();

  const std::vector<StripSample>& Samples() const { return mSamples; }  // none for a span below arrowHeight
  float TotalLength() const { return mSamples.empty() ? 0 : mSamples.back().length; }
  engine::Vec3 EndDirection() const { return glm::normalize(mEnd - mSamples.back().point); }

 private:
  std::optional<engine::Vec3> mStart;
  engine::Vec3 mEnd{0};
  std::vector<StripSample> mSamples;
};

struct StripMesh {
  std::vector<engine::Vec3> vertices;
  std::vector<engine::Vec2> uvs;
  std::vector<engine::Colour> colours;
  std::vector<int> triangles;
};

struct RibbonWidth {
  float start = 1, end = 0.5f;
  float changeShare = 0.2f;  // the share of the length over which `start` changes to `end`
};

// Makes a ribbon with a left and a right vertex for each sample. It fades in at the start, and out where the arrow head
// begins.
StripMesh RibbonMesh(std::span<const StripSample> samples, RibbonWidth width);
// Makes the arrow head. It lies over the last `height` units of a ribbon that ends in the vertices `left` and `right`,
// and is `width` wider on either side.
StripMesh ArrowHeadMesh(engine::Vec3 left, engine::Vec3 right, engine::Vec3 direction, float height, float width);

}  // namespace battlefield
