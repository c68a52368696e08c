// The money changer: gold for gems, a few times a day, and with luck several times as much.
#pragma once
#include <optional>

#include "engine/widgets/list.h"
#include "ui/effects/bonus.h"
#include "ui/view.h"

namespace features {

// One purchase in the list of results. Its template is Widget/Shop/GoldResult.
class WidgetBuyGoldResultUnit : public engine::Component {
 public:
  PART(engine::Label, labelLevel, labelCount);
  PART(engine::PlayTween, playTween);

  void SetInfo(int level, int64_t count);  // the multiplier, and the gold received
};

// The purchases made since the dialog opened, the newest first.
class WidgetBuyGoldResult : public engine::Component {
 public:
  PART(engine::PlayTween, playTween);  // group 101 brings it
  PART(engine::List, entries);
  PART(engine::Label, labelTotal);

  void Add(int level, int64_t count);  // adds a row; the first one shows the panel

 private:
  engine::Routine<> Appear();

  struct Entry {
    int level;
    int64_t count;
  };
  std::vector<Entry> mEntries;
};

class ViewBuyGold : public ui::View {
 public:
  PART(engine::Label, labelTimes, labelConsumeGemNum, labelGetGoldNum, getGoldFree, labelCritProb, labelVip,
       labelMaxCritRate);
  PART(engine::Button, buttonBuy);
  PART(engine::Object, hint);  // gives way to the results
  PART(ui::MsgBonus, msgBonus);
  PART(WidgetBuyGoldResult, widgetBuyGoldResult);

  engine::Routine<> OnTapConfirm();
  static std::optional<engine::Colour> LuckColour(int percent);  // null outside 0 to 99

  void OnStart() override;
  void UpdateInfo() override;

 private:
  void ShowOffer();
  void OfferGemShop();
  engine::Routine<> RestButton();

  int mEverBuyTimes = 0, mLeftBuyTimes = 0, mCurrentConsumeGemNum = 0;  // as they are shown
  bool mBuyEnable = true;
};

}  // namespace features
