/*
 * Fills the quest rows, chests and the offer from values handed in, choosing which buttons and
 * marks show for each state. Each SetInfo can run again on the same widget, so it sets both the
 * shown and the hidden parts. The seven-day widgets also look up what the player holds through
 * HeldMission, while taps go back to the screen through callbacks.
 */
#include "features/quests/daily/daily_widgets.h"

#include "data/tables/DailyQuest.h"
#include "data/tables/Item.h"
#include "features/quests/daily/daily_rules.h"
#include "features/shops/base/purchase.h"
#include "state/game_data.h"

namespace features {

using data::DailyQuestCsvData;
using data::Loc;
using state::GameData;

COMPONENT(features::WidgetRewardBoxInfo, engine::Component)
COMPONENT(features::WidgetDailyQuestInfo, engine::Component)
COMPONENT(features::WidgetMissionProgressInfo, engine::Component)
COMPONENT(features::WidgetSevenTargetBuyGold, engine::Component)

void WidgetRewardBoxInfo::SetInfo(int threshold, bool isBig, TreasureBoxState state, engine::Callback<> onTap) {
  const bool opened = state == TreasureBoxState::OPENED;
  labelText->text = std::to_string(threshold);
  spriteLight->SetActive(state == TreasureBoxState::CANOPEN);
  spriteTreasure->name = TreasureSprite(isBig, opened);
  spriteTreasure->alpha = opened ? 0.55f : 1;
  // Cleared first because the widget is reused: a chest that has just been opened would otherwise
  // keep the handler from its last SetInfo.
  buttonBox->click.Clear();
  if (!opened) buttonBox->click.Set(onTap);
}

// Sets no click handlers; ViewDailyQuest::ShowQuests attaches them to both buttons after this
// call.
void WidgetDailyQuestInfo::SetInfo(int number, const state::QuestData& quest) {
  const data::DailyQuestRecord& row = DailyQuestCsvData::At(quest.Id);
  labelNumber->text = std::to_string(number);
  labelName->text = Loc::Str(row.NameKey);
  labelDesc->text = Loc::Str(row.DesKey);
  labelProgress->text = fmt::format("{}/{}", quest.Progress, quest.ProgressTotal);
  questCompleted->SetActive(quest.Completed());
  buttonClaim->Show(quest.Completed());
  questProgressing->SetActive(!quest.Completed());
  buttonGoto->Show(!quest.Completed());

  const QuestRewards items = RewardsOf(row);
  FillRewardSlots(rewards, items);
  // Runs after FillRewardSlots to put the small icons and the "x" counts in place. Items and slots
  // may differ in number, so the loop stops at the shorter: 3 items in 2 slots touch 2.
  for (size_t i = 0; i < std::min(items.size(), rewards.size()); ++i) {
    rewards[i]->spriteIcon->name = GetItemSpriteName(int(items[i].id));
    rewards[i]->labelNum->text = fmt::format("x{}", items[i].count);
  }
}

void WidgetMissionProgressInfo::SetInfo(const state::MissionProgressData& mission, engine::Callback<> onTap,
                                        bool isOpen) {
  using enum state::MissionCompleteState;
  const state::MissionCompleteState state = mission.CompleteState();
  const bool expired = GameData::IsSevenLimitExpire(), running = isOpen && !expired;
  labelMissionName->text = mission.MissionName;
  labelProgress->text = fmt::format("{}/{}", mission.ProgressCurrent, mission.ProgressTotal);
  // Progress is shown only for a mission the player holds; otherwise the numbers come from the
  // table row alone.
  tableProgress->SetActive(HeldMission(mission.Id) != nullptr);
  // A reward can be claimed whether or not the seven days are over, while the goto button and the
  // claimed mark need an open day within the limit.
  buttonReward->Show(state == CANREWARD);
  buttonGoto->Show(state == NOTCOMPLETE && running);
  getRewarded->SetActive(state == REWARDED && running);
  disabelButtonReward->SetActive(state != CANREWARD && expired && !isOpen);
  labelLock->Show(!isOpen);
  buttonReward->click.Set(onTap);
  buttonGoto->click.Set(onTap);
  FillRewardSlots(rewardInfos, RewardsOf(DailyQuestCsvData::At(mission.Id)));
}

void WidgetSevenTargetBuyGold::SetInfo(int offer, engine::Callback<> onPurchase, bool isOpen) {
  const data::DailyQuestRecord& row = DailyQuestCsvData::At(offer);
  const auto held = HeldMission(offer);
  // For an offer, Accepted on the held entry means that it has been bought. An offer not held
  // counts as not bought.
  const bool bought = held && held->Accepted;
  const int price = row.Condition_Factor_2;
  labelName->text = Loc::Str(data::ItemCsvData::NameKey(row.Reward1));
  // In an offer's row the two condition factors are prices, old then new, whereas in a mission's
  // row the first is the goal.
  labelOldPrice->text = std::to_string(row.Condition_Factor_1);
  labelNewPrice->text = std::to_string(price);
  itemInfo->SetItemInfo(row.Reward1, row.RewardNum1);
  buttonPurchase->Show(isOpen && !bought);
  // After the limit an unbought offer keeps its button in sight, but disabled.
  buttonPurchase->SetEnabled(isOpen && !GameData::IsSevenLimitExpire());
  disableButtonPurchase->SetActive(isOpen && bought);
  labelLock->Show(!isOpen);
  // Captures by copy, since the price and callback are needed at a tap long after this call has
  // returned.
  buttonPurchase->click.Set(this, [=] {
    if (purchase::Affords({data::ERId::ITEM_CRYSTAL, price})) onPurchase();
  });
}

}  // namespace features
