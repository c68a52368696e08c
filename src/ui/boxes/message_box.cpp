#include "ui/boxes/message_box.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "ui/items/icons.h"

namespace ui {

using data::Loc;
using engine::Button;
using engine::Callback;

COMPONENT(ui::MessageBox, ui::View, (labelMsg, labelOk, labelNo, labelYes, buttonYes, buttonNo, buttonOk))
VIEW(ui::MessageBox, "UI/MessageBox")
COMPONENT(ui::MessageBoxConsume, ui::View,
          (spriteItemIcon, labelMsgCustom, labelMsg, labelConsumeNum, labelUseOver, labelTextLeft, labelTextRight,
           buttonYes, buttonNo, buttonOk, tableBuyInfo))
VIEW(ui::MessageBoxConsume, "UI/MessageBoxConsume")
COMPONENT(ui::MessageBoxGem, ui::View,
          (labelGetDes, labelConsumeNum, labelGetNum, labelMsg, labelMsgTimes, spriteConsumeIcon, spriteGetIcon,
           buttonYes, buttonNo, buttonOk, tableMsg))
VIEW(ui::MessageBoxGem, "UI/MessageBoxGem")

static void Show(const engine::Component& part, bool shown) { part.GetObject().SetActive(shown); }

// Shows the one button or the two, with what they do.
template <class Box>
static void OfferOk(Box& box, Callback<> onOk) {
  Show(*box.buttonOk, true), Show(*box.buttonYes, false), Show(*box.buttonNo, false);
  box.buttonOk->click.Add(std::move(onOk));
}
template <class Box>
static void OfferChoice(Box& box, Callback<> onYes, Callback<> onNo) {
  if (box.buttonOk) Show(*box.buttonOk, false);
  Show(*box.buttonYes, true), Show(*box.buttonNo, true);
  box.buttonYes->click.Add(std::move(onYes));
  box.buttonNo->click.Add(std::move(onNo));
}
// After the callbacks: they were added before the box started.
template <class Box>
static void CloseOnEach(Box& box) {
  for (Button* button : {box.buttonYes.Get(), box.buttonNo.Get(), box.buttonOk.Get()})
    button->click.Add({&box, &View::Close});
}

void MessageBox::SetInfo(const std::string& msg, Callback<> onOk) {
  labelMsg->text = msg;
  OfferOk(*this, std::move(onOk));
}
void MessageBox::SetInfo(const std::string& msg, Callback<> onYes, Callback<> onNo) {
  labelMsg->text = msg;
  HideButtonClose();
  OfferChoice(*this, std::move(onYes), std::move(onNo));
}
void MessageBox::SetYesNoTexts(const std::string& yes, const std::string& no) {
  labelYes->text = yes;
  labelNo->text = no;
}
void MessageBox::OnStart() { CloseOnEach(*this); }

void MessageBoxConsume::Ask(int itemId, int consumeNum, bool limited, Callback<> onYes, Callback<> onNo) {
  spriteItemIcon->name = UIHelper::GetCurrencySprite(itemId);
  labelConsumeNum->text = std::to_string(consumeNum);
  Show(*labelUseOver, false);
  Show(*labelTextLeft, limited), Show(*labelTextRight, limited);
  Show(*tableBuyInfo, true);
  tableBuyInfo->ArrangeLater();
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
  labelMsgCustom->text = msg;
  Show(*labelMsgCustom, true), Show(*labelMsg, false);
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
  Show(*labelUseOver, true), Show(*tableBuyInfo, false);
  Tell(msg, std::move(onOk));
}
void MessageBoxConsume::OnStart() { CloseOnEach(*this); }

void MessageBoxGem::SetAmounts(int consumeNum, int getNum, const std::string& msg) {
  labelConsumeNum->text = std::to_string(consumeNum);
  labelGetNum->text = std::to_string(getNum);
  labelMsg->text = msg;
  RepositionTable();
}
void MessageBoxGem::SetIcons(int consumeItemId, int getItemId) {
  spriteConsumeIcon->name = UIHelper::GetCurrencySprite(consumeItemId);
  spriteGetIcon->name = UIHelper::GetCurrencySprite(getItemId);
}
void MessageBoxGem::Choose(Callback<> onYes, Callback<> onNo) {
  const Callback<> close{this, &View::Close};
  OfferChoice(*this, onYes ? onYes : close, onNo ? onNo : close);
}

void MessageBoxGem::SetInfo(int consumeNum, int getNum, const std::string& msg, Callback<> onOk) {
  SetAmounts(consumeNum, getNum, msg);
  if (buttonOk) OfferOk(*this, onOk ? onOk : Callback<>(this, &View::Close));
}
void MessageBoxGem::SetInfo(int consumeNum, int getNum, int consumeItemId, int getItemId, const std::string& msg,
                            Callback<> onOk) {
  SetIcons(consumeItemId, getItemId);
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
  SetIcons(consumeItemId, 0);
  SetAmounts(consumeNum, 0, msg);
  Show(*spriteGetIcon, false), Show(*labelGetNum, false), Show(*labelMsgTimes, true);
  labelMsgTimes->text = Loc::Str(data::ERId::LOC_PAN_MSG_BOX_CONSUME_AND_GET_CHALLENGE_TIMES);
  const std::string comma = data::LocalizationMgr::CurrentLanguage() == data::Language::EN ? ", " : "，";
  if (getTimesId == TIMES_CHALLENGE_ARENA_CD_TIME)
    labelGetDes->text = comma + Loc::Str(data::ERId::LOC_ARENA_REFRESH_CD);
  else if (getTimesId == TIMES_CHALLENGE_ELITE)
    labelGetDes->text = comma + Loc::Str(data::ERId::LOC_ELITE_LEVEL);
  Choose(std::move(onYes), std::move(onNo));
}

void MessageBoxGem::RepositionTable() {
  if (tableMsg) tableMsg->ArrangeLater();
}

}  // namespace ui
