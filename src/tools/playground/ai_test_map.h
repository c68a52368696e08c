// The playground's view of the map: the battle's own (VisBattleMap) with its grid, and a readout of what lies under
// the pointer. It sits on the object tagged "BattleMap". Grid and readout stay as they are across restarts.
#pragma once
#include "engine/scene/type.h"

namespace battle {
class BattleMap;
}

namespace battlefield {
class VisBattleMap;
}

namespace tools {

class AiTestMap : public engine::Component {
 public:
  bool FIELD(showGrid, false), FIELD(showDebugInfo, true);

  void Init(const battle::BattleMap& data);
  battlefield::VisBattleMap& View() const;  // has the size, and tints the scenery

  void DisplayMapGrid() { ShowGrid(true); }
  void HideMapGrid() { ShowGrid(false); }
  void ShowGrid(bool shown);
  void DisplayMapDebugInfo() { showDebugInfo = true; }
  void HideMapDebugInfo() { showDebugInfo = false; }
  void DrawDebugInfo() const;  // from a panel
};

}  // namespace tools
