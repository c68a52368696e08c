/*
 * Turns a model's boxes and round solids into flat faces with corners, normals and colours.
 * Carvings::Of first finds where the pieces stand at rest and at which scales a round one changes
 * its shape, then builds one carving for each span between those scales when it is asked for, and
 * keeps it. A Carver adds one piece: its shape methods choose points of a cube from -1 to 1, AddAt
 * tapers, bends and places them, and Triangle gathers them into faces. The scale only chooses the
 * detail; corners stay in the model's own size.
 */
#include "engine/land/carving.h"

namespace engine {

namespace {

// Where a round piece changes its shape: half its width, in world units.
constexpr float Leaf = 0.07f, Twig = 0.15f, Branch = 0.3f, Bush = 0.8f, Crown = 1;

// One solid, formed as the figures' shader forms it (engine/draw/shaders.cpp).
class Carver {
 public:
  Carver(const SolidInstance& look, const Mat4& place, Colour colour, Carving& into)
      : mLook(look), mPlace(place), mColour(colour), mInto(into) {}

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

  // Stacks rings of points from foot to top, joins each to the one before and closes the top with
  // a fan; the foot stays open. The limits used here have to be those in LimitsOfShapes, or scales
  // that need different shapes would share a carving.
  void Round(bool bent, float modelScale) {
    const float scale = glm::length(Vec3(mPlace[0])) * modelScale,
                thick = std::max(mLook.halfSize.x, mLook.halfSize.z) * scale;
    if (std::min(mLook.halfSize.x, mLook.halfSize.z) * scale < Leaf) return Blade(bent ? 3 : 1);
    const int around = thick < Twig ? 4 : thick < Branch ? 5 : thick < Crown ? 6 : 8;
    const bool ball = mLook.radius > 0.5f * std::min(mLook.halfSize.x, mLook.halfSize.y);
    struct Ring {
      float height, slope;
    };
    // `slope` is the angle in degrees by which a ring's normals point up. A straight ball with
    // half a width of 0.5 has the slopes 0, 0 and 50, and from 0.8 on one of -50 below them.
    std::vector<Ring> rings;
    if (ball && thick >= Bush) rings.push_back({-1, -50});
    rings.push_back({-1, ball ? 0.0f : -20.0f});
    for (int i = 1; bent && i < 5; ++i) rings.push_back({-1 + 0.4f * float(i), 0});
    if (!ball || thick >= Twig) rings.push_back({1, ball ? 0.0f : 20.0f});
    if (ball) rings.push_back({1, 50});
    int before = -1;
    for (const Ring& ring : rings) {
      const int first = int(mPoints.size());
      for (int i = 0; i < around; ++i) {
        // The half step turns flat sides towards the axes: four points stand at 45, 135, 225 and
        // 315 degrees.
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
        // The light shines through leaves: both sides are as bright as the upper one.
        const size_t first = mInto.faces.size();
        Triangle({before, before + 1, other}, {0, 1, 0});
        Triangle({before, other, one}, {0, 1, 0});
        for (Carving::Face& face : std::span(mInto.faces).subspan(first)) {
          const bool upright = face.normal.y < 1e-3f;  // then rounding would choose the upper side
          face.normal = upright ? Vec3(0, 1, 0) : glm::normalize(face.normal + Vec3(0, 2, 0));
        }
      }
      before = one;
    }
  }

 private:
  // A core, smaller by the radius, with the radius laid around it: at half sizes of 1 and a radius
  // of 0.1 the core corner (1, 1, 1) gives (0.9, 1, 0.9) with the normal upwards and (1, 0.9, 0.9)
  // with the one along x.
  int Add(Vec3 core, Vec3 normal) { return AddAt(core * (mLook.halfSize - mLook.radius) + normal * mLook.radius); }
  int AddSharp(Vec3 core) { return AddAt(core * mLook.halfSize); }
  int AddAt(Vec3 at) {
    const Vec3 size = mLook.halfSize;
    const float up = at.y / size.y * 0.5f + 0.5f, width = Lerp(1.0f, mLook.top, up);
    at.x *= width;
    at.z *= width;
    if (mLook.bend != 0) {
      // Lays the height along an arc of `bend` radians in all. With half a height of 1 and a bend
      // of 1 the radius is 2 and the top turns by 0.5: its middle goes from (0, 1) to about (0.24,
      // 0.96).
      const float turn = 2 * size.y / mLook.bend, angle = at.y / turn;
      at = {turn - (turn - at.x) * std::cos(angle), (turn - at.x) * std::sin(angle), at.z};
    }
    const float light = Lerp(0.84f, 1.06f, up);
    mPoints.push_back({Vec3(mPlace * Vec4(at, 1)), mColour * Colour{light, light, light, 1}});
    return int(mPoints.size()) - 1;
  }
  Vec3 At(int point) const { return mPoints[size_t(point)].at; }

  // `outside`: about where it is seen from. It joins the face before it when both lie in one plane.
  void Triangle(std::array<int, 3> points, Vec3 outside) {
    const Vec3 across = glm::cross(At(points[1]) - At(points[0]), At(points[2]) - At(points[0]));
    const float size = glm::length(across);
    if (size < 1e-6f) return;
    const Vec3 normal = across * ((glm::dot(across, outside) < 0 ? -1 : 1) / size);
    // `mOfFace` is empty in a new carver, which keeps a piece from joining a face of the piece
    // before it. Corners are shared within one face only, so that the sides stay flat.
    if (mOfFace.empty() || glm::distance(normal, mInto.faces.back().normal) > 1e-3f) {
      mInto.faces.push_back({normal, int(mInto.corners.size())});
      mOfFace.clear();
    }
    for (const int point : points) {
      const auto place = std::ranges::find(mOfFace, point) - mOfFace.begin();
      if (place == std::ssize(mOfFace)) {
        mOfFace.push_back(point);
        mInto.corners.push_back(mPoints[size_t(point)]);
      }
      // The last face's corners are the last in the list: with 10 corners, 4 of them its own, its
      // place 2 is corner 8.
      mInto.triangles.push_back(int(std::ssize(mInto.corners) - std::ssize(mOfFace) + place));
    }
    mInto.faces.back().end = int(mInto.corners.size());
  }
  void Triangle(int a, int b, int c) { Triangle({a, b, c}, At(a) + At(b) + At(c) - 3.0f * Vec3(mPlace[3])); }
  void Quad(int a, int b, int c, int d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }

  // The upper edges and the upright ones, where the light catches.
  void Bevels() {
    const auto edge = [&](Vec3 from, Vec3 to, Vec3 one, Vec3 other) {
      Quad(Add(from, one), Add(to, one), Add(to, other), Add(from, other));
    };
    // A strip takes the same core edge twice, with the normals of the two faces it joins. At an
    // upper corner three strips leave a gap, which the triangle closes.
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
  Carving& mInto;
  std::vector<Carving::Corner> mPoints;
  std::vector<int> mOfFace;  // the points that the last face's corners are
};

}  // namespace

// A parent's place is looked up while the list still grows, so a bone has to stand behind its
// parent in the model.
static std::vector<Mat4> PlacesOfPieces(const ModelData& model) {
  std::vector<Mat4> bones, places;
  for (const ModelData::Bone& bone : model.bones)
    bones.push_back((bone.parent < 0 ? Mat4(1) : bones[size_t(bone.parent)]) * bone.fixed *
                    Placed(bone.rest.at, bone.rest.turn, bone.rest.scale));
  for (const ModelData::Piece& piece : model.pieces)
    places.push_back(piece.bone < 0 ? piece.place : bones[size_t(piece.bone)] * piece.place);
  return places;
}

// The scales at which Round would decide otherwise. Half widths of 0.1 and 0.2 give 0.07 / 0.1 =
// 0.7, where a blade becomes a solid, then 0.75, 1.5, 4 and 5 for sides and rings.
static std::vector<float> LimitsOfShapes(const ModelData& model, const std::vector<Mat4>& places) {
  std::vector<float> limits;
  for (size_t i = 0; i < places.size(); ++i) {
    if (model.pieces[i].solid == Solid::Box) continue;
    const Vec3 size = model.pieces[i].look.halfSize * glm::length(Vec3(places[i][0]));
    limits.push_back(Leaf / std::min(size.x, size.z));
    for (const float thick : {Twig, Branch, Bush, Crown}) limits.push_back(thick / std::max(size.x, size.z));
  }
  std::ranges::sort(limits);
  return limits;
}

const Carving& Carvings::Of(const ModelData& model, float scale) {
  // The address is the key: a model has to stay in place and unchanged while its carvings are in
  // use.
  Known& known = mKnown[&model];
  if (known.carvings.empty()) {
    known.places = PlacesOfPieces(model);
    known.limits = LimitsOfShapes(model, known.places);
  }
  // A scale that equals a limit counts it, as the `<` in Round does. With the limits 0.7, 0.75 and
  // 1.5, a scale of 1 gets the key 2. Entries of a map do not move when others are added, which
  // keeps the returned references valid.
  const auto [found, isNew] =
      known.carvings.try_emplace(int(std::ranges::upper_bound(known.limits, scale) - known.limits.begin()));
  Carving& carving = found->second;
  if (!isNew) return carving;
  for (size_t i = 0; i < model.pieces.size(); ++i) {
    const ModelData::Piece& piece = model.pieces[i];
    Carver carver(piece.look, known.places[i], model.ColourOf(piece.colour, "player"), carving);
    piece.solid == Solid::Box ? carver.Box() : carver.Round(piece.solid == Solid::Tube, scale);
  }
  for (const Carving::Corner& corner : carving.corners)
    carving.reach = std::max(carving.reach, glm::length(Vec2(corner.at.x, corner.at.z)));
  return carving;
}

}  // namespace engine
