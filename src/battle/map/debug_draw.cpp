/*
 * Reduces outlines to straight lines. Closed shapes become corner lists for DrawPolygon(), which,
 * like DrawArrow(), calls DrawLine() for each edge. DrawLine() checks IsOn() and shows the cue, so
 * with drawing off nothing gets through.
 */
#include "battle/map/debug_draw.h"

#include <array>
#include <cmath>

#include "battle/rules/battle_gizmo_config.h"

namespace battle {
namespace {

constexpr int ArcPoints = 36;

// Writes points from `angle` on, `step` radians apart; the size of the span sets how many.
void FillArc(std::span<FVector2> points, const core::Circle& circle, float angle, float step) {
  for (FVector2& point : points) {
    point = circle.Center + FVector2{FInt(std::cos(angle)), FInt(std::sin(angle))} * circle.Radius;
    angle += step;
  }
}

}  // namespace

bool DebugDraw::IsOn() {
  using Config = BattleGizmoConfig;
  return enabled || Config::DrawUnitsGizmo || Config::DrawUnitGroupsGizmo || Config::DrawBattlePlaceGizmo;
}

void DebugDraw::DrawLine(FVector2 start, FVector2 end, Tint color, float duration) {
  if (IsOn()) Show(cue::DebugLine{start, end, color, duration});
}

// An arrow without length gets a fixed direction for its wings, as a zero vector has none to
// normalise.
void DebugDraw::DrawArrow(FVector2 start, FVector2 end, Tint color, float duration) {
  DrawLine(start, end, color, duration);
  // The wings are one unit long and stand off by 30 degrees.
  const FVector2 back = start == end ? FVector2{1, 0} : (start - end).Normalize();
  // At right angles to `back`. An arrow from (0, 0) to (10, 0) has wings ending at (9.135, -0.5)
  // and (9.135, 0.5).
  const FVector2 aside = FVector2{-back.Y, back.X} * 0.5_fi;
  DrawLine(end, end + back * 0.865_fi + aside, color, duration);
  DrawLine(end, end + back * 0.865_fi - aside, color, duration);
}

void DebugDraw::DrawPoint(FVector2 point, Tint color, float duration) {
  DrawRect(core::Rectangle(point, 0.2_fi, 0.2_fi), color, duration);
}

void DebugDraw::DrawPolygon(std::span<const FVector2> corners, Tint color, float duration) {
  // The remainder leads from the last corner back to the first. An empty list draws nothing.
  for (std::size_t i = 0; i < corners.size(); ++i)
    DrawLine(corners[i], corners[(i + 1) % corners.size()], color, duration);
}

void DebugDraw::DrawRect(const core::Rectangle& rect, Tint color, float duration) {
  DrawPolygon(std::array{rect.BottomLeft(), rect.TopLeft(), rect.TopRight(), rect.BottomRight()}, color, duration);
}

void DebugDraw::DrawBox2D(const core::Box2D& box, Tint color, float duration) {
  DrawPolygon(std::array{box.D1(), box.D2(), box.D3(), box.D4()}, color, duration);
}

void DebugDraw::DrawCircle(const core::Circle& circle, Tint color, float duration) {
  // DrawLine() checks this too; asking here saves the trigonometry.
  if (!IsOn()) return;
  std::array<FVector2, ArcPoints> outline;
  // 36 steps of about 10 degrees make a full turn, and the polygon's last edge closes it.
  FillArc(outline, circle, 0, 0.17452778f);
  DrawPolygon(outline, color, duration);
}

void DebugDraw::DrawSector(const core::Sector& sector, Tint color, float duration) {
  if (!IsOn()) return;
  const float middle = std::atan2(sector.Direction().Y.ToFloat(), sector.Direction().X.ToFloat());
  const float half = sector.HalfTheta().ToFloat();
  // With the centre first, the polygon's first and last edges join it to the arc.
  std::array<FVector2, 1 + ArcPoints> outline = {sector.Center};
  FillArc(std::span(outline).subspan(1), {sector.Center, sector.Radius}, middle - half, 2 * half / ArcPoints);
  DrawPolygon(outline, color, duration);
}

void DebugDraw::DrawCell(CellCoord coord, Tint color, float duration) {
  DrawCellRange(CellRange(coord, 1, 1), color, duration);
}

void DebugDraw::DrawCellRange(const CellRange& range, Tint color, float duration) {
  DrawRect(core::Rectangle(range.CenterPosition(), range.Width, range.Height), color, duration);
}

}  // namespace battle
