/*
 * Lets the player choose a count with a slider and buttons, and shows the total for it. The
 * buttons only move the slider, whose change calls ShowCount(), so the slider is the one place
 * that holds the choice. A derived dialog calls SetOffer() and decides what confirming does.
 */
#include "features/shops/base/view_item_count.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "features/shops/base/shop_widgets.h"

namespace features {

COMPONENT(features::ViewItemCount, ui::View)

void ViewItemCount::OnCreate() {
  sliderCount->changed.Set(this, &ViewItemCount::ShowCount);
  buttonAll->click.Set(this, [this] { sliderCount->SetValue(1); });
  buttonLess->click.Set(this, [this] { sliderCount->SetStep(sliderCount->Step() - 1); });
  buttonMore->click.Set(this, [this] { sliderCount->SetStep(sliderCount->Step() + 1); });
  buttonConfirm->click.Set(this, [this] {
    // A tap during the closing would otherwise confirm a second time.
    if (!IsClosing()) Run(OnTapConfirm());
  });
}

void ViewItemCount::SetOffer(int itemId, int lot, int most, shop_rules::Price each) {
  mMost = most;
  mEach = each;
  itemInfo->SetItemInfo(itemId, lot);
  labelName->text = data::Loc::Str(data::ItemCsvData::NameKey(itemId));
  labelCount->text = labelMaxCount->text = std::to_string(most);
  spriteCoin->name = PriceIcon(each.currency);
  sliderCount->steps = most;
  // With 5 lots the slider starts at step 0, a count of 1, and ends at step 4, a count of 5. A
  // single lot shows a full slider that cannot move, and Count() then gives 1 without asking it.
  sliderCount->SetValue(most > 1 ? 0 : 1);
  sliderCount->SetEnabled(most > 1);
  // Price and limit may be new even if the slider has not moved, so the texts are written here in
  // any case.
  ShowCount();
}

void ViewItemCount::ShowCount() {
  labelChosen->text = std::to_string(Count());
  buttonLess->SetEnabled(Count() > 1);
  buttonMore->SetEnabled(Count() < mMost);
  ShowPrice(*labelPrice, Total(), IsAffordable());
}

}  // namespace features
