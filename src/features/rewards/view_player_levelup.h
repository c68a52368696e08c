// Celebrates a new level of the player, then the first feature that it has opened.
#pragma once
#include "engine/widgets/images.h"
#include "state/player_data.h"
#include "ui/view.h"

namespace features {

class ViewPlayerLevelup : public ui::View {
 public:
  PART(engine::Label, labelLevel, labelOldEnergy, labelNewEnergy, labelOldEnergyFull, labelNewEnergyFull,
       labelOldHeroMaxLevel, labelNewHeroMaxLevel);

  void SetInfo(const state::PlayerData& oldPlayer);  // as he was before he rose
  void OnStart() override;

 private:
  void ShowNewFeature();
  int mOldPlayerLevel = 0;
};

// Names the new feature. The view appears at once, and only its button closes it.
class ViewNewFeatureUnlock : public ui::View {
 public:
  PART(engine::Label, labelName, labelUse);
  PART(engine::Sprite, spriteIcon);
  PART(engine::Button, buttonGoto);

  void SetInfo(int feature);  // a row of Feature that a level of the player opens
  void OnStart() override;
  void Goto();  // to the home screen, out of everything that lies over it; from a battle, home

 private:
  bool mIsEliteLevel = false;
};

}  // namespace features
