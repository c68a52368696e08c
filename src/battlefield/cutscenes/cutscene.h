// A cut-scene of the Cutscene table on the field. Its template, "Cutscene/<PrefabName>", is made from
// Cutscene/Parts/Frame, which brings the sequencer, the black bars, the captions and the skip button.
//
//   if (engine::Sequencer* scene = LoadCutscene(id)) co_await Await<>([&](auto done) { PlayCutscene(*scene, done); });
#pragma once
#include "engine/run/sequencer.h"
#include "engine/widgets/buttons.h"

namespace battlefield {

// Makes a hidden copy of the cut-scene. Logs a warning and returns null when its record, template or sequencer is
// missing.
engine::Sequencer* LoadCutscene(int cutsceneId, engine::Object* parent = nullptr);
// Shows the cut-scene and plays it from the start, with its sounds and music. It stays visible afterwards.
void PlayCutscene(engine::Sequencer& cutscene, engine::Callback<> finished);
// Hides or shows all that stands on the battle's stage, which a cut-scene needs for itself. The ground stays.
void ShowField(bool shown);

// Offers the skip button from 3 seconds after the start until 3 seconds before the end.
class SkipCutscene : public engine::Component {
 public:
  PART(engine::Button, buttonSkip);
  PART(engine::Sequencer, cutscene);

  void Created() override { buttonSkip->click.Set(cutscene.Get(), &engine::Sequencer::Stop); }
  void Update() override;
};

}  // namespace battlefield
