/*
 * Answers which parts of the game are open to the player, and keeps the record of the tutorials,
 * dialogs and chapters already shown. The questions about features compare the player's level, VIP
 * level or passed map levels with the tables at the moment of the call, so no flag has to be
 * updated when the player advances. The questions about tutorials, dialogs and chapters read
 * mRecordInfo. The Update() overloads at the end write to that record once the server has accepted
 * a step, and pass the rewards and quests that came with it on to the rest of GameData.
 */
#include <algorithm>

#include "data/tables/Dialog.h"
#include "data/tables/Feature.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/Tutorial.h"
#include "proto/player.sproto.h"
#include "proto/tutorial.sproto.h"
#include "state/arena/arena_data.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/shops/explore_treasure.h"

namespace state {

using namespace data::ERId;

namespace {

int TroopsLevel(int mode) { return data::PlayModeAttackOnCsvData::KnightLevelRequiredFromArray(mode, 0); }

// The player's level that opens a feature; that of a drill stands in the drill's own row.
int LevelOf(int feature) {
  const data::FeatureRecord& row = data::FeatureCsvData::At(feature);
  // For these three, IdParam is a row of PlayModeAttackOn, and the level is read there; for any
  // other feature Param is the level itself.
  bool isTroopsMode =
      feature == FEATURE_UNLOCK_TROOPS || feature == FEATURE_UNLOCK_BATTLESOUL || feature == FEATURE_UNLOCK_GOLD;
  return isTroopsMode ? TroopsLevel(row.IdParam) : row.Param;
}

// The required level itself is enough: a feature of level 10 is open at level 10.
bool IsUnlocked(int feature) { return GameData::Player.Level >= LevelOf(feature); }
// Whether a feature is open that a level of the map opens.
bool IsWon(int feature) { return GameData::IsPassLevel(data::FeatureCsvData::IdParam(feature)); }

}  // namespace

// Tells whether the rise from originPlayerLevel to the present level crossed the feature's level.
// With a feature of level 10, going from 9 to 10 or from 8 to 12 gives true, while 10 to 11 gives
// false because it was open before. Call it after Player.Level has changed.
bool GameData::IsJustUnlocked(int feature, int originPlayerLevel) {
  return originPlayerLevel < LevelOf(feature) && IsUnlocked(feature);
}

bool GameData::IsDailyQuestUnlocked() { return IsUnlocked(FEATURE_UNLOCK_DAILYQUEST); }
bool GameData::IsCorpsChallengeUnlocked() { return IsUnlocked(FEATURE_UNLOCK_CORPS); }
bool GameData::IsEliteLevelUnlocked() { return IsUnlocked(FEATURE_UNLOCK_ELITELEVEL); }
bool GameData::IsTroopsChallengeUnlocked() { return IsUnlocked(FEATURE_UNLOCK_TROOPS); }
bool GameData::IsCrusadeChallengeUnlocked() { return IsUnlocked(FEATURE_UNLOCK_CRUSADE); }
bool GameData::IsArenaUnlocked() { return IsUnlocked(FEATURE_UNLOCK_ARENA); }
bool GameData::IsSkillTreeUnlocked() { return IsUnlocked(FEATURE_UNLOCK_ARMYTYPESKILLTREE); }
bool GameData::IsAttackOnBattleSoulUnlocked() { return IsUnlocked(FEATURE_UNLOCK_BATTLESOUL); }
bool GameData::IsAttackOnGoldUnlocked() { return IsUnlocked(FEATURE_UNLOCK_GOLD); }
bool GameData::IsGuildUnlocked() { return IsUnlocked(FEATURE_UNLOCK_GUILD); }
bool GameData::IsSparSlotUpUnlock() { return IsUnlocked(FEATURE_UNLOCK_SPAR_1); }
bool GameData::IsSparSlotDownUnlock() { return IsUnlocked(FEATURE_UNLOCK_SPAR_2); }
bool GameData::IsEmblemUnlock() { return IsUnlocked(FEATURE_UNLOCK_BADGE); }
bool GameData::IsUnlockGuildTeam() { return IsUnlocked(FEATURE_UNLOCK_TEAMTOURNAMEN); }
bool GameData::IsUnlockGuildArena() { return IsUnlocked(FEATURE_UNLOCK_GUILD_SPORTS); }
// The id is a row of PlayModeAttackOn, not a feature, so it goes to TroopsLevel() directly.
bool GameData::IsTroopsChallengeAttackUnlocked(int id) { return Player.Level >= TroopsLevel(id); }
// Param is compared with the VIP level here, not with the player's level.
bool GameData::IsExploreMealUnlock() { return Player.VIP >= data::FeatureCsvData::Param(FEATURE_UNLOCK_FEAST); }
// The comparison runs the other way round: the hand shows up to and including the level in the
// table, and disappears above it.
bool GameData::IsShowMapHand() { return Player.Level <= data::FeatureCsvData::Param(FEATURE_UNLOCK_BATTLE_FINGER); }

// These depend on a map level that was passed, so the player's own level has no say in them.
bool GameData::IsEquipmentUnlocked() { return IsWon(FEATURE_UNLOCK_EQUIPMENT); }
bool GameData::IsRushLevelUnlocked() { return IsWon(FEATURE_UNLOCK_RUSH); }
bool GameData::IsShopUnlocked() { return IsWon(FEATURE_UNLOCK_SHOP); }
// True only for a while: from the moment map 2 is the highest one until the level named by the
// feature is passed. It does not stay true for later maps.
bool GameData::IsChapterTwoUnlock() { return GetMaxMapId() == 2 && !IsWon(FEATURE_UNLOCK_MAPLEVEL_201); }
bool GameData::UnlockAutoArrange() { return IsPassLevel(LEVEL_107); }
bool GameData::UnlockAutobattle() { return GetMaxMapId() > 2; }
bool GameData::UnlockBattleDragLine() { return IsPassLevel(LEVEL_104); }

int GameData::GetCurrentTutorial() { return mRecordInfo->tutorial; }
int GameData::GetHomeDialog() { return mRecordInfo->homeDialog; }

bool GameData::IsTutorialShowed(int tutorialId) {
  // The id 0 stands for no tutorial, so it does not count as shown, whatever the list holds.
  return tutorialId != 0 && std::ranges::count(mRecordInfo->showedTutorial, tutorialId) > 0;
}

bool GameData::IsDialogShowed(int dialogId) {
  return dialogId != 0 && std::ranges::count(mRecordInfo->showedDialog, dialogId) > 0;
}

// Gives the chapter to present now, or 0. It is the highest map reached, not the one after the
// last shown: with chapter 1 shown and map 3 reached it gives 3, and chapter 2 is passed over.
int GameData::GetShouldShowChapter() {
  int reached = GetMaxMapId();
  return mRecordInfo->showedChapter < reached ? reached : 0;
}

// Finds the first dialog in the table for this trigger and level that has not been shown, or 0.
// Several dialogs on one trigger therefore come one per call, provided that each is recorded
// through the ShowedDialog answer in between.
int GameData::GetDialog(int levelId, std::string_view type) {
  for (const auto& [id, row] : data::DialogCsvData::Data) {
    if (row.TriggerType == type && row.TriggerParam == levelId && !IsDialogShowed(id)) return id;
  }
  return 0;
}

// Applies a finished tutorial step. While the server names a next step, only the current tutorial
// moves on; the id enters the shown list when no step follows. IsTutorialShowed() thus stays false
// for the steps in the middle of a chain.
void GameData::Update(const wire::CompleteTutorial::response& res, int tutorialId) {
  if (res.nextTutorialId != 0)
    mRecordInfo->tutorial = res.nextTutorialId;
  else
    mRecordInfo->showedTutorial.Set().push_back(tutorialId);

  if (tutorialId == TUTORIAL_UNLOCK_RANDOM_QUEST)
    UpdateRefreshRandomQuests(res.updatedMainQuests);
  else
    UpdateMainQuests(res.updatedMainQuests);
  UpdateDailyQuests(res.updatedDailyQuests);
  UpdateAddRewards(res.rewards);
  UpdateRemoveItems(res.consumeItems);
  // An upgrade made within the tutorial comes as a nested answer and takes the path of its own
  // overload.
  if (res.sparUpgradeRes) Update(*res.sparUpgradeRes);

  TakeIfSent(ExploreTreasureData.FreeTicketTime, res.freeTreasureTicketTime);
  ArenaData::BattleEndData& arena = mArena.EndBattleData;
  // A tutorial can bring a new best rank too. Only these fields of EndBattleData are set, unlike
  // after a real battle, which replaces it whole; HasData marks that there is something to show.
  if (res.newHighRankRewards.Has()) {
    arena.HasData = true;
    arena.NewHightRankRewards = res.newHighRankRewards;
    UpdateAddItems(res.newHighRankRewards);
  }
  // Without a new rank, both the best rank and the copy for the result keep their values.
  if (res.newHighRank.Has()) mArena.HistoryHighRank = arena.NewHighRank = res.newHighRank;
}

void GameData::Update(const wire::ShowedDialog::response& res, int dialogId) {
  // A dialog reported twice stands in the list twice, which changes nothing, because
  // IsDialogShowed() only asks whether the count is above 0.
  mRecordInfo->showedDialog.Set().push_back(dialogId);
  // Only the dialog that was waiting at home is cleared; a different one that waits there stays.
  if (mRecordInfo->homeDialog == dialogId) mRecordInfo->homeDialog = 0;
  UpdateAddRewards(res.rewards);
  UpdateQuestsMainFirst(res);
}

// From here on GetShouldShowChapter() gives 0 until a map above chapterId is reached.
void GameData::Update(const wire::ShowedChapter::response&, int chapterId) { mRecordInfo->showedChapter = chapterId; }

}  // namespace state
