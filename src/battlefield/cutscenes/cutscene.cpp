/*
 * Makes, starts and skips cut-scenes. `LoadCutscene` prepares a hidden sequencer whose cues go to
 * the sound and music managers, `PlayCutscene` shows and starts it, and `SkipCutscene` keeps its
 * button up to date. None of them calls `ShowField`: whoever plays a cut-scene hides the field and
 * brings it back.
 */
#include "battlefield/cutscenes/cutscene.h"

#include "battlefield/stage.h"
#include "data/tables/BGM.h"
#include "data/tables/Cutscene.h"
#include "data/tables/Sfx.h"
#include "engine/base/log.h"
#include "engine/scene/templates.h"
#include "ui/roots.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"

namespace battlefield {

COMPONENT(battlefield::SkipCutscene, engine::Component)

static void SoundCutsceneCue(const engine::SequenceCue& cue) {
  // Cues hold the names of records, and `at` throws for a name that the table lacks.
  if (!cue.sound.empty()) ui::SFXManager::Instance().Play(data::SfxCsvData::IdRecordValue.at(cue.sound));
  if (!cue.music.empty()) ui::BGMManager::Instance().Play(data::BGMCsvData::IdRecordValue.at(cue.music), -1, 0);
}

engine::Sequencer* LoadCutscene(int cutsceneId, engine::Object* parent) {
  engine::Object* object = nullptr;
  if (data::CutsceneCsvData::RecordIdValue.contains(cutsceneId)) {
    ui::Roots::Scene();  // the interface's camera comes with the first root, and must not be hidden with the cut-scene
    object = engine::Templates::TryMake("Cutscene/" + data::CutsceneCsvData::PrefabName(cutsceneId), parent);
  }
  auto* cutscene = object ? object->Get<engine::Sequencer>() : nullptr;
  if (!cutscene) {
    engine::Log::Warning("cut-scene {} cannot be played", cutsceneId);
    if (object) object->DestroyNow();
    return nullptr;
  }
  cutscene->Show(false);
  // Added once for each copy, not in `PlayCutscene`, where a replay would add it again and double
  // the sounds.
  cutscene->cued.Add(&SoundCutsceneCue);
  return cutscene;
}

void PlayCutscene(engine::Sequencer& cutscene, engine::Callback<> finished) {
  cutscene.finished.Set(finished);
  cutscene.Show(true);
  cutscene.Play();
}

void ShowField(bool shown) {
  if (const Stage* stage = Stage::Find())
    for (const auto& root : {stage->Units, stage->Towers, stage->Projectile, stage->Effects, stage->BattleText})
      root->SetActive(shown);
}

void SkipCutscene::Update() {
  constexpr float Margin = 3;  // seconds
  const float time = cutscene->RunningTime();
  // Under 6 seconds the two margins leave no time between them, so the button then stays until the
  // end. Of 20 seconds it shows from 3 to 17, of 5 seconds from 3 on.
  const bool tooShortToHide = cutscene->duration < 2 * Margin;
  buttonSkip->Show(time >= Margin && (tooShortToHide || cutscene->duration - time >= Margin));
}

}  // namespace battlefield
