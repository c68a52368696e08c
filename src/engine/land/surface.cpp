#include "engine/land/surface.h"

#include <bit>

#include "engine/land/land.h"

namespace engine {

// Faces side by side share their corners where place and colour are the same.
int Surface::Part::Share(Vec3 at, PackedColour colour) {
  const auto number = [](float value) { return std::bit_cast<uint32_t>(value); };
  const uint32_t hash = number(at.x) * 0x8DA6B343u + number(at.y) * 0xD8163841u + number(at.z) * 0xCB1AB31Fu;
  int& index = latest[(hash ^ hash >> 15) >> 5 & 1023];
  if (index == 0 || mesh->vertices[size_t(index - 1)] != at || mesh->colours[size_t(index - 1)] != colour) {
    mesh->vertices.push_back(at);
    mesh->colours.push_back(colour);
    index = int(mesh->vertices.size());
  }
  return index - 1;
}

Surface::Part& Surface::PartAt(Vec3 point) {
  Part& part = mParts[Floor(point.z / mSquare) * 0x10000 + Floor(point.x / mSquare)];
  if (!part.mesh) {
    part.mesh = &Object::Make("faces", &mParent).Add<Mesh>();
    part.mesh->material.shader = "Mesh/Painted";
  }
  return part;
}

void Surface::AddFan(std::span<const Corner> corners, Vec3 normal) {
  if (corners.size() < 3) return;
  Part& part = PartAt(corners[0].at);
  const Colour light = mLight.On(normal, mSun);
  const auto add = [&](size_t i) { return part.Share(corners[i].at, corners[i].colour * light); };
  const int first = add(0);
  int before = add(1);
  for (size_t i = 2; i < corners.size(); ++i) {
    const int next = add(i);
    for (const int index : {first, before, next}) part.mesh->triangles.push_back(index);
    before = next;
  }
}

void Surface::Add(const Standing& model) { PartAt(model.foot).models.push_back(model); }

void Surface::Put(const Standing& model, Mesh& mesh) const {
  const Carving& carving = *model.carving;
  const size_t first = mesh.vertices.size(), firstIndex = mesh.triangles.size();
  mesh.vertices.resize(first + carving.corners.size());
  mesh.colours.resize(first + carving.corners.size(), Colour());
  mesh.triangles.resize(firstIndex + carving.triangles.size());
  std::ranges::transform(carving.triangles, mesh.triangles.data() + firstIndex, [=](int i) { return int(first) + i; });

  const float sine = std::sin(glm::radians(model.turn)), cosine = std::cos(glm::radians(model.turn));
  const Vec3 sun{mSun.x * cosine - mSun.z * sine, mSun.y, mSun.z * cosine + mSun.x * sine};  // as the model sees it
  Vec3* const vertices = mesh.vertices.data() + first;
  PackedColour* const colours = mesh.colours.data() + first;
  int i = 0;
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
  for (const auto& [square, part] : std::exchange(mParts, {})) {
    Mesh& mesh = *part.mesh;
    size_t corners = mesh.vertices.size(), indices = mesh.triangles.size();
    for (const Standing& model : part.models) {
      corners += model.carving->corners.size();
      indices += model.carving->triangles.size();
    }
    mesh.vertices.reserve(corners);
    mesh.colours.reserve(corners);
    mesh.triangles.reserve(indices);
    for (const Standing& model : part.models) Put(model, mesh);
  }
}

}  // namespace engine
