// Holds the cut-scene with which a level opens its fight, unless the player has seen it, and hides the field while it
// plays. A restart within the scene plays it again.
#pragma once
#include "battlefield/flow/battle_part.h"
#include "engine/run/sequencer.h"

namespace battlefield {

class BattleCutscene : public engine::Component, public BattlePart {
 public:
  void OnInitMap() override;
  bool HasCutscene() const override { return bool(mCutscene); }
  void PlayCutscene(engine::Callback<> ended) override;
  void OnEndPlayCutScene() override;
  void OnDeinitBattle() override { OnEndPlayCutScene(); }
  void OnDeinitMap() override;

 private:
  engine::Ref<engine::Sequencer> mCutscene;
};

}  // namespace battlefield
