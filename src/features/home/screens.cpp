#include "features/home/screens.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_home.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;

std::nullptr_t Screens::TellNotOpenYet() {
  ViewManager::WhiteMessage(Loc::Str(LOC_HOME_NOT_OPEN_YET));
  return nullptr;
}

}  // namespace features
