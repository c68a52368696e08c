#include "features/challenges/crusade/view_crusade_shop.h"

#include "data/tables/Shop.h"

namespace features {

VIEW(features::ViewCrusadeShop, ui::View, "View/Challenges/ViewCrusadeShop")

void ViewCrusadeShop::TryRefresh() { counter->TryRefresh(data::ERId::SHOP_CRUSADE); }

}  // namespace features
