/*
 * Builds the meshes of the solids on first use and draws many instances of a mesh in one call. Add
 * sorts instances by pass, solid and detail; Draw walks these lists in pass order, sets the state
 * with Begin, gets the mesh from Built and streams the list as instance attributes. The meshes are
 * shared by all batches and live until Free; building and freeing both need the GL context. A mesh
 * holds cores and normals, while sizes and edge radii come with the instances.
 */
#include "engine/draw/figures.h"

#include "engine/draw/shaders.h"

namespace engine {

namespace {

struct Vertex {
  Vec3 core;  // -1 to 1: which corner, edge or face it belongs to
  Vec3 normal;
};

struct SolidMesh {
  std::vector<Vertex> vertices;
  // With 16 bits a mesh may have at most 65536 vertices; the finest box has 6 * 10 * 10 = 600.
  std::vector<uint16_t> indices;

  // A grid of vertices, `across` in each of `rows` rows.
  void AddGrid(int rows, int across, const std::function<Vertex(int row, int column)>& at) {
    const int first = int(vertices.size());
    for (int row = 0; row < rows; ++row)
      for (int column = 0; column < across; ++column) vertices.push_back(at(row, column));
    for (int row = 0; row + 1 < rows; ++row)
      for (int column = 0; column + 1 < across; ++column) {
        const int a = first + row * across + column, b = a + across;
        AddTriangle(a, b, a + 1);
        AddTriangle(a + 1, b, b + 1);
      }
  }
  void AddTriangle(int a, int b, int c) {
    // Around the middle of a foot or top, two corners are the same, and the triangle has no area.
    const auto same = [&](int i, int j) {
      // Both must match: round an edge, vertices share a core and differ in the normal alone, and
      // their triangles are needed.
      return vertices[size_t(i)].core == vertices[size_t(j)].core &&
             vertices[size_t(i)].normal == vertices[size_t(j)].normal;
    };
    if (same(a, b) || same(b, c) || same(a, c)) return;
    for (const int index : {a, b, c}) indices.push_back(uint16_t(index));
  }
};

}  // namespace

// A box of six faces. Each reaches round its edges half way to the next face, in `steps` steps.
static SolidMesh MakeBox(int steps) {
  SolidMesh shape;
  const int count = 2 * (steps + 1);
  // Gives the core and the way from the middle of the face, -1 to 1. One step gives (-1, -1), (-1,
  // 0), (1, 0), (1, 1): the middle two span the flat part, the outer pairs an edge each.
  const auto along = [&](int i) {
    return i <= steps ? std::pair(-1.0f, float(i) / float(std::max(steps, 1)) - 1)
                      : std::pair(1.0f, float(i - steps - 1) / float(std::max(steps, 1)));
  };
  for (int axis = 0; axis < 3; ++axis)
    for (const float side : {-1.0f, 1.0f})
      shape.AddGrid(count, count, [&](int row, int column) {
        // Columns run backwards on the negative side, so that opposite faces wind alike seen from
        // outside and culling treats them the same.
        const auto [coreU, u] = along(side > 0 ? column : count - 1 - column);
        const auto [coreV, v] = along(row);
        Vertex vertex;
        vertex.core[axis] = vertex.normal[axis] = side;
        vertex.core[(axis + 1) % 3] = coreU;
        vertex.core[(axis + 2) % 3] = coreV;
        // Without steps there is no edge to round: only the light runs over it.
        const float tilt = glm::quarter_pi<float>();
        // The tangent makes the steps equal in angle. At u = 1 it is 1, a tilt of 45 degrees,
        // which the neighbouring face reaches from its side, so that the two meet without a gap.
        vertex.normal[(axis + 1) % 3] = steps ? std::tan(u * tilt) : coreU * 0.5f;
        vertex.normal[(axis + 2) % 3] = steps ? std::tan(v * tilt) : coreV * 0.5f;
        vertex.normal = glm::normalize(vertex.normal);
        return vertex;
      });
  return shape;
}

// A round solid, made of rings from the middle of the foot to the middle of the top, with `steps` rings over each edge
// and `middle` along the side.
static SolidMesh MakeRound(int around, int steps, int middle) {
  struct Ring {
    float width, height, slope;  // of the core, and the normal's angle above the horizontal
  };
  std::vector<Ring> rings{{0, -1, -90}};
  // The core stays in place while the normal turns from straight down to level: 2 steps give the
  // slopes -90, -45 and 0.
  for (int i = 0; i <= steps; ++i) rings.push_back({1, -1, -90 + 90.0f * float(i) / float(steps)});
  for (int i = 1; i < middle; ++i) rings.push_back({1, -1 + 2.0f * float(i) / float(middle), 0});
  for (int i = 0; i <= steps; ++i) rings.push_back({1, 1, 90.0f * float(i) / float(steps)});
  rings.push_back({0, 1, 90});
  SolidMesh shape;
  shape.AddGrid(int(rings.size()), around + 1, [&](int row, int column) {
    const Ring& ring = rings[size_t(row)];
    // The last column repeats the first, and the remainder gives it exactly the same angle, so the
    // seam closes.
    const float angle = -float(column % around) / float(around) * glm::two_pi<float>(),
                slope = glm::radians(ring.slope);
    const Vec3 out{std::cos(angle), 0, std::sin(angle)};
    return Vertex{out * ring.width + Vec3(0, ring.height, 0), out * std::cos(slope) + Vec3(0, std::sin(slope), 0)};
  });
  return shape;
}

namespace {

struct BuiltShape {
  GLuint vertices = 0, indices = 0;
  int count = 0;
};
std::array<std::array<BuiltShape, FigureBatch::Details>, 3> built;

}  // namespace

static const BuiltShape& Built(int solid, int detail) {
  BuiltShape& shape = built[size_t(solid)][size_t(detail)];
  if (shape.count) return shape;
  static constexpr int boxSteps[] = {0, 1, 4}, around[] = {6, 12, 32}, edge[] = {1, 2, 6}, middle[] = {4, 8, 24};
  // Only a tube gets rings along its side, as a bend needs vertices there; a round solid goes
  // straight from foot to top.
  const SolidMesh made = Solid(solid) == Solid::Box ? MakeBox(boxSteps[detail])
                                                    : MakeRound(around[detail], edge[detail],
                                                                Solid(solid) == Solid::Tube ? middle[detail] : 1);
  glGenBuffers(1, &shape.vertices);
  glBindBuffer(GL_ARRAY_BUFFER, shape.vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(made.vertices.size() * sizeof(Vertex)), made.vertices.data(),
               GL_STATIC_DRAW);
  glGenBuffers(1, &shape.indices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shape.indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(made.indices.size() * 2), made.indices.data(), GL_STATIC_DRAW);
  shape.count = int(made.indices.size());
  return shape;
}

void FigureBatch::Free() {
  for (auto& details : built)
    for (BuiltShape& shape : details) {
      if (shape.vertices) glDeleteBuffers(1, &shape.vertices);
      if (shape.indices) glDeleteBuffers(1, &shape.indices);
      // Zeroes the count too, so that Built makes the shape anew when it is next drawn.
      shape = {};
    }
}

void FigureBatch::Clear() {
  for (auto& solids : mLists)
    for (auto& details : solids)
      for (auto& list : details) list.clear();
}

bool FigureBatch::Empty() const {
  for (const auto& solids : mLists)
    for (const auto& details : solids)
      for (const auto& list : details)
        if (!list.empty()) return false;
  return true;
}

// Sets the GL state of a pass before its first call.
static void Begin(FigureBatch::Pass pass) {
  using Pass = FigureBatch::Pass;
  // Indexed by pass, so the order must follow the enum; the comparison with Pass::Lined below
  // relies on that order too.
  static constexpr Shaders::Figures shaders[] = {Shaders::Figures::Solid, Shaders::Figures::Fading,
                                                 Shaders::Figures::Solid, Shaders::Figures::Outline};
  Shaders::UseFigures(shaders[int(pass)]);
  // Outlines are the insides of larger copies, seen only around the figures they belong to.
  gl::SetState({.depthTest = true, .depthWrite = true, .cull = GLenum(pass == Pass::Outline ? GL_FRONT : GL_BACK)});
  if (pass < Pass::Lined) return;
  glEnable(GL_STENCIL_TEST);
  // Lined pieces write 1 where they pass the depth test, and outlines are drawn only where that
  // bit is missing, so no outline runs across a lined piece.
  glStencilFunc(pass == Pass::Lined ? GL_ALWAYS : GL_NOTEQUAL, 1, 1);
  glStencilOp(GL_KEEP, GL_KEEP, pass == Pass::Lined ? GL_REPLACE : GL_KEEP);
}

void FigureBatch::Draw() {
  static gl::Stream stream(GL_ARRAY_BUFFER);
  // Outline has to come after Lined, whose stencil marks it reads.
  for (const Pass pass : {Pass::Solid, Pass::Fading, Pass::Lined, Pass::Outline}) {
    bool begun = false;
    for (int solid = 0; solid < 3; ++solid)
      for (int detail = 0; detail < Details; ++detail) {
        const auto& list = mLists[size_t(pass)][size_t(solid)][size_t(detail)];
        if (list.empty()) continue;
        if (!std::exchange(begun, true)) Begin(pass);
        const BuiltShape& shape = Built(solid, detail);
        // Built binds the buffers only when it makes them, so they are bound here each time.
        glBindBuffer(GL_ARRAY_BUFFER, shape.vertices);
        gl::Point({{0, 3, GL_FLOAT, false, offsetof(Vertex, core)}, {1, 3, GL_FLOAT, false, offsetof(Vertex, normal)}},
                  sizeof(Vertex));
        stream.Write(list.data(), list.size() * sizeof(SolidInstance));
        // Attribute 5 reads radius along with halfSize, and 6 reads top, bend, grown and shine, so
        // these fields must stay next to each other in this order.
        gl::PointInstances({{2, 4, GL_FLOAT, false, offsetof(SolidInstance, rows)},
                            {3, 4, GL_FLOAT, false, offsetof(SolidInstance, rows) + sizeof(Vec4)},
                            {4, 4, GL_FLOAT, false, offsetof(SolidInstance, rows) + 2 * sizeof(Vec4)},
                            {5, 4, GL_FLOAT, false, offsetof(SolidInstance, halfSize)},
                            {6, 4, GL_FLOAT, false, offsetof(SolidInstance, top)},
                            {7, 4, GL_UNSIGNED_BYTE, true, offsetof(SolidInstance, colour)},
                            {8, 4, GL_UNSIGNED_BYTE, true, offsetof(SolidInstance, glow)}},
                           sizeof(SolidInstance));
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shape.indices);
        glDrawElementsInstanced(GL_TRIANGLES, shape.count, GL_UNSIGNED_SHORT, nullptr, GLsizei(list.size()));
        gl::Count(shape.count / 3 * int(list.size()));
      }
  }
  // Lined and Outline leave the test on, which would affect whatever is drawn next.
  glDisable(GL_STENCIL_TEST);
}

}  // namespace engine
