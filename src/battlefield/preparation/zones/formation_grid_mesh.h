// A flat grid of map cells as one mesh, in which single cells can be coloured: the template "BattleMap/FormationGrid".
// Its texture is the frame of one cell; neighbours share one line of it.
#pragma once
#include <span>

#include "battle/map/cells.h"
#include "engine/draw/mesh.h"
#include "engine/scene/type.h"

namespace battlefield {

class FormationGridMesh : public engine::Component {
 public:
  void Show(int width, int height, engine::Colour colour);
  void Hide() { GetObject().SetActive(false); }

  void ChangeColor(engine::Colour colour);
  void ChangeColor(int x, int y, engine::Colour colour);  // throws for a cell outside the grid
  // Colours two sets of cells. The second set wins, and all other cells become invisible.
  void ChangeColor(std::span<const battle::CellCoord> set1, engine::Colour colour1,
                   std::span<const battle::CellCoord> set2, engine::Colour colour2);

 private:
  battle::CellRange mCells;
};

}  // namespace battlefield
