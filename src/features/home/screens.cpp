#include "features/home/screens.h"

#include "data/localisation.h"
#include "data/tables/texts_home.h"
#include "ui/view_manager.h"

namespace features {

std::nullptr_t Screens::TellNotOpenYet() {
  ui::ViewManager::RedMessage(data::Loc::Str(data::ERId::LOC_SCREEN_NOT_OPEN));
  return nullptr;
}

}  // namespace features
