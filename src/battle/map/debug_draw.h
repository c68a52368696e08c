// Outlines of shapes on the map, for developers. They reach the screen as cue::DebugLine and never change a battle.
#pragma once
#include <span>

#include "battle/map/cells.h"
#include "battle/presentation.h"
#include "core/shapes.h"

namespace battle {

// Each outline stays for `duration` seconds.
struct DebugDraw {
  static inline bool enabled = false;  // the developers' scenes and console switch it on
  static bool IsOn();                  // also true while the settings draw anything over a battle

  static void DrawLine(FVector2 start, FVector2 end, Tint color, float duration);
  static void DrawArrow(FVector2 start, FVector2 end, Tint color, float duration);
  static void DrawPoint(FVector2 point, Tint color, float duration);
  static void DrawPolygon(std::span<const FVector2> corners, Tint color, float duration);
  static void DrawRect(const core::Rectangle& rect, Tint color, float duration);
  static void DrawBox2D(const core::Box2D& box, Tint color, float duration);
  static void DrawCircle(const core::Circle& circle, Tint color, float duration);
  static void DrawSector(const core::Sector& sector, Tint color, float duration);
  static void DrawCell(CellCoord coord, Tint color, float duration);
  static void DrawCellRange(const CellRange& range, Tint color, float duration);
};

}  // namespace battle
