// The shops that stand inside the screens of the corps trials and of the guild. Each of their slots is earned by a
// victory, and several lots can be bought at once. Both templates are 760 x 470 units, without a card of their own.
#pragma once
#include "engine/widgets/list.h"
#include "features/shops/base/purchase.h"
#include "features/shops/base/shop_widgets.h"
#include "features/shops/base/view_item_count.h"

namespace features {

// A cell that also shows the purchases left, and the victory that its slot still waits for.
class WidgetEarnedShopUnit : public WidgetShopUnit {
 public:
  PART(engine::Label, labelBuyCount, chapterLockLabel);
  PART(engine::Object, purchasesLeft, chapterUnlock);

  void SetInfo(ShopSlot data, Tap onTap, int shopId) override;
};

// The shop of the corps trials. Its template is Widget/Shop/CorpsPane.
class CorpsBattleShop : public engine::Component {
 public:
  PART(engine::List, grid);
  PART(WidgetPurse, purse);  // follows the player's medals by itself

  void Init() { Run(TryRefresh()); }  // call it whenever the pane is shown
  void UpdateShopInfo();              // fetches the goods first when they are old
  void OnTapItem(int shopItemIndex, ShopSlot data);

  void Started() override;

 private:
  void ShowGoods();
  engine::Routine<> TryRefresh();
  purchase::Freshness mFreshness;
};

// Buys from the corps shop.
class ViewItemBuy : public ViewItemCount {
 public:
  void SetInfo(ShopSlot data, purchase::Freshness freshness = {});

 private:
  bool IsAffordable() const override;
  engine::Routine<> OnTapConfirm() override;

  ShopSlot mItem;
  purchase::Freshness mFreshness;
};

enum class GuildShopGoodsType { Infantry = 1, Archer, Knight };

// The goods of the guild arena's shop. The template is Widget/Shop/GuildPane. ViewGuildShop fetches the goods, knows
// the player's coins and opens the dialog that buys.
class GuildBattleShop : public engine::Component {
 public:
  PART(engine::List, grid);
  PART(engine::Label, labelCoinNum);
  engine::Handlers<ShopSlot> chosen;  // a slot was tapped that is open and has purchases left

  void Init(GuildShopGoodsType type);
  void UpdateShopInfo();  // after a purchase; keeps the place in the list
  void SetCoins(int64_t coins) { labelCoinNum->text = std::to_string(coins); }
  void OnTapItem(int shopItemIndex, ShopSlot data);

 private:
  GuildShopGoodsType mGoodsType = GuildShopGoodsType::Infantry;
};

namespace shop_rules {

int UnwonChapter(int pos);  // the chapter to win before this slot of the corps shop opens; 0: none
// Names the drill that a slot of the guild shop waits for; empty when it has been won.
std::string UnwonDrill(int pos);
// The slots of one tab, ordered by position. Slots at a position that the Shop row lacks are logged and left out.
std::vector<ShopSlot> GuildSlots(GuildShopGoodsType type);

}  // namespace shop_rules

}  // namespace features
