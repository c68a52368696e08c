#include "features/challenges/shared.h"

#include "data/localisation.h"
#include "features/home/hud/home_hud.h"
#include "ui/view_manager.h"

namespace features {

void ShowPrizes(std::span<const engine::Ref<ui::WidgetItemInfo>> slots, const std::vector<Prize>& prizes) {
  for (size_t i = 0; i < slots.size(); ++i) {
    slots[i]->Show(i < prizes.size());
    if (i < prizes.size()) slots[i]->SetItemInfo(prizes[i].item, prizes[i].count);
  }
}

void TellTooLittleEnergy(int text) {
  ui::ViewManager::RedMessage(data::Loc::Str(text));
  if (HomeHUD* hud = HomeHUD::Find()) hud->UpdateInfo();
}

}  // namespace features
