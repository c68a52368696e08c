// One level of the world map: who holds it, what it costs and may bring, and the ways into it, by battle or by rush.
#pragma once
#include "engine/widgets/images.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

class ViewLevelDetail : public ui::View {
 public:
  PART(engine::Sprite, titleBackground);
  PART(engine::Label, titleStage, titleNumber, titleElite);
  PART(engine::Label, titleChallenge, titleChallengeCount, titleEnergyCost, titleRushTicketCount);
  PART(engine::Label, labelDesc, labelExp, labelPlayerPower, labelAiPower, labelLeader, labelNoDrops);
  PART(engine::Button, buttonAddEntry, buttonBattle, buttonQuickBattle);
  PART(ui::WidgetItemInfo, enemyLeader);
  PART(engine::Picture, pictureLeader);
  PART(engine::Sprite, spriteTroop);        // shown instead of pictureLeader if no hero leads the enemy
  PART(engine::Sprite, spritePlayerPower);  // the player's share of both sides' fight power
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(rewardList);
  std::vector<engine::Ref<engine::Object>> FIELD(stars);

  void SetInfo(int levelId);  // needs a level that the player has reached
  int LevelId() const { return mLevelId; }
  void UpdateInfo() override;
  void OnStart() override;

  // Tutorials call these by name.
  engine::Routine<> OnTapBattle();
  engine::Routine<> OnTapQuickBattle();
  void OnTapAddEntry();

 private:
  void ShowDrops();
  void ShowLeader();
  void ShowPowers();
  engine::Routine<> BuyEntries(int price);

  int mLevelId = 0;
};

}  // namespace features
