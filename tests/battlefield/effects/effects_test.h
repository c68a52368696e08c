// The stage of tests/battlefield/figures/stage_test.h with effects, projectiles and texts.
#pragma once
#include "battlefield/effects/effects_manager.h"
#include "battlefield/projectiles/vis_projectile_pool.h"
#include "battlefield/texts/battle_text_manager.h"
#include "tests/battlefield/figures/stage_test.h"

namespace battlefield {

class EffectsTest : public StageTest {
 protected:
  ~EffectsTest() override { projectiles.Clear(); }

  // What the battle manager does at a restart, with a new field.
  void Restart() {
    for (BattlePart* part : std::initializer_list<BattlePart*>{&texts, &effects, &projectiles}) part->OnDeinitBattle();
    field.reset();
    field.emplace();
  }

  EffectsManager& effects = stage->Effects->Add<EffectsManager>();
  VisProjectilePool& projectiles = stage->Projectile->Add<VisProjectilePool>();
  BattleTextManager& texts = stage->BattleText->Add<BattleTextManager>();
};

}  // namespace battlefield
