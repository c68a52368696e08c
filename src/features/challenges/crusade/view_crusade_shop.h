// The crusade's shop: goods for crusade coins, renewed each day or for a price.
#pragma once
#include "features/shops/base/shop_counter.h"
#include "ui/view.h"

namespace features {

class ViewCrusadeShop : public ui::View {
 public:
  PART(ShopCounter, counter);

  void TryRefresh();  // shows the goods, after asking for new ones when their time has come
};

}  // namespace features
