// The rows and chests of the day's quests and of the first seven days. They show what they are given; their screens
// make the calls.
#pragma once
#include "engine/widgets/images.h"
#include "features/quests/quest_common.h"

namespace features {

enum class TreasureBoxState { NOTOPEN = 1, CANOPEN, OPENED };

// A chest on a bar of completed quests.
class WidgetRewardBoxInfo : public engine::Component {
 public:
  PART(engine::Label, labelText);
  PART(engine::Object, spriteLight);
  PART(engine::Sprite, spriteTreasure);
  PART(engine::Button, buttonBox);

  // An opened chest takes no taps.
  void SetInfo(int threshold, bool isBig, TreasureBoxState state, engine::Callback<> onTap);
};

class WidgetDailyQuestInfo : public engine::Component {
 public:
  PART(engine::Label, labelNumber, labelName, labelProgress, labelDesc);
  PART(engine::Button, buttonClaim, buttonGoto);
  PART(engine::Object, questCompleted, questProgressing);
  RewardSlots FIELD(rewards);

  void SetInfo(int number, const state::QuestData& quest);
};

class WidgetMissionProgressInfo : public engine::Component {
 public:
  PART(engine::Label, labelMissionName, labelProgress, labelLock);
  PART(engine::Button, buttonReward, buttonGoto);
  PART(engine::Object, tableProgress, disabelButtonReward, getRewarded);
  RewardSlots FIELD(rewardInfos);

  // `isOpen`: its day has come. Both buttons call `onTap`.
  void SetInfo(const state::MissionProgressData& mission, engine::Callback<> onTap, bool isOpen);
};

// A day's item at half its price.
class WidgetSevenTargetBuyGold : public engine::Component {
 public:
  PART(engine::Label, labelName, labelOldPrice, labelNewPrice, labelLock);
  PART(engine::Button, buttonPurchase);
  PART(engine::Object, disableButtonPurchase);
  PART(ui::WidgetItemInfo, itemInfo);

  // `offer` is a row of DailyQuest. `onPurchase` runs only when the player has the gems.
  void SetInfo(int offer, engine::Callback<> onPurchase, bool isOpen);
};

}  // namespace features
