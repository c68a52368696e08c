// The bag's three dialogs. Each turns items into something else.
#pragma once
#include "engine/widgets/list.h"
#include "features/bag/bag_rules.h"
#include "features/shops/base/view_item_count.h"
#include "state/ask.h"

namespace features {

// The call that sells or opens items of one kind. `picked` is what the player chose from a package; 0: nothing.
state::Asking<state::wire::SellItem> GiveUp(int itemId, int count, int picked = 0);

class ViewItemSell : public ViewItemCount {
 public:
  void SetInfo(int itemId);

 private:
  engine::Routine<> OnTapConfirm() override;

  int mItemId = 0;
};

// Opens packages one at a time, each for the one reward that the player picks. It closes after the last.
class ViewItemOpenPick : public ui::View {
 public:
  PART(engine::List, grid);
  PART(engine::Label, labelNum);
  PART(engine::Button, buttonConfirm);

  void SetInfo(int itemId);

 private:
  void OnSelectedItem(int itemId);  // 0: none
  engine::Routine<> OnTapConfirm();

  int mItemId = 0, mSelectedItemId = 0;
};

// Empties all purses of valour and gold at once.
class ViewPackageExchange : public ui::View {
 public:
  PART(engine::List, purses);
  PART(engine::Object, battleSoulTotal, goldTotal);
  PART(engine::Label, labelBattleSoul, labelGold);
  PART(engine::Button, buttonOK);

  void SetInfo(bag_rules::Exchange offer);

 private:
  engine::Routine<> OnTapOK();

  bag_rules::Exchange mOffer;
};

}  // namespace features
