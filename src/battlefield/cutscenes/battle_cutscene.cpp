/*
 * Loads the opening cut-scene, hidden, when the map is set up, swaps it with the field while it
 * plays, and destroys it with the map. The end of a battle only hides it.
 */
#include "battlefield/cutscenes/battle_cutscene.h"

#include "battlefield/cutscenes/cutscene.h"
#include "battlefield/flow/battle_manager.h"
#include "core/save_store.h"
#include "data/tables/Cutscene.h"

namespace battlefield {

COMPONENT(battlefield::BattleCutscene, engine::Component)

static bool IsCutsceneSeen(int cutsceneId) {
  const auto& keys = data::CutsceneCsvData::RecordIdValue;
  // An id without a record counts as unseen; `LoadCutscene` then returns null for it.
  return keys.contains(cutsceneId) &&
         core::VellSave::GetSaveObj(core::VellSave::BATTLE_SAVE).HasKey(keys.at(cutsceneId));
}

void BattleCutscene::OnInitMap() {
  const int id = BattleManager::Instance().initData.StartBattleCutsceneId;
  if (id > 0 && !IsCutsceneSeen(id)) mCutscene = LoadCutscene(id, &GetObject());
}

void BattleCutscene::PlayCutscene(engine::Callback<> ended) {
  ShowField(false);
  battlefield::PlayCutscene(*mCutscene, ended);
}

void BattleCutscene::OnEndPlayCutScene() {
  if (!mCutscene || !mCutscene->GetObject().ActiveSelf()) return;
  // Cleared before the stop, so that the stop cannot call `ended`.
  mCutscene->finished.Clear();
  mCutscene->Stop();
  mCutscene->Show(false);
  ShowField(true);
}

void BattleCutscene::OnDeinitMap() {
  if (mCutscene) mCutscene->GetObject().DestroyNow();
  mCutscene = nullptr;
}

}  // namespace battlefield
