/*
 * Turns points on the map into two meshes, a ribbon and its head. Each strip feeds its points to a
 * line object, which yields samples, and Rebuild makes both meshes from them; clearing a strip
 * rebuilds it from no samples.
 */
#include "battlefield/paths/arrow_strip.h"

#include "engine/base/clock.h"

namespace battlefield {

COMPONENT(battlefield::BaseArrowStrip, engine::Component)
COMPONENT(battlefield::DraggableArrowStrip, battlefield::BaseArrowStrip)
COMPONENT(battlefield::ArcArrowStrip, battlefield::BaseArrowStrip)

static void FillMesh(engine::Mesh& mesh, StripMesh shape) {
  mesh.vertices = std::move(shape.vertices);
  mesh.uvs = std::move(shape.uvs);
  mesh.colours.assign(shape.colours.begin(), shape.colours.end());
  mesh.triangles = std::move(shape.triangles);
  mesh.Changed();
}

void BaseArrowStrip::ChangeStyle(EArrowStripStyle style) {
  using enum EArrowStripStyle;
  if (style != Green && style != Yellow && style != Tutorial) throw std::runtime_error("Unknown arrow strip style");
  const engine::Colour colour = style == Green ? greenColour : style == Yellow ? yellowColour : tutorialColour;
  line->material.SetColour(colour);
  arrow->material.SetColour(colour);
  mScrolls = style == Green;
}

void BaseArrowStrip::Update() {
  float& offset = line->material.textureOffset.y;
  // fmod keeps the offset within one repeat of the pattern, so it does not grow and lose
  // precision.
  if (mScrolls) offset = std::fmod(offset - uvAnimSpeed * engine::Time::delta, 1.0f);
}

void BaseArrowStrip::Rebuild(std::span<const StripSample> samples, engine::Vec3 endDirection) {
  if (samples.empty() || samples.back().length <= 2) {
    line->Clear();
    arrow->Clear();
    return;
  }
  FillMesh(*line, RibbonMesh(samples, {startWidth, endWidth, widthChangePercentage}));
  // The head sits on the ribbon's last two vertices, so the ribbon must be filled first.
  const auto end = line->vertices.end();
  FillMesh(*arrow, ArrowHeadMesh(end[-2], end[-1], endDirection, headHeight, headWidth));
}

void DraggableArrowStrip::Created() {
  mLine.error = fitError;
  mLine.maxLength = maxLength;
}

void DraggableArrowStrip::FeedPoint(engine::Vec2 mapPos) {
  // A point the line does not take leaves the meshes as they are.
  if (!mLine.FeedPoint(mapPos)) return;
  // Turns the normal a quarter circle on the ground to get the direction: (-1, 0, 0) becomes (0,
  // 0, 1).
  const engine::Vec3 left = mLine.Samples().back().normal;
  Rebuild(mLine.Samples(), {left.z, 0, -left.x});
}

void DraggableArrowStrip::Clear() {
  mLine.Clear();
  Rebuild({}, {});
}

void ArcArrowStrip::FeedPoint(engine::Vec2 mapPos) {
  mLine.FeedPoint(mapPos);
  Rebuild(mLine.Samples(), mLine.Samples().empty() ? engine::Vec3(0) : mLine.EndDirection());
}

void ArcArrowStrip::Clear() {
  mLine.Clear();
  Rebuild({}, {});
}

}  // namespace battlefield
