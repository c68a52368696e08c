/*
 * Adds a slot, then shrinks the whole grid if its lines exceed the height limit.
 */
#include "ui/items/item_grid.h"

namespace ui {

COMPONENT(ui::ItemGrid, engine::Component)

WidgetItemInfo& ItemGrid::Add() {
  auto& info = slot.Make<WidgetItemInfo>(&GetObject());
  const size_t count = GetObject().Children().size();
  auto& grid = *Get<engine::Grid>();
  // Rounds up: 7 slots at 3 per line take 3 lines.
  const size_t lines = grid.perLine > 0 ? (count + size_t(grid.perLine) - 1) / size_t(grid.perLine) : 1;
  const float height = float(lines) * (grid.cell.y + grid.gap.y);
  GetObject().SetScale(maxHeight > 0 ? std::min(1.0f, maxHeight / height) : 1.0f);
  return info;
}

}  // namespace ui
