// The shop of the guild arena, which sells kit for guild coins. The coins are in no bag: they stand in the arena's
// record, which the arena's view shares with the shop and its dialog.
#pragma once
#include "features/shops/modes/mode_shops.h"
#include "proto/guild_arena.sproto.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

using GuildArenaInfo = std::shared_ptr<state::wire::GetGuildArenaInfo::response>;

class ViewGuildShop : public ui::View {
 public:
  PART(engine::Toggle, toggleInfantry, toggleArcher, toggleKnight);
  PART(engine::Label, labelMaxArenaPoint);
  PART(engine::Button, btnHelp);
  PART(GuildBattleShop, shop);
  PART(ui::WidgetPlayTween, scriptHelpPage);

  void SetInfo(GuildArenaInfo arena);  // purchases change its `myCoin`
  void UpdateInfo() override;          // fetches the goods first when they are old
  void OnStart() override;

 private:
  engine::Routine<> Fetch();
  void OnTapTab(GuildShopGoodsType type);
  void OnTapSlot(ShopSlot slot);

  GuildArenaInfo mGuildArenaInfo;
  GuildShopGoodsType mTab = GuildShopGoodsType::Infantry;
  bool mHasGoods = false;
  purchase::Freshness mFreshness;
};

class ViewGuildItemBuy : public ViewItemCount {
 public:
  void SetInfo(ShopSlot data, GuildArenaInfo arena, purchase::Freshness freshness = {});

 private:
  bool IsAffordable() const override { return Total() <= mGuildArenaInfo->myCoin; }
  engine::Routine<> OnTapConfirm() override;

  ShopSlot mItem;
  GuildArenaInfo mGuildArenaInfo;
  purchase::Freshness mFreshness;
};

}  // namespace features
