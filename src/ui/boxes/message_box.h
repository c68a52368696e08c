// Popups that ask: a plain text, what something costs, what is exchanged for what. Fill a box once, right after Show().
// Any callback may be left empty.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/layout.h"
#include "ui/view.h"

namespace ui {

// The callback runs, then the box closes. The close button closes it without one.
class MessageBox : public View {
 public:
  PART(engine::Label, labelMsg, labelOk, labelNo, labelYes);
  PART(engine::Button, buttonYes, buttonNo, buttonOk);
  PART(engine::Sprite, spriteMsgPlate);  // behind the message

  void SetInfo(const std::string& msg, engine::Callback<> onOk);
  void SetInfo(const std::string& msg, engine::Callback<> onYes, engine::Callback<> onNo);  // without close button
  // These replace the default captions of the buttons.
  void SetOkText(const std::string& ok) { labelOk->text = ok; }
  void SetYesNoTexts(const std::string& yes, const std::string& no);
  void HideButtonClose() { buttonClose->Show(false); }
  // Shows the message in white on a dark plate, for texts whose markup has bright colours.
  void InitLableMsgColor();

  void OnStart() override;
};

// What an action costs. Closes as MessageBox does.
class MessageBoxConsume : public View {
 public:
  PART(engine::Sprite, spriteItemIcon);
  PART(engine::Label, labelMsgCustom, labelMsg, labelConsumeNum, labelUseOver, labelTextLeft, labelTextRight);
  PART(engine::Button, buttonYes, buttonNo, buttonOk);
  PART(engine::Table, tableBuyInfo);  // icon, amount and the texts around them

  // Yes or No.
  void SetInfo(int itemId, int consumeNum, const std::string& msg, engine::Callback<> onYes, engine::Callback<> onNo);
  // Asks to buy tries. With `timesLimit` it shows `msg` and words around the amount; without, the template's question.
  void SetTimesInfo(int itemId, int consumeNum, bool timesLimit, const std::string& msg, engine::Callback<> onYes,
                    engine::Callback<> onNo);
  // The same with a text of the caller's instead of the question.
  void SetCustomInfo(int itemId, int consumeNum, const std::string& msg, engine::Callback<> onYes,
                     engine::Callback<> onNo);
  // Notices with one button: the first shows the item's icon, the second says that something is used up.
  void SetNotice(int itemId, const std::string& msg, engine::Callback<> onOk);
  void SetUseOver(const std::string& msg, engine::Callback<> onOk);

  void OnStart() override;

 private:
  void Ask(int itemId, int consumeNum, bool limited, engine::Callback<> onYes, engine::Callback<> onNo);
  void Tell(const std::string& msg, engine::Callback<> onOk);
};

// What is paid and what is received for it. A button with a callback leaves the box open: the caller closes it when it
// is done. One without closes it.
class MessageBoxGem : public View {
 public:
  enum Times { TIMES_CHALLENGE_ELITE = 0, TIMES_CHALLENGE_ARENA_CD_TIME = 1 };

  PART(engine::Label, labelGetDes, labelConsumeNum, labelGetNum, labelMsg, labelMsgTimes);
  PART(engine::Sprite, spriteConsumeIcon, spriteGetIcon);
  PART(engine::Button, buttonYes, buttonNo);
  OPTIONAL_PART(engine::Button, buttonOk);

  // One button.
  void SetInfo(int consumeNum, int getNum, const std::string& msg, engine::Callback<> onOk = {});
  void SetInfo(int consumeNum, int getNum, int consumeItemId, int getItemId, const std::string& msg,
               engine::Callback<> onOk = {});
  // Yes or No.
  void SetInfo(int consumeNum, int getNum, int consumeItemId, int getItemId, const std::string& msg,
               engine::Callback<> onYes, engine::Callback<> onNo);
  // Offers more tries, or the end of a waiting time, instead of an item.
  void SetTimesInfo(int consumeNum, int consumeItemId, int getTimesId, const std::string& msg, engine::Callback<> onYes,
                    engine::Callback<> onNo);

 private:
  void SetAmounts(int consumeNum, int getNum, const std::string& msg);
  void SetIcons(int consumeItemId, int getItemId);
  void Choose(engine::Callback<> onYes, engine::Callback<> onNo);
};

}  // namespace ui
