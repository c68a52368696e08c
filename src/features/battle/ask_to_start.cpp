#include "features/battle/ask_to_start.h"

#include "data/localisation.h"
#include "features/home/hud/home_hud.h"
#include "ui/view_manager.h"

namespace features {

void TellTooLittleEnergy(int text) {
  ui::ViewManager::RedMessage(data::Loc::Str(text));
  if (HomeHUD* hud = HomeHUD::Find()) hud->UpdateInfo();
}

}  // namespace features
