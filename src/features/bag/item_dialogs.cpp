/*
 * Sells items, opens packages for a chosen reward and empties purses, all through the SellItem
 * request. GiveUp builds it for one kind of item, while ViewPackageExchange lists its purses in a
 * single request. SetInfo must come first in each dialog, since the confirming handlers use the
 * ids or the offer stored there. A request without an answer leaves the dialog open and unchanged.
 */
#include "features/bag/item_dialogs.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/rewards/view_reward_helper.h"
#include "proto/shops.sproto.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using state::ItemData;
using state::wire::SellItem;

VIEW(features::ViewItemSell, features::ViewItemCount, "View/Bag/ViewItemSell")
VIEW(features::ViewItemOpenPick, ui::View, "View/Bag/ViewItemOpenPick")
VIEW(features::ViewPackageExchange, ui::View, "View/Bag/ViewPackageExchange")

state::Asking<SellItem> GiveUp(int itemId, int count, int picked) {
  SellItem::request request;
  request.items.push_back(proto::Make(state::wire::Item{.id = itemId, .count = count}));
  // Without a choice the field keeps its default.
  if (picked != 0) request.ItemId = picked;
  return state::Ask<SellItem>(std::move(request), itemId, count);
}

void ViewItemSell::SetInfo(int itemId) {
  mItemId = itemId;
  SetOffer(itemId, 1, GameData::ItemCount(itemId), bag_rules::Proceeds(itemId));
}

engine::Routine<> ViewItemSell::OnTapConfirm() {
  if (co_await GiveUp(mItemId, Count())) Close();
}

void ViewItemOpenPick::SetInfo(int itemId) {
  mItemId = itemId;
  grid->Fill<ui::WidgetSelectRewardItem>(bag_rules::Choices(itemId),
                                         [this](ui::WidgetSelectRewardItem& option, const ItemData& item) {
                                           option.SetInfo(item, {this, &ViewItemOpenPick::OnSelectedItem});
                                         });
  buttonConfirm->click.Set(this, &ViewItemOpenPick::OnTapConfirm);
  // Starts without a choice, which disables the confirm button until an option is tapped. It needs
  // mItemId set above, because it also writes how many packages are left.
  OnSelectedItem(0);
}

void ViewItemOpenPick::OnSelectedItem(int itemId) {
  mSelectedItemId = itemId;
  buttonConfirm->SetEnabled(itemId != 0);
  labelNum->text = data::Loc::Str(data::ERId::LOC_PAN_SELECT_REWARDS_LAST_NUM, GameData::ItemCount(mItemId));
}

engine::Routine<> ViewItemOpenPick::OnTapConfirm() {
  const auto answer = co_await GiveUp(mItemId, 1, mSelectedItemId);
  if (!answer) co_return;
  // The options stay the same for the next package, so the grid isn't filled again. The marks and
  // the stored choice are cleared together, and each package needs a new pick.
  for (ui::WidgetSelectRewardItem* option : grid->Rows<ui::WidgetSelectRewardItem>()) option->Reset();
  OnSelectedItem(0);
  ViewRewardHelper::ShowRewardPopup(answer.before, answer->rewards);
  // With 3 packages held, the dialog stays open after two confirmed picks and closes after the
  // third.
  if (GameData::ItemCount(mItemId) < 1) Close();
}

void ViewPackageExchange::SetInfo(bag_rules::Exchange offer) {
  // `offer` is emptied by the move, so the lines below read mOffer. It is kept because OnTapOK
  // sends these same items.
  mOffer = std::move(offer);
  purses->Fill<ui::WidgetPackageExchangeItem>(
      mOffer.items, [](ui::WidgetPackageExchangeItem& row, const ItemData& item) { row.SetInfo(item.Id, item.Count); });
  battleSoulTotal->SetActive(mOffer.battleSoul > 0);
  labelBattleSoul->text = std::to_string(mOffer.battleSoul);
  goldTotal->SetActive(mOffer.gold > 0);
  labelGold->text = std::to_string(mOffer.gold);
  buttonOK->click.Set(this, &ViewPackageExchange::OnTapOK);
}

engine::Routine<> ViewPackageExchange::OnTapOK() {
  // A tap that arrives while the dialog is closing must not send the purses a second time.
  if (IsClosing()) co_return;
  SellItem::request request;
  for (const ItemData& item : mOffer.items)
    request.items.push_back(proto::Make(state::wire::Item{.id = item.Id, .count = +item.Count}));
  const auto answer = co_await state::Ask<SellItem>(request, mOffer.items);
  if (!answer) co_return;
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
  Close();
}

}  // namespace features
