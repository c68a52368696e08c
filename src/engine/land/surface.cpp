#include "engine/land/surface.h"

#include <bit>
#include <map>

#include "engine/draw/light.h"
#include "engine/draw/mesh.h"

namespace engine {

void Surface::AddTriangle(int a, int b, int c, Vec3 outside) {
  const Vec3 from = vertices[size_t(a)], across = glm::cross(vertices[size_t(b)] - from, vertices[size_t(c)] - from);
  const float size = glm::length(across);
  if (size < 1e-6f) return;
  triangles.push_back({{a, b, c}, across * ((glm::dot(across, outside) < 0 ? -1 : 1) / size)});
}

namespace {

// One mesh. Faces side by side share their corners where place and colour are the same.
struct Part {
  Mesh* mesh = nullptr;
  std::array<int, 1024> latest{};  // one more than the index of a vertex, by its place

  void Add(Vec3 at, const Colour& colour) {
    const auto number = [](float value) { return std::bit_cast<uint32_t>(value); };
    uint32_t hash = number(at.x) * 0x8DA6B343u + number(at.y) * 0xD8163841u + number(at.z) * 0xCB1AB31Fu;
    int& index = latest[(hash ^ hash >> 15) >> 5 & 1023];
    if (index == 0 || mesh->vertices[size_t(index - 1)] != at || mesh->colours[size_t(index - 1)] != colour) {
      mesh->vertices.push_back(at);
      mesh->colours.push_back(colour);
      index = int(mesh->vertices.size());
    }
    mesh->triangles.push_back(index - 1);
  }
};

}  // namespace

void Surface::Build(Object& parent, Vec3 towardsSun, float square) const {
  std::map<std::pair<int, int>, Part> parts;
  for (const Triangle& triangle : triangles) {
    const Vec3 first = vertices[size_t(triangle.corners[0])];
    Part& part = parts[{int(std::floor(first.x / square)), int(std::floor(first.z / square))}];
    if (!part.mesh) {
      part.mesh = &Object::Make("faces", &parent).Add<Mesh>();
      part.mesh->material.shader = "Mesh/Painted";
    }
    const Colour light = Light::Current().On(triangle.normal, towardsSun);
    for (const int corner : triangle.corners) part.Add(vertices[size_t(corner)], colours[size_t(corner)] * light);
  }
}

}  // namespace engine
