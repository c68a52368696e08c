// What the player has gained, and what a box will hold.
#pragma once
#include "engine/widgets/bars.h"
#include "proto/shared.sproto.h"
#include "state/levels/corps_battle.h"
#include "state/player_data.h"
#include "state/wire.h"
#include "ui/items/item_grid.h"
#include "ui/view.h"

namespace features {

using Items = std::vector<QuillornSprotoType::Item>;
using SparGroups = std::vector<std::vector<QuillornSprotoType::Spar>>;

// The base of ViewRewards and ViewRewardsPopup. Both play their own tweens, so input stays free, and are destroyed in
// the frame in which they close.
class RewardSummary : public ui::View {
 public:
  PART(ui::ItemGrid, rewards);
  float FIELD(closeTime, 0);  // seconds

  void OnStart() override;

 protected:
  // One slot for each kind, in the order of their first mention, then one for each group of spars.
  void Fill(const Items& items, const SparGroups& spars);
  virtual void TimeIsUp() = 0;  // `closeTime` after its start
  engine::PartRef<engine::PlayTween> mRewardTween;
};

// With the player's renown, whose bar rises to what it is now; when he has risen a level, that is celebrated first. It
// can be dismissed after `closeTime`.
class ViewRewards : public RewardSummary {
 public:
  PART(engine::ProgressBar, sliderExp);
  PART(engine::Label, labelEarnExp, labelLevel);
  PART(engine::Object, expRoot, rewardsRoot);
  PART(engine::Object, rewardsWithoutExpPos);  // where the grid goes when no renown was gained
  PART(engine::Object, noRoom);                // shown when the player's purse is too full for any of it
  PART(engine::Button, buttonDismiss);

  // `oldPlayer` as he was before.
  void SetInfo(const Items& items, const state::PlayerData& oldPlayer) { SetInfo(items, {}, oldPlayer); }
  void SetInfo(const Items& items, const SparGroups& spars, const state::PlayerData& oldPlayer);
  void OnStart() override;

 private:
  void TimeIsUp() override;
  void RollExp();
  std::optional<float> mExpTo;
};

// A strip at the top of the screen, which closes by itself after `closeTime`. What the player opens next lies above it.
class ViewRewardsPopup : public RewardSummary {
 public:
  PART(engine::Sprite, strip);

  void MakeRoomFor(ui::View& popup);  // goes to the foot of the screen, above the popup, and closes with it
  void SetInfo(const Items& items, const state::PlayerData& oldPlayer) { SetInfo(items, {}, oldPlayer); }
  void SetInfo(const Items& items, const SparGroups& spars, const state::PlayerData& oldPlayer);

 private:
  void TimeIsUp() override { Close(); }
};

// The contents of boxes, from the tables.
class ViewRewardsPreview : public ui::View {
 public:
  PART(ui::ItemGrid, items);

  void SetInfo(const Items& list);
  void SetChestInfo(int treasureId);  // a star chest of the map: row of MapLevelChest
  void SetCorpChallengeRewardInfo(const state::CorpsBattleData::Level& corpBattle, bool isBigTreasure);
  void SetCursadeChanllengeRewardInfo(int level);      // stages of the crusade, from 1
  void SetDialyQuestRewardInfo(int level, int index);  // level of the player; index of the box, from 0
  void SetSignBoxInfo(int signBoxId);                  // a box of the guild's book, 1 to 4

 private:
  void Add(int id, int count);  // nothing for ids or counts of 0
};

}  // namespace features
