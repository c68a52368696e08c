/*
 * Fills three kinds of popup through two shared helpers: one offers a single button, the other a
 * choice, and both attach the caller's callbacks. The plain box and the consume box add their
 * closing in OnStart(), behind those callbacks. The gem box has no such step and closes itself
 * only through a button whose callback was left empty. Callbacks are added and not replaced, so a
 * box filled twice would run both sets.
 */
#include "ui/boxes/message_box.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "ui/items/icons.h"

namespace ui {

using data::Loc;
using engine::Button;
using engine::Callback;

VIEW(ui::MessageBox, ui::View, "UI/MessageBox")
VIEW(ui::MessageBoxConsume, ui::View, "UI/MessageBoxConsume")
VIEW(ui::MessageBoxGem, ui::View, "UI/MessageBoxGem")

// These show OK, or Yes and No, and attach the callbacks.
template <class Box>
static void OfferOk(Box& box, Callback<> onOk) {
  box.buttonYes->Show(false);
  box.buttonNo->Show(false);
  // The gem box declares this button optional, which is why both helpers test for it. The other
  // two buttons are required parts of all the boxes.
  if (!box.buttonOk) return;
  box.buttonOk->Show(true);
  box.buttonOk->click.Add(std::move(onOk));
}
template <class Box>
static void OfferChoice(Box& box, Callback<> onYes, Callback<> onNo) {
  if (box.buttonOk) box.buttonOk->Show(false);
  box.buttonYes->Show(true);
  box.buttonNo->Show(true);
  box.buttonYes->click.Add(std::move(onYes));
  box.buttonNo->click.Add(std::move(onNo));
}
// Called in OnStart(), so Close() runs after the caller's callbacks, which SetInfo() has added.
template <class Box>
static void CloseOnEach(Box& box) {
  // Hidden buttons get the closing too, so this need not know how the box was filled. It uses all
  // three without a test, and therefore suits only boxes in which OK is a required part.
  for (Button* button : {box.buttonYes.Get(), box.buttonNo.Get(), box.buttonOk.Get()})
    button->click.Add(&box, &View::Close);
}

void MessageBox::SetInfo(const std::string& msg, Callback<> onOk) {
  labelMsg->text = msg;
  OfferOk(*this, std::move(onOk));
}
void MessageBox::SetInfo(const std::string& msg, Callback<> onYes, Callback<> onNo) {
  labelMsg->text = msg;
  // Closing by that button would run neither callback. Without it, the player has to answer Yes or
  // No.
  HideButtonClose();
  OfferChoice(*this, std::move(onYes), std::move(onNo));
}
void MessageBox::SetYesNoTexts(const std::string& yes, const std::string& no) {
  labelYes->text = yes;
  labelNo->text = no;
}
void MessageBox::InitLableMsgColor() {
  labelMsg->colour = UIHelper::WHITE_COLOR;
  spriteMsgPlate->name = "PartWell";
}
void MessageBox::OnStart() { CloseOnEach(*this); }

// The common end of the three questions about a cost. It leaves the message to its callers, since
// each of them treats the text differently.
void MessageBoxConsume::Ask(int itemId, int consumeNum, bool limited, Callback<> onYes, Callback<> onNo) {
  spriteItemIcon->name = UIHelper::GetCurrencySprite(itemId);
  labelConsumeNum->text = std::to_string(consumeNum);
  // The opposite of SetUseOver(): here the price is shown and the notice hidden.
  labelUseOver->Show(false);
  labelTextLeft->Show(limited);
  labelTextRight->Show(limited);
  tableBuyInfo->Show(true);
  OfferChoice(*this, std::move(onYes), std::move(onNo));
}
void MessageBoxConsume::SetInfo(int itemId, int consumeNum, const std::string& msg, Callback<> onYes, Callback<> onNo) {
  labelMsg->text = msg;
  Ask(itemId, consumeNum, false, std::move(onYes), std::move(onNo));
}
void MessageBoxConsume::SetTimesInfo(int itemId, int consumeNum, bool timesLimit, const std::string& msg,
                                     Callback<> onYes, Callback<> onNo) {
  if (timesLimit) labelMsg->text = msg;
  Ask(itemId, consumeNum, timesLimit, std::move(onYes), std::move(onNo));
}
void MessageBoxConsume::SetCustomInfo(int itemId, int consumeNum, const std::string& msg, Callback<> onYes,
                                      Callback<> onNo) {
  // The caller's text goes into a label of its own, and the usual one is hidden so that the two do
  // not show together. Ask() touches neither.
  labelMsgCustom->text = msg;
  labelMsgCustom->Show(true);
  labelMsg->Show(false);
  Ask(itemId, consumeNum, false, std::move(onYes), std::move(onNo));
}

void MessageBoxConsume::Tell(const std::string& msg, Callback<> onOk) {
  labelMsg->text = msg;
  OfferOk(*this, std::move(onOk));
}
void MessageBoxConsume::SetNotice(int itemId, const std::string& msg, Callback<> onOk) {
  spriteItemIcon->name = UIHelper::GetCurrencySprite(itemId);
  Tell(msg, std::move(onOk));
}
void MessageBoxConsume::SetUseOver(const std::string& msg, Callback<> onOk) {
  labelUseOver->Show(true);
  // Nothing is for sale in this notice, so the icon and the amount go away together with their
  // table.
  tableBuyInfo->Show(false);
  Tell(msg, std::move(onOk));
}
void MessageBoxConsume::OnStart() { CloseOnEach(*this); }

void MessageBoxGem::SetAmounts(int consumeNum, int getNum, const std::string& msg) {
  labelConsumeNum->text = std::to_string(consumeNum);
  labelGetNum->text = std::to_string(getNum);
  labelMsg->text = msg;
}
void MessageBoxGem::SetIcons(int consumeItemId, int getItemId) {
  spriteConsumeIcon->name = UIHelper::GetCurrencySprite(consumeItemId);
  spriteGetIcon->name = UIHelper::GetCurrencySprite(getItemId);
}
// An empty callback is replaced by the closing, a given one stands alone. With onYes set and onNo
// empty, Yes runs the caller's code and leaves the box open, while No closes it.
void MessageBoxGem::Choose(Callback<> onYes, Callback<> onNo) {
  const Callback<> close{this, &View::Close};
  OfferChoice(*this, onYes ? onYes : close, onNo ? onNo : close);
}

void MessageBoxGem::SetInfo(int consumeNum, int getNum, const std::string& msg, Callback<> onOk) {
  SetAmounts(consumeNum, getNum, msg);
  // The same rule as in Choose(), for the single button.
  OfferOk(*this, onOk ? onOk : Callback<>(this, &View::Close));
}
void MessageBoxGem::SetInfo(int consumeNum, int getNum, int consumeItemId, int getItemId, const std::string& msg,
                            Callback<> onOk) {
  SetIcons(consumeItemId, getItemId);
  // The icons are set first and the rest is left to the shorter overload, which also covers an
  // empty callback.
  SetInfo(consumeNum, getNum, msg, std::move(onOk));
}
void MessageBoxGem::SetInfo(int consumeNum, int getNum, int consumeItemId, int getItemId, const std::string& msg,
                            Callback<> onYes, Callback<> onNo) {
  SetIcons(consumeItemId, getItemId);
  SetAmounts(consumeNum, getNum, msg);
  Choose(std::move(onYes), std::move(onNo));
}

void MessageBoxGem::SetTimesInfo(int consumeNum, int consumeItemId, int getTimesId, const std::string& msg,
                                 Callback<> onYes, Callback<> onNo) {
  // No item is received here, so the zeros only fill the parameters. The icon and the number they
  // set are hidden right below.
  SetIcons(consumeItemId, 0);
  SetAmounts(consumeNum, 0, msg);
  spriteGetIcon->Show(false);
  labelGetNum->Show(false);
  labelMsgTimes->Show(true);
  labelMsgTimes->text = Loc::Str(data::ERId::LOC_PAN_MSG_BOX_CONSUME_AND_GET_CHALLENGE_TIMES);
  // Joins the amount to what it buys: "for " with its space in English, a full-width comma in the
  // other languages.
  const std::string link = data::LocalizationMgr::CurrentLanguage() == data::Language::EN ? "for " : "，";
  // Any other value leaves the description as the template has it.
  if (getTimesId == TIMES_CHALLENGE_ARENA_CD_TIME)
    labelGetDes->text = link + Loc::Str(data::ERId::LOC_ARENA_REFRESH_CD);
  else if (getTimesId == TIMES_CHALLENGE_ELITE)
    labelGetDes->text = link + Loc::Str(data::ERId::LOC_ELITE_LEVEL);
  Choose(std::move(onYes), std::move(onNo));
}

}  // namespace ui
