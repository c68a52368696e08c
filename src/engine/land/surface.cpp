/*
 * Gathers flat faces and standing models, then sorts them by square of the ground into one mesh
 * each. Faces get their light as they are added, in AddFan(); models are turned, scaled and lit
 * only in Finish(), straight into the mesh. Finish() counts first, makes the meshes next and fills
 * them in parallel last.
 */
#include "engine/land/surface.h"

#include <bit>

#include "engine/base/parallel.h"
#include "engine/land/land.h"

namespace engine {

// Row and column share one number, so row 2, column 3 is 0x20003. It is unique while the columns
// in use span fewer than 65536.
int Surface::SquareAt(Vec3 point) const { return Floor(point.z / mSide) * 0x10000 + Floor(point.x / mSide); }

// Faces side by side share their corners where place and colour are the same.
int Surface::Faces::Part::Share(Vec3 at, PackedColour colour) {
  const auto number = [](float value) { return std::bit_cast<uint32_t>(value); };
  const uint32_t hash = number(at.x) * 0x8DA6B343u + number(at.y) * 0xD8163841u + number(at.z) * 0xCB1AB31Fu;
  // Each slot remembers only the latest corner that fell into it, as its index plus one, so 0
  // means empty. When two corners compete for a slot, the older one is forgotten and may be stored
  // again: that costs memory but never joins different corners.
  int& index = latest[(hash ^ hash >> 15) >> 5 & 1023];
  if (index == 0 || vertices[size_t(index - 1)] != at || colours[size_t(index - 1)] != colour) {
    vertices.push_back(at);
    colours.push_back(colour);
    index = int(vertices.size());
  }
  return index - 1;
}

Surface::Faces::Part& Surface::Faces::PartAt(int square) {
  const auto found = std::ranges::find(mParts, square, &Part::square);
  return found == mParts.end() ? mParts.emplace_back(Part{.square = square}) : *found;
}

void Surface::Faces::AddFan(std::span<const Corner> corners, Vec3 normal) {
  if (corners.size() < 3) return;
  // The whole fan goes to the square of its first corner, even if it reaches over the edge. A fan
  // is never cut.
  Part& part = PartAt(mSurface.SquareAt(corners[0].at));
  const Colour light = mSurface.mLight.On(normal, mSurface.mSun);
  const auto add = [&](size_t i) { return part.Share(corners[i].at, corners[i].colour * light); };
  const int first = add(0);
  int before = add(1);
  // Each further corner makes a triangle with the first and the one before it, so 5 corners give 3
  // triangles.
  for (size_t i = 2; i < corners.size(); ++i) {
    const int next = add(i);
    for (const int index : {first, before, next}) part.triangles.push_back(index);
    before = next;
  }
}

void Surface::Put(const Faces::Part& part, Mesh& mesh) const {
  const int first = int(mesh.vertices.size());
  mesh.vertices.insert(mesh.vertices.end(), part.vertices.begin(), part.vertices.end());
  mesh.colours.insert(mesh.colours.end(), part.colours.begin(), part.colours.end());
  for (const int index : part.triangles) mesh.triangles.push_back(first + index);
}

void Surface::Put(const Standing& model, Mesh& mesh) const {
  const Carving& carving = *model.carving;
  const size_t first = mesh.vertices.size(), firstIndex = mesh.triangles.size();
  mesh.vertices.resize(first + carving.corners.size());
  mesh.colours.resize(first + carving.corners.size(), Colour());
  mesh.triangles.resize(firstIndex + carving.triangles.size());
  std::ranges::transform(carving.triangles, mesh.triangles.data() + firstIndex, [=](int i) { return int(first) + i; });

  const float sine = std::sin(glm::radians(model.turn)), cosine = std::cos(glm::radians(model.turn));
  // Turning the sun back once saves turning the normal of every face. With a turn of 90 degrees, a
  // sun along x is seen by the model along z.
  const Vec3 sun{mSun.x * cosine - mSun.z * sine, mSun.y, mSun.z * cosine + mSun.x * sine};  // as the model sees it
  Vec3* const vertices = mesh.vertices.data() + first;
  PackedColour* const colours = mesh.colours.data() + first;
  int i = 0;
  // Faces lie in the order of their corners, and `end` is one past a face's last corner, so `i`
  // runs on from face to face.
  for (const Carving::Face& face : carving.faces) {
    const Colour light = mLight.On(face.normal, sun) * model.tint;
    for (; i < face.end; ++i) {
      const auto& [at, colour] = carving.corners[size_t(i)];
      vertices[i] = model.foot + Vec3(at.x * cosine + at.z * sine, at.y, at.z * cosine - at.x * sine) * model.scale;
      colours[i] = colour * light;
    }
  }
}

void Surface::Finish() {
  struct Square {
    int place;
    std::vector<const Faces::Part*> faces;
    std::vector<const Standing*> models;
    Mesh* mesh = nullptr;
    size_t corners = 0, indices = 0;
  };
  // The squares point into mFaces and mModels, so nothing may be added to the surface while this
  // runs. A reference from at() holds only until the next call, which may move the squares.
  std::vector<Square> squares;
  const auto at = [&](int place) -> Square& {
    const auto found = std::ranges::find(squares, place, &Square::place);
    return found == squares.end() ? squares.emplace_back(Square{.place = place}) : *found;
  };
  for (const Faces& faces : mFaces)
    for (const Faces::Part& part : faces.mParts) {
      Square& square = at(part.square);
      square.faces.push_back(&part);
      square.corners += part.vertices.size();
      square.indices += part.triangles.size();
    }
  for (const Standing& model : mModels) {
    Square& square = at(SquareAt(model.foot));
    square.models.push_back(&model);
    square.corners += model.carving->corners.size();
    square.indices += model.carving->triangles.size();
  }

  for (Square& square : squares) {
    // Objects are made here, one after another, because they all join the same parent. The threads
    // below then each write to a mesh of their own.
    square.mesh = &Object::Make("faces", &mParent).Add<Mesh>();
    square.mesh->material.shader = "Mesh/Painted";
    square.mesh->vertices.reserve(square.corners);
    square.mesh->colours.reserve(square.corners);
    square.mesh->triangles.reserve(square.indices);
  }
  InParallel(int(squares.size()), [&](int i) {
    const Square& square = squares[size_t(i)];
    for (const Faces::Part* part : square.faces) Put(*part, *square.mesh);
    for (const Standing* model : square.models) Put(*model, *square.mesh);
  });
}

}  // namespace engine
