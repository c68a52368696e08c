// Draws over a battle what BattleGizmoConfig switches on, anew in every frame. What skills and marches draw by
// themselves (battle/map/debug_draw.h) is seen along with it.
#pragma once
#include "engine/scene/type.h"

namespace battlefield {

class BattleGizmos : public engine::Component {
 public:
  void Started() override;  // reads the settings
  void Update() override;
};

}  // namespace battlefield
