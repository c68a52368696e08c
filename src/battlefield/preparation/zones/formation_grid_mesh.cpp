/*
 * Builds one quad of four vertices and two triangles for each cell, row by row from the bottom
 * left. Show() must run first: it sets the cell range and the vertices on which the colour calls
 * rely. Colours lie on the vertices, so a cell changes its look without a rebuild of the grid.
 */
#include "battlefield/preparation/zones/formation_grid_mesh.h"

#include "battlefield/preparation/zones/grid_mesh.h"

namespace battlefield {

COMPONENT(battlefield::FormationGridMesh, engine::Component)

// The texture is pulled in at a line that lies between two cells.
static float FrameCoordinate(float corner, int cell, int cellCount) {
  // In a row of 3 cells the texture runs from 0 to 0.94, from 0.06 to 0.94 and from 0.06 to 1.
  if (corner == 0) return cell == 0 ? 0 : GridMeshHelper::halfBoardUV;
  return cell == cellCount - 1 ? 1 : 1 - GridMeshHelper::halfBoardUV;
}

void FormationGridMesh::Show(int width, int height, engine::Colour colour) {
  GetObject().SetActive(true);
  mCells = {{}, width, height};
  engine::Mesh& mesh = *Get<engine::Mesh>();
  mesh.Clear();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // The indices come before the cell's vertices, while the vertex count is still the number of
      // its first one: the second cell starts at 4.
      for (const int index : GridMeshHelper::GridIndex_1) mesh.triangles.push_back(int(mesh.vertices.size()) + index);
      for (const int point : GridMeshHelper::GridMesh_1) {
        const engine::Vec2 corner = GridMeshHelper::GridVertexList[point];
        mesh.vertices.emplace_back(float(x) + corner.x, 0, float(y) + corner.y);
        mesh.uvs.emplace_back(FrameCoordinate(corner.x, x, width), FrameCoordinate(corner.y, y, height));
      }
    }
  }
  ChangeColor(colour);
}

void FormationGridMesh::ChangeColor(engine::Colour colour) {
  engine::Mesh& mesh = *Get<engine::Mesh>();
  mesh.colours.assign(mesh.vertices.size(), colour);
  mesh.Changed();
}

void FormationGridMesh::ChangeColor(int x, int y, engine::Colour colour) {
  if (!mCells.IsInRange({x, y})) throw std::out_of_range(fmt::format("The grid has no cell {}, {}", x, y));
  engine::Mesh& mesh = *Get<engine::Mesh>();
  // Each cell owns 4 neighbouring colours. In a grid 3 wide, cell 2, 1 starts at 4 * (1 * 3 + 2) =
  // 20.
  std::fill_n(mesh.colours.begin() + 4 * (y * mCells.Width + x), 4, colour);
  mesh.Changed();
}

void FormationGridMesh::ChangeColor(std::span<const battle::CellCoord> set1, engine::Colour colour1,
                                    std::span<const battle::CellCoord> set2, engine::Colour colour2) {
  ChangeColor({0, 0, 0, 0});
  for (const battle::CellCoord cell : set1) ChangeColor(cell.X, cell.Y, colour1);
  for (const battle::CellCoord cell : set2) ChangeColor(cell.X, cell.Y, colour2);
}

}  // namespace battlefield
