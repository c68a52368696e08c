/*
 * Looks up the fixed facts of a board quest in the table MainQuest and remembers on the device
 * what the player has seen of it. The memory is one number for each quest with a bit for each Seen
 * value; SetSeen and ForgetSeen save the store only when they change something.
 */
#include "state/quests/quest_data.h"

#include "core/save_store.h"
#include "data/tables/MainQuest.h"

namespace state {

using core::VellSave, data::MainQuestCsvData;

bool QuestData::IsMainQuest() const { return MainQuestCsvData::QuestType(Id) == "Main"; }
bool QuestData::IsRandomQuest() const { return MainQuestCsvData::QuestType(Id) == "Random"; }
int QuestData::Chapter() const { return MainQuestCsvData::Chapter(Id); }
int QuestData::ConditionParamId() const { return MainQuestCsvData::ConditionParamId(Id); }
int QuestData::OfferDialogId() const { return MainQuestCsvData::NPC_Offer_Text(Id); }
int QuestData::CompletedDialogId() const { return MainQuestCsvData::NPC_Complete_Text(Id); }

// The key is the row's name in the table, not its number. Renaming a row loses what was seen.
std::string_view QuestData::GetLocalStoreKey() const { return MainQuestCsvData::RecordIdValue.at(Id); }

bool QuestData::HaveSeen(Seen what) const {
  return VellSave::GetSaveObj(VellSave::QUEST_SAVE).GetInt(GetLocalStoreKey()) & what;
}

void QuestData::SetSeen(Seen what) const {
  if (HaveSeen(what)) return;
  core::VellSaveObject& store = VellSave::GetSaveObj(VellSave::QUEST_SAVE);
  // Keeps the bit that is already there: DetailPage, 1, joined with CompleteAnim, 2, stores 3.
  store.SetInt(GetLocalStoreKey(), store.GetInt(GetLocalStoreKey()) | what);
  VellSave::Save(VellSave::QUEST_SAVE);
}

void QuestData::ForgetSeen() const {
  core::VellSaveObject& store = VellSave::GetSaveObj(VellSave::QUEST_SAVE);
  // Without an entry there is nothing to delete, and the save is spared.
  if (!store.HasKey(GetLocalStoreKey())) return;
  store.DeleteKey(GetLocalStoreKey());
  VellSave::Save(VellSave::QUEST_SAVE);
}

}  // namespace state
