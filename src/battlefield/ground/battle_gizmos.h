// Draws the developers' shapes that BattleGizmoConfig switches on over a battle, in every frame. The shapes that skills
// and marches draw by themselves (battle/map/debug_draw.h) appear along with them.
#pragma once
#include "engine/scene/type.h"

namespace battlefield {

class BattleGizmos : public engine::Component {
 public:
  void Started() override;  // reads the settings
  void Update() override;
};

}  // namespace battlefield
