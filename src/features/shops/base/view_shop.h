// The shop of the home base: the daily goods, and the pedlar's for the hour that he stays.
#pragma once
#include "features/shops/base/shop_counter.h"
#include "ui/view.h"

namespace features {

// Somebody behind a counter, with a line to say. Its template is Widget/Shop/Keeper.
class WidgetShopKeeper : public engine::Component {
 public:
  PART(engine::Picture, pose);
  PART(engine::Label, words);
  PART(engine::Sprite, awning);
};

class ViewShop : public ui::View {
 public:
  PART(ShopCounter, counter);
  PART(WidgetShopKeeper, keeper);
  PART(engine::Toggle, buttonShop, buttonTravelShop);
  PART(engine::Label, labelNormalDes, labelTravelDes);

  void TapTravelShop();  // may be called right after Show(); does nothing while the pedlar is away

  void OnStart() override;
  void Update() override;

 private:
  engine::Routine<> OpenTab(int shopId);
  void ShowTab(int shopId);

  int mTab = 0;  // the shop that is shown or on its way
  bool mStartsWithTravelShop = false;
};

}  // namespace features
