/*
 * Shows the bag: tabs, a grid of items and the description of the selected one with its buttons.
 * The view's state is the current category and the selected id, where 0 means no selection. Tabs
 * and cells change that state and then redraw from the game data and bag_rules, so the screen
 * holds no copy of the stock. Selling and picking are left to their dialogs; opening is done here,
 * followed by a redraw and the rewards.
 */
#include "features/bag/view_back_pack.h"

#include <ranges>

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/bag/bag_rules.h"
#include "features/bag/item_dialogs.h"
#include "features/guides/view_goto_get.h"
#include "features/home/home_manager.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "features/shops/base/shop_widgets.h"
#include "proto/shops.sproto.h"
#include "state/data_helper.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::ItemCsvData;
using data::Loc;
using state::GameData;
using state::ItemData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetBackPackItem, engine::Component)
VIEW(features::ViewBackPack, ui::View, "View/Bag/ViewBackPack")

static const bool bagProvided =
    Screens::Provide<screen::Bag>([](const screen::Bag&) { return &ViewManager::Show<ViewBackPack>(); });

void WidgetBackPackItem::SetInfo(const ItemData& item, bool isSelected, engine::Callback<int> onSelect) {
  const data::ItemRecord& row = ItemCsvData::At(item.Id);
  GetObject().name = fmt::format("item_{}", item.Id);
  button->Show(true);
  spriteIcon->name = row.UISpriteIcon;
  spriteColor->name = ui::UIHelper::GetItemColorSprite(row.Rarity);
  labelItemNum->text = std::to_string(item.Count);
  spriteRedDot->Show(bag_rules::WaitsToBeOpened(item.Id));
  const bool isPennant = item.Cat == ItemData::Category::HeroEmblem;
  spriteTopRight->Show(isPennant);
  spriteRank->Show(isPennant);
  // The hero is looked up only for a pennant, since other items don't stand for one.
  if (isPennant) spriteRank->name = ui::UIHelper::GetHeroRankSmallIconLeft(state::DataHelper::GetEmblemHero(item.Id));
  // Set before the new handler is attached, so marking the selected cell doesn't call that
  // handler.
  button->SetOn(isSelected);
  // Only switching on is reported. The cell that loses the selection stays silent, or it would
  // report its own id as selected.
  button->changed.Set(this, [onSelect, id = item.Id](bool on) {
    if (on) onSelect(id);
  });
}

void ViewBackPack::OnStart() {
  using enum ItemData::Category;
  const std::pair<engine::Toggle*, ItemData::Category> tabs[] = {{buttonAll.Get(), None},
                                                                 {buttonEquipment.Get(), EquipmentEvolveResource},
                                                                 {buttonBadge.Get(), HeroEmblem},
                                                                 {buttonConsumable.Get(), Consumables},
                                                                 {buttonOther.Get(), Quest}};
  // Each handler keeps its own category and ignores being switched off, so a change of tabs opens
  // just the new one.
  for (const auto& tab : tabs)
    tab.first->changed.Set(this, [this, category = tab.second](bool on) {
      if (on) OpenTab(category);
    });
  // This has to follow the loop above: the first tab is opened through its handler, which must be
  // in place by then.
  buttonAll->SetOn(true);

  buttonOpen->click.Set(this, &ViewBackPack::OnTapOpen);
  // These handlers read the selected id at the tap, so they are set once and serve whichever item
  // is selected then.
  buttonGoto->click.Set(this, [this] { ViewGotoGet::ShowFor(mSelectedItemId); });
  buttonSell->click.Set(this, [this] { ViewManager::Show<ViewItemSell>().SetInfo(mSelectedItemId); });
  buttonOpenPick->click.Set(this, [this] { ViewManager::Show<ViewItemOpenPick>().SetInfo(mSelectedItemId); });
}

void ViewBackPack::OpenTab(ItemData::Category category) {
  mCurrentCategory = category;
  // Cleared before the redraw, so that the new tab starts with no marked cell and no description.
  mSelectedItemId = 0;
  UpdateInfo();
  // The grid's view is reset only on a change of tab. UpdateInfo alone, as after opening a
  // package, leaves it as it is.
  grid->view->Reset();
}

void ViewBackPack::UpdateInfo() {
  // When the last piece is used up the selection goes with it. This must come first, because both
  // the list and the description depend on the id.
  if (GameData::ItemCount(mSelectedItemId) < 1) mSelectedItemId = 0;
  UpdateList();
  UpdateItemInfo();
}

void ViewBackPack::UpdateList() {
  constexpr size_t Columns = 5, FewestRows = 4;
  const std::vector<ItemData> items = bag_rules::ItemsOf(mCurrentCategory);
  // Rounds up to full rows and keeps at least four: 0 or 12 items give 20 places, 23 items give 5
  // rows and so 25 places.
  const size_t places = std::max((items.size() + Columns - 1) / Columns, FewestRows) * Columns;
  grid->Refill<WidgetBackPackItem>(std::views::iota(size_t{0}, places), [&](WidgetBackPackItem& cell, size_t i) {
    // The places after the last item are there to fill up the rows and get no item and no handler.
    if (i < items.size()) cell.SetInfo(items[i], items[i].Id == mSelectedItemId, {this, &ViewBackPack::OnSelectedItem});
  });
  labelPrompt->text = Loc::Str(items.empty() ? LOC_PAN_BACKPACK_PROMPT_1 : LOC_PAN_BACKPACK_PROMPT_2);
}

void ViewBackPack::OnSelectedItem(int itemId) {
  // `exchange` returns the former id. 0 means that the description was hidden, and only then does
  // it move in; going from one item to another just changes its contents.
  const bool wasHidden = std::exchange(mSelectedItemId, itemId) == 0;
  UpdateItemInfo();
  if (wasHidden) tweenDesc->Play(500);
}

void ViewBackPack::UpdateItemInfo() {
  const int id = mSelectedItemId;
  tweenDesc->Show(id != 0);
  prompt->SetActive(id == 0);
  // There is no item 0 to look up, so the rest keeps its old contents while it is hidden.
  if (id == 0) return;
  const data::ItemRecord& row = ItemCsvData::At(id);
  spriteItemIcon->name = row.UISpriteIcon;
  spriteItemColor->name = ui::UIHelper::GetItemColorSprite(row.Rarity);
  spriteItemGlow->colour = ui::UIHelper::GetRarityColor(row.Rarity);
  labelItemName->text = Loc::Str(row.NameKey);
  labelItemCount->text = std::to_string(GameData::ItemCount(id));
  labelItemDesc->text = Loc::Str(row.DesKey);

  using enum bag_rules::Action;
  const bag_rules::Action action = bag_rules::ActionOf(id);
  buttonOpen->Show(action == Open);
  buttonOpenPick->Show(action == Pick);
  // An item that nobody buys still shows the sell button, but disabled and without a price.
  buttonSell->Show(action == Sell || action == Keep);
  buttonSell->SetEnabled(action == Sell);
  // Doesn't depend on the buttons above: the guide can be offered beside the sell button.
  buttonGoto->Show(bag_rules::CanBeLookedFor(id));
  sellPrice->SetActive(action == Sell);
  const shop_rules::Price proceeds = bag_rules::Proceeds(id);
  spriteSellIcon->name = PriceIcon(proceeds.currency);
  labelSellPrice->text = std::to_string(proceeds.amount);
}

engine::Routine<> ViewBackPack::OnTapOpen() {
  // Both are taken before the wait. The selection can change in the meantime, and UpdateInfo
  // clears it when the last piece is gone, yet the id is needed again below.
  const int id = mSelectedItemId, count = bag_rules::OpenedAtOnce(id);
  if (count < 1) co_return;
  const auto answer = co_await GiveUp(id, count);
  if (!answer) co_return;
  // Redraws the stock first, so the new counts are in place when the rewards appear.
  UpdateInfo();
  constexpr size_t MostInOnePopup = 5;
  // Random packages can bring long lists. Up to 5 rewards fit the popup, and 6 go to the home
  // base's own display; if no HomeManager is found, the popup takes them as well.
  if (ItemCsvData::Category(id) != "RandomPackage")
    ViewRewardHelper::ShowReward(answer.before, answer->rewards);
  else if (HomeManager* home = HomeManager::Find(); home && answer->rewards.size() > MostInOnePopup)
    home->ShowTooMuchRewards(answer->rewards);
  else
    ViewRewardHelper::ShowRewardPopup(answer.before, answer->rewards);
}

// Offers the exchange when the player holds at least one purse, but not on a bag that is already
// closing.
void ViewBackPack::CheckPackageExchange() {
  bag_rules::Exchange offer = bag_rules::ExchangeOffer();
  if (offer.items.empty() || IsClosing()) return;
  ViewManager::Show<ViewPackageExchange>().SetInfo(std::move(offer));
}

}  // namespace features
