// The podium on which the best heroes of the arena's first three players stand, with the players' names.
#pragma once
#include <vector>

#include "engine/scene/templates.h"
#include "features/home/buildings/building.h"

namespace features {

class BuildingArenaTopRank : public Building {
 public:
  PART(engine::Object, first, second, third);

  void UpdateHero();

 private:
  void ShowNextName();  // the places are too close for three names side by side, so these take turns

  size_t mTurn = 0;
  std::vector<engine::Ref<engine::Object>> mPlates;
};

}  // namespace features
