// The view of the cells on which the player may put his troops. All are invisible at first, and each change of look is
// a short fade.
#pragma once
#include <map>

#include "battle/map/prepare_grid.h"
#include "engine/draw/sprite2d.h"
#include "engine/scene/templates.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace battlefield {

// One cell: three sprites above each other. Each is shown in the colour that the template gives it.
class VisBattlePrepareCellGrid : public engine::Component {
 public:
  PART(engine::Sprite2D, inactiveGrid, activeGrid, selectedGrid);

  void ChangeToInactive();
  void ChangeToActive();
  void ChangeToClear();  // active, and not selected
  void Selected() { mSelectedFade.Backward(); }
  void Unselected() { mSelectedFade.Forward(); }

  void Created() override;

 private:
  engine::Tween mInactiveFade, mActiveFade, mSelectedFade;  // playing one forward hides its sprite
};

class VisBattlePrepareGrid : public engine::Component {
 public:
  engine::Template FIELD(cellTemplate);

  void Init(const battle::BattlePrepareGrid& data);
  void Deinit();

  void ShowGreyGrids();   // the usual look; removes all highlights
  void ShowGreenGrids();  // the look of possible destinations
  // These three throw for a cell that the player may not use.
  void Highlight(int id) { UsableCell(id, "select").Selected(); }
  void Dehighlight(int id) { UsableCell(id, "unselected").Unselected(); }
  void HightLightTutorial(int id);  // uses the tutorial's frame, which the cell keeps

 private:
  VisBattlePrepareCellGrid& UsableCell(int id, std::string_view action) const;

  std::map<int, engine::Ref<VisBattlePrepareCellGrid>> mUsableCells;
};

}  // namespace battlefield
