#include "engine/draw/mesh.h"

#include "engine/draw/atlas_store.h"
#include "engine/draw/shaders.h"
#include "engine/draw/shape.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Mesh, Visible, (material))

namespace {

struct MeshVertex {
  Vec3 at;
  Vec2 uv;
  uint32_t colour;
};

}  // namespace

Mesh::~Mesh() {
  if (!mVertices || !gl::ready || mContext != gl::context) return;
  glDeleteBuffers(1, &mVertices);
  glDeleteBuffers(1, &mIndices);
}

void Mesh::Clear() {
  vertices.clear();
  uvs.clear();
  colours.clear();
  triangles.clear();
  Changed();
}

void Mesh::Upload() const {
  if (mContext != gl::context) {
    glGenBuffers(1, &mVertices);
    glGenBuffers(1, &mIndices);
    mContext = gl::context;
    mStale = true;
  }
  glBindBuffer(GL_ARRAY_BUFFER, mVertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mIndices);
  if (!std::exchange(mStale, false)) return;

  std::vector<MeshVertex> packed(vertices.size());
  for (size_t i = 0; i < packed.size(); ++i)
    packed[i] = {vertices[i], i < uvs.size() ? uvs[i] : Vec2(0), i < colours.size() ? Pack(colours[i]) : ~0u};
  std::vector<uint32_t> indices;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const auto inside = [&](int index) { return index >= 0 && size_t(index) < packed.size(); };
    if (inside(triangles[i]) && inside(triangles[i + 1]) && inside(triangles[i + 2]))
      indices.insert(indices.end(), triangles.begin() + ptrdiff_t(i), triangles.begin() + ptrdiff_t(i) + 3);
  }
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(packed.size() * sizeof(MeshVertex)), packed.data(), GL_DYNAMIC_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_DYNAMIC_DRAW);
  mCount = int(indices.size());
}

void Mesh::Measure() const {
  mClear = std::ranges::any_of(colours, [](const Colour& colour) { return colour.a < 1; });
  Vec3 low{1e9f}, high{-1e9f};
  for (const Vec3 vertex : vertices) {
    low = glm::min(low, vertex);
    high = glm::max(high, vertex);
  }
  mMiddle = (low + high) / 2.0f;
  mRadius = vertices.empty() ? 0 : glm::length(high - low) / 2;
}

bool Mesh::Seen(const SceneView& view) const {
  if (material.shader == "Mesh/Sky") return true;
  const Mat4& world = GetObject().World();
  const float scale = std::max({glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2]))});
  return view.Sees(Vec3(world * Vec4(mMiddle, 1)), mRadius * scale);
}

bool Mesh::IsSolid() const { return !mClear && !material.texture && !material.additive && material.GetColour().a >= 1; }

void Mesh::Draw(SceneView& view) {
  if (triangles.empty()) return;
  if (std::exchange(mUnmeasured, false)) Measure();
  if (!Seen(view)) return;
  const bool inDepth = view.InDepth(*this);
  mDrawnSolid = IsSolid() && inDepth;
  if (mDrawnSolid) return view.meshes.push_back(this);
  view.Add(*this, [this, inDepth](const InterfacePlace&) { DrawNow(inDepth); });
}

void Mesh::DrawNow(bool inDepth) const {
  Upload();
  gl::Point({{0, 3, GL_FLOAT, false, offsetof(MeshVertex, at)},
             {1, 2, GL_FLOAT, false, offsetof(MeshVertex, uv)},
             {2, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, colour)}},
            sizeof(MeshVertex));
  gl::SetState({.depthTest = inDepth, .depthWrite = mDrawnSolid, .blend = !mDrawnSolid});
  Shaders::UseMesh(material, GetObject().World());
  glBindTexture(GL_TEXTURE_2D_ARRAY, material.texture ? material.texture->Id(true) : Atlas::TextureId());
  glDrawElements(GL_TRIANGLES, mCount, GL_UNSIGNED_INT, nullptr);
  gl::Count(mCount / 3);
}

}  // namespace engine
