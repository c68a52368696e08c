// What the drills and the corps trials share.
#pragma once
#include <span>
#include <vector>

#include "ui/items/item_slots.h"

namespace features {

struct Prize {
  bool operator==(const Prize&) const = default;
  int item, count;
};
// Fills slots from the first on, and hides those that are left.
void ShowPrizes(std::span<const engine::Ref<ui::WidgetItemInfo>> slots, const std::vector<Prize>& prizes);

}  // namespace features
