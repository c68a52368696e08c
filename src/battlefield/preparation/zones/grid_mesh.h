#pragma once

#include <array>
#include <cstdint>

#include "engine/base/maths.h"

namespace battlefield {

// The tables from which the formation grid is drawn as one mesh: a cell of edge 1 with a border band, as a lattice of
// 4 x 4 points, row by row from the bottom left.
struct GridMeshHelper {
  static constexpr float BoardWidth = 0.3f;
  static constexpr float CellSize = 1;
  static constexpr float boardUV1 = 0.25f;
  static constexpr float boardUV2 = 0.75f;
  static constexpr float boardUV = 0.09f;
  static constexpr float halfBoardUV = 0.06f;  // how far the texture is pulled in at edges inside the grid

  using Lattice = std::array<engine::Vec2, 16>;
  static const Lattice GridVertexList;
  static const Lattice GridUVList;

  // A cell's quad: its corners in the lattice (bottom left, bottom right, top left, top right), and two triangles over
  // them, clockwise as seen from above.
  static constexpr std::array<std::int32_t, 4> GridMesh_1 = {0, 3, 12, 15};
  static constexpr std::array<std::uint8_t, 6> GridIndex_1 = {0, 2, 3, 0, 3, 1};
  static constexpr std::array<std::uint8_t, 4> GridUV_1 = {0, 3, 12, 15};
  static constexpr std::array<std::uint8_t, 4> GridColor_1 = {0, 0, 0, 0};

 private:
  static constexpr Lattice MakeLattice(std::array<float, 4> lines) {
    Lattice points{};
    for (int i = 0; i < 16; ++i) points[i] = {lines[i % 4], lines[i / 4]};
    return points;
  }
};

inline constexpr GridMeshHelper::Lattice GridMeshHelper::GridVertexList =
    MakeLattice({0, BoardWidth, CellSize - BoardWidth, CellSize});
inline constexpr GridMeshHelper::Lattice GridMeshHelper::GridUVList = MakeLattice({0, boardUV1, boardUV2, 1});

}  // namespace battlefield
