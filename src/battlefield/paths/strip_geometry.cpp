#include "battlefield/paths/strip_geometry.h"

#include <algorithm>
#include <numbers>

#include "core/fit_curves.h"

namespace battlefield {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int SamplesPerCurve = 10;

Vec3 OnGround(Vec2 point) { return {point.x, 0, point.y}; }
Vec3 LeftOf(Vec2 direction) { return {-direction.y, 0, direction.x}; }

Vec2 CurvePoint(const DrawnLine::Curve& curve, float t) {
  const float s = 1 - t;
  return s * s * s * curve[0] + 3 * s * s * t * curve[1] + 3 * s * t * t * curve[2] + t * t * t * curve[3];
}

// Where the finger has turned on the spot, a curve has no direction of its own.
Vec2 CurveTangent(const DrawnLine::Curve& curve, float t) {
  const float s = 1 - t;
  const Vec2 slope = s * s * (curve[1] - curve[0]) + 2 * s * t * (curve[2] - curve[1]) + t * t * (curve[3] - curve[2]);
  for (const Vec2 way : {slope, curve[3] - curve[0]})
    if (glm::length(way) > 1e-5f) return glm::normalize(way);
  return {1, 0};
}

void AddSample(std::vector<StripSample>& samples, Vec3 point, Vec3 normal) {
  const float length = samples.empty() ? 0 : samples.back().length + glm::distance(samples.back().point, point);
  samples.push_back({point, normal, length});
}

}  // namespace

bool DrawnLine::FeedPoint(Vec2 point) {
  if (TotalLength() > maxLength) return false;
  if (mTail.empty()) {
    mTail.push_back(point);
    return false;
  }
  const Vec2 from = mTail.back();
  const int steps = int(std::min(glm::distance(from, point), maxLength + PointSpacing) / PointSpacing);
  if (steps == 0) return false;
  const size_t firstChanged = mCurves.empty() ? 0 : mCurves.size() - 1;
  const Vec2 stride = glm::normalize(point - from) * PointSpacing;
  for (int step = 1; step <= steps; ++step) Extend(from + stride * float(step));
  SampleFrom(firstChanged);
  return true;
}

void DrawnLine::Extend(Vec2 point) {
  mTail.push_back(point);
  if (!mCurves.empty()) mCurves.pop_back();
  std::optional<Vec2> startTangent;
  if (!mCurves.empty()) startTangent = CurveTangent(mCurves.back(), 1);
  const std::vector<Vec2> controls = core::FitCurves::FitCurve(mTail, error * error, startTangent);
  for (size_t i = 0; i < controls.size(); i += 3)
    mCurves.push_back({i == 0 ? mTail.front() : controls[i - 1], controls[i], controls[i + 1], controls[i + 2]});
  if (controls.size() == 3) return;
  // Curves meet in one of the points, and all but the last stay as they are now.
  const auto joint = std::find(mTail.rbegin() + 1, mTail.rend(), mCurves.back()[0]);
  if (joint != mTail.rend()) mTail.erase(mTail.begin(), joint.base() - 1);
}

void DrawnLine::SampleFrom(size_t firstCurve) {
  mSamples.resize(firstCurve * SamplesPerCurve);
  for (size_t index = firstCurve; index < mCurves.size(); ++index) {
    const int count = index + 1 == mCurves.size() ? SamplesPerCurve + 1 : SamplesPerCurve;
    for (int i = 0; i < count; ++i) {
      const float t = float(i) / SamplesPerCurve;
      AddSample(mSamples, OnGround(CurvePoint(mCurves[index], t)), LeftOf(CurveTangent(mCurves[index], t)));
    }
  }
}

void DrawnLine::Clear() {
  mTail.clear();
  mCurves.clear();
  mSamples.clear();
}

std::vector<Vec2> DrawnLine::EvenPoints() const {
  constexpr int FineSteps = 128;  // a curve
  if (mCurves.empty()) return {};
  std::vector<StripSample> fine;
  AddSample(fine, OnGround(mCurves.front()[0]), {});
  for (const Curve& curve : mCurves)
    for (int i = 1; i <= FineSteps; ++i) AddSample(fine, OnGround(CurvePoint(curve, float(i) / FineSteps)), {});

  const int count = int(fine.back().length * 0.5f);
  std::vector<Vec2> points = {mCurves.front()[0]};
  for (int i = 1; i <= count; ++i) {
    const float length = fine.back().length * (float(i) / float(count));
    const auto after = std::ranges::lower_bound(fine, length, {}, &StripSample::length);
    const StripSample& before = after[-1];
    const Vec3 point =
        engine::Lerp(before.point, after->point, (length - before.length) / (after->length - before.length));
    points.emplace_back(point.x, point.z);
  }
  return points;
}

void ArcLine::FeedPoint(Vec2 point) {
  constexpr float Pi = std::numbers::pi_v<float>;
  if (!mStart) mStart = OnGround(point);
  mEnd = OnGround(point);
  mSamples.clear();
  const float chord = glm::distance(*mStart, mEnd);
  if (chord < std::max(arrowHeight, 1e-5f)) return;

  const Vec3 along = (mEnd - *mStart) / chord;
  const float radius = chord / (2 * std::sin(arcRadian / 2));
  const Vec3 centre = (*mStart + mEnd) / 2.0f - Vec3(0, radius * std::cos(arcRadian / 2), 0);
  const float first = (Pi + arcRadian) / 2;
  const float last = (Pi - arcRadian) / 2 + std::asin(std::min(arrowHeight / radius, 1.0f));
  const Vec3 normal = LeftOf({along.x, along.z});
  AddSample(mSamples, *mStart, normal);
  for (int i = 1; i <= segmentNum; ++i) {
    const float angle = engine::Lerp(first, last, float(i) / float(segmentNum));
    AddSample(mSamples, centre + radius * (along * std::cos(angle) + Vec3(0, std::sin(angle), 0)), normal);
  }
}

void ArcLine::Clear() {
  mStart.reset();
  mSamples.clear();
}

StripMesh RibbonMesh(std::span<const StripSample> samples, RibbonWidth width) {
  constexpr float RepeatsPerUnit = 0.15f;  // of the texture
  StripMesh mesh;
  if (samples.size() < 2) return mesh;
  const float total = samples.back().length;
  for (const StripSample& sample : samples) {
    const float along = sample.length;
    const float changed = along < total * width.changeShare ? along / (total * width.changeShare) : 1;
    const Vec3 toLeft = sample.normal * engine::Lerp(width.start, width.end, std::sqrt(changed)) / 2.0f;
    const float alpha = std::clamp(along < 2 ? along / 2 : (total - along - 5) / 5, 0.0f, 1.0f);
    mesh.vertices.insert(mesh.vertices.end(), {sample.point + toLeft, sample.point - toLeft});
    mesh.uvs.insert(mesh.uvs.end(), {Vec2(0, along * RepeatsPerUnit), Vec2(1, along * RepeatsPerUnit)});
    mesh.colours.insert(mesh.colours.end(), 2, {1, 1, 1, alpha});
  }
  for (int n = 0; n + 2 < std::ssize(mesh.vertices); n += 2)
    mesh.triangles.insert(mesh.triangles.end(), {n, n + 2, n + 1, n + 2, n + 3, n + 1});
  return mesh;
}

StripMesh ArrowHeadMesh(Vec3 left, Vec3 right, Vec3 direction, float height, float width) {
  const Vec3 back = glm::normalize(direction) * -height;
  const Vec3 aside = glm::normalize(right - left) * width;
  return {.vertices = {left - aside + back, left - aside, left + back, (left + right) / 2.0f, right + back,
                       right + aside, right + aside + back},
          .uvs = {{0, 0}, {0, 1}, {0.25f, 0}, {0.5f, 1}, {0.75f, 0}, {1, 1}, {1, 0}},
          .colours = std::vector<engine::Colour>(7),
          .triangles = {0, 1, 3, 0, 3, 2, 2, 3, 4, 4, 3, 6, 6, 3, 5}};
}

}  // namespace battlefield
