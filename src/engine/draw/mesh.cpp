/*
 * Draws a surface from lists that other code fills. Draw measures the lists after a change, skips
 * a mesh out of sight, and either queues it among the solid meshes or adds a callback to the view.
 * DrawNow does the GL work later and uploads only what is stale. The view holds a bare pointer in
 * both cases, so the mesh must live until the view is drawn.
 */
#include "engine/draw/mesh.h"

#include "engine/draw/atlas_store.h"
#include "engine/draw/shaders.h"
#include "engine/draw/shape.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Mesh, Visible, (material))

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

// Writes `count` values into the bound vertex buffer; `rest` fills up a list that is shorter.
template <class T>
static void SendList(size_t offset, const std::vector<T>& list, size_t count, const T& rest) {
  if (list.size() >= count)
    return glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset), GLsizeiptr(count * sizeof(T)), list.data());
  // Pads a copy, so the public list stays as it was. With 10 vertices and 4 colours, 6 white ones
  // follow. The second call finds the full count and sends it.
  std::vector<T> filled = list;
  filled.resize(count, rest);
  SendList(offset, filled, count, rest);
}

void Mesh::Upload() const {
  // A new context has none of the old buffers, so new ones are made and the lists sent again.
  if (mContext != gl::context) {
    glGenBuffers(1, &mVertices);
    glGenBuffers(1, &mIndices);
    mContext = gl::context;
    mStale = true;
  }
  // Bound even when nothing is stale: DrawNow relies on both bindings.
  glBindBuffer(GL_ARRAY_BUFFER, mVertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mIndices);
  if (!std::exchange(mStale, false)) return;

  // The lists go as they are, one after the other.
  mSent = vertices.size();
  mSentUvs = !uvs.empty();
  // Positions take 12 bytes, colours 4, texture points 8. For 100 vertices the colours start at
  // 1200, the texture points at 1600, and the whole is 2400 bytes. The offsets count from mSent,
  // which therefore is set first.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(UvsAt() + (mSentUvs ? mSent * sizeof(Vec2) : 0)), nullptr, GL_DYNAMIC_DRAW);
  SendList(0, vertices, mSent, Vec3(0));
  SendList(ColoursAt(), colours, mSent, PackedColour());
  if (mSentUvs) SendList(UvsAt(), uvs, mSent, Vec2(0));

  // A negative index turns into a huge size_t and fails the same test.
  const auto inside = [&](int index) { return size_t(index) < mSent; };
  // Leaves out an unfinished last triangle: 8 indices become 6.
  std::span<const int> indices(triangles.data(), triangles.size() / 3 * 3);
  std::vector<int> whole;
  if (!std::ranges::all_of(indices, inside)) {
    for (auto face = indices.begin(); face != indices.end(); face += 3)
      if (std::all_of(face, face + 3, inside)) whole.insert(whole.end(), face, face + 3);
    indices = whole;
  }
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size_bytes()), indices.data(), GL_DYNAMIC_DRAW);
  mCount = int(indices.size());
}

void Mesh::Measure() const {
  mClear = std::ranges::any_of(colours, [](PackedColour colour) { return colour.Alpha() < 255; });
  Vec3 low{1e9f}, high{-1e9f};
  for (const Vec3 vertex : vertices) {
    low = glm::min(low, vertex);
    high = glm::max(high, vertex);
  }
  // Half the diagonal of the bounding box serves as radius: a box of 6 by 8 by 0 gives 5. Without
  // vertices the two limits cancel out to a middle of 0.
  mMiddle = (low + high) / 2.0f;
  mRadius = vertices.empty() ? 0 : glm::length(high - low) / 2;
}

bool Mesh::Seen(const SceneView& view) const {
  if (material.shader == "Mesh/Sky") return true;
  const Mat4& world = GetObject().World();
  // The longest axis counts, so that the ball still holds all vertices under uneven scaling.
  const float scale = std::max({glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2]))});
  return view.Sees(Vec3(world * Vec4(mMiddle, 1)), mRadius * scale);
}

bool Mesh::IsSolid() const { return !mClear && !material.texture && !material.additive && material.GetColour().a >= 1; }

void Mesh::Draw(SceneView& view) {
  if (triangles.empty()) return;
  // Must come before Seen and IsSolid, which use the results.
  if (std::exchange(mUnmeasured, false)) Measure();
  if (!Seen(view)) return;
  const bool inDepth = view.InDepth(*this);
  mDrawnSolid = IsSolid() && inDepth;
  if (mDrawnSolid) return view.meshes.push_back(this);
  view.Add(*this, [this, inDepth](const InterfacePlace&) { DrawNow(inDepth); });
}

void Mesh::DrawNow(bool inDepth) const {
  // Comes first, because UvsAt, ColoursAt and mSentUvs below depend on what was sent.
  Upload();
  // With a stride of 0 the values of each list lie side by side. Without its list a texture point reads as 0.
  const gl::Attribute place{0, 3, GL_FLOAT, false, 0}, uv{1, 2, GL_FLOAT, false, UvsAt()},
      colour{2, 4, GL_UNSIGNED_BYTE, true, ColoursAt()};
  mSentUvs ? gl::Point({place, uv, colour}, 0) : gl::Point({place, colour}, 0);
  gl::SetState({.depthTest = inDepth, .depthWrite = mDrawnSolid, .blend = !mDrawnSolid});
  Shaders::UseMesh(material, GetObject().World());
  glBindTexture(GL_TEXTURE_2D_ARRAY, material.texture ? material.texture->Id(true) : Atlas::TextureId());
  glDrawElements(GL_TRIANGLES, mCount, GL_UNSIGNED_INT, nullptr);
  gl::Count(mCount / 3);
}

}  // namespace engine
