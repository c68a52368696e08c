#include "engine/land/carving.h"

namespace engine {

namespace {

// One solid, formed as the figures' shader forms it (engine/draw/shaders.cpp).
class Carver {
 public:
  Carver(const SolidInstance& look, const Mat4& place, Colour colour, Surface& surface)
      : mLook(look), mPlace(place), mColour(colour), mSurface(surface) {}

  // Edges that would hardly be seen are left sharp.
  void Box() {
    const bool bevelled = mLook.radius > 0.06f * glm::length(mLook.halfSize);
    for (int axis = 0; axis < 3; ++axis)
      for (const float side : {-1.0f, 1.0f}) {
        if (axis == 1 && side < 0) continue;  // it stands on its foot
        Vec3 normal{0};
        normal[axis] = side;
        std::array<Vec3, 4> cores;
        for (int i = 0; i < 4; ++i) {
          cores[size_t(i)][axis] = side;
          cores[size_t(i)][(axis + 1) % 3] = i == 1 || i == 2 ? 1.0f : -1.0f;
          cores[size_t(i)][(axis + 2) % 3] = i >= 2 ? 1.0f : -1.0f;
        }
        std::array<int, 4> corners;
        for (size_t i = 0; i < 4; ++i) corners[i] = bevelled ? Add(cores[i], normal) : AddSharp(cores[i]);
        Quad(corners[0], corners[1], corners[2], corners[3]);
      }
    if (bevelled) Bevels();
  }

  void Round(bool bent) {
    const float scale = glm::length(Vec3(mPlace[0])), thick = std::max(mLook.halfSize.x, mLook.halfSize.z) * scale;
    if (std::min(mLook.halfSize.x, mLook.halfSize.z) * scale < 0.07f) return Blade(bent ? 3 : 1);
    const int around = thick < 0.15f ? 4 : thick < 0.3f ? 5 : thick < 1 ? 6 : 8;
    const bool ball = mLook.radius > 0.5f * std::min(mLook.halfSize.x, mLook.halfSize.y);
    struct Ring {
      float height, slope;
    };
    std::vector<Ring> rings;
    if (ball && thick > 0.8f) rings.push_back({-1, -50});
    rings.push_back({-1, ball ? 0.0f : -20.0f});
    for (int i = 1; bent && i < 5; ++i) rings.push_back({-1 + 0.4f * float(i), 0});
    if (!ball || thick > 0.15f) rings.push_back({1, ball ? 0.0f : 20.0f});
    if (ball) rings.push_back({1, 50});
    int before = -1;
    for (const Ring& ring : rings) {
      const int first = int(mSurface.vertices.size());
      for (int i = 0; i < around; ++i) {
        const float angle = (float(i) + 0.5f) / float(around) * glm::two_pi<float>(), slope = glm::radians(ring.slope);
        const Vec3 out{std::cos(angle), 0, std::sin(angle)};
        Add(out + Vec3(0, ring.height, 0), out * std::cos(slope) + Vec3(0, std::sin(slope), 0));
      }
      for (int i = 0; before >= 0 && i < around; ++i) {
        const int next = (i + 1) % around;
        Quad(before + i, before + next, first + next, first + i);
      }
      before = first;
    }
    if (mLook.top < 0.1f) return;
    const int middle = Add({0, 1, 0}, {0, 1, 0});
    for (int i = 0; i < around; ++i) Triangle(before + i, before + (i + 1) % around, middle);
  }

  // Leaves and stalks: seen from both sides, pointed by their `top`.
  void Blade(int pieces) {
    const Vec3 side = mLook.halfSize.x > mLook.halfSize.z ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
    int before = -1;
    for (int i = 0; i <= pieces; ++i) {
      const Vec3 core{0, -1 + 2 * float(i) / float(pieces), 0};
      const int one = AddSharp(core - side), other = AddSharp(core + side);
      if (i > 0) {
        mSurface.AddQuad(before, before + 1, other, one, {0, 1, 0});
        // The light shines through leaves: both sides are as bright as the upper one.
        for (size_t j = mSurface.triangles.size() - 2; j < mSurface.triangles.size(); ++j)
          mSurface.triangles[j].normal = glm::normalize(mSurface.triangles[j].normal + Vec3(0, 2, 0));
      }
      before = one;
    }
  }

 private:
  int Add(Vec3 core, Vec3 normal) { return AddAt(core * (mLook.halfSize - mLook.radius) + normal * mLook.radius); }
  int AddSharp(Vec3 core) { return AddAt(core * mLook.halfSize); }
  int AddAt(Vec3 at) {
    const Vec3 size = mLook.halfSize;
    const float up = at.y / size.y * 0.5f + 0.5f, width = Lerp(1.0f, mLook.top, up);
    at.x *= width;
    at.z *= width;
    if (mLook.bend != 0) {
      const float turn = 2 * size.y / mLook.bend, angle = at.y / turn;
      at = {turn - (turn - at.x) * std::cos(angle), (turn - at.x) * std::sin(angle), at.z};
    }
    const float light = Lerp(0.84f, 1.06f, up);
    return mSurface.Add(Vec3(mPlace * Vec4(at, 1)), mColour * Colour{light, light, light, 1});
  }
  void Triangle(int a, int b, int c) {
    const std::vector<Vec3>& at = mSurface.vertices;
    mSurface.AddTriangle(a, b, c, at[size_t(a)] + at[size_t(b)] + at[size_t(c)] - 3.0f * Vec3(mPlace[3]));
  }
  void Quad(int a, int b, int c, int d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }

  // The upper edges and the upright ones, where the light catches.
  void Bevels() {
    const auto edge = [&](Vec3 from, Vec3 to, Vec3 one, Vec3 other) {
      Quad(Add(from, one), Add(to, one), Add(to, other), Add(from, other));
    };
    for (const float s : {-1.0f, 1.0f}) {
      edge({-1, 1, s}, {1, 1, s}, {0, 1, 0}, {0, 0, s});
      edge({s, 1, -1}, {s, 1, 1}, {0, 1, 0}, {s, 0, 0});
      for (const float t : {-1.0f, 1.0f}) {
        edge({s, -1, t}, {s, 1, t}, {s, 0, 0}, {0, 0, t});
        Triangle(Add({s, 1, t}, {s, 0, 0}), Add({s, 1, t}, {0, 1, 0}), Add({s, 1, t}, {0, 0, t}));
      }
    }
  }

  const SolidInstance& mLook;
  Mat4 mPlace;
  Colour mColour;
  Surface& mSurface;
};

}  // namespace

void Carve(const ModelData& model, const Mat4& place, Colour tint, Surface& into) {
  std::vector<Mat4> bones;
  for (const ModelData::Bone& bone : model.bones)
    bones.push_back((bone.parent < 0 ? place : bones[size_t(bone.parent)]) * bone.fixed *
                    Placed(bone.rest.at, bone.rest.turn, bone.rest.scale));
  for (const ModelData::Piece& piece : model.pieces) {
    Carver carver(piece.look, (piece.bone < 0 ? place : bones[size_t(piece.bone)]) * piece.place,
                  model.ColourOf(piece.colour, "player") * tint, into);
    piece.solid == Solid::Box ? carver.Box() : carver.Round(piece.solid == Solid::Tube);
  }
}

}  // namespace engine
