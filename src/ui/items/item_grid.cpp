#include "ui/items/item_grid.h"

namespace ui {

COMPONENT(ui::ItemGrid, engine::Component, (maxHeight))

void ItemGrid::Clear() {
  for (const auto& slot : std::exchange(mSlots, {}))
    if (slot) slot->Destroy();
  Get<engine::Grid>()->ArrangeLater();
}

WidgetItemInfo& ItemGrid::Add() {
  auto& info = slot.Make<WidgetItemInfo>(&GetObject());
  mSlots.emplace_back(&info.GetObject());
  auto& grid = *Get<engine::Grid>();
  grid.ArrangeLater();
  const size_t lines = grid.perLine > 0 ? (mSlots.size() + size_t(grid.perLine) - 1) / size_t(grid.perLine) : 1;
  const float height = float(lines) * (grid.cell.y + grid.gap.y);
  GetObject().SetScale(maxHeight > 0 ? std::min(1.0f, maxHeight / height) : 1.0f);
  return info;
}

}  // namespace ui
