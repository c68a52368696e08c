#include "features/challenges/shared.h"

namespace features {

void ShowPrizes(std::span<const engine::Ref<ui::WidgetItemInfo>> slots, const std::vector<Prize>& prizes) {
  for (size_t i = 0; i < slots.size(); ++i) {
    slots[i]->Show(i < prizes.size());
    if (i < prizes.size()) slots[i]->SetItemInfo(prizes[i].item, prizes[i].count);
  }
}

}  // namespace features
