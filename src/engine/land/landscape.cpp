/*
 * Turns a loaded land into meshes once and keeps the component's children on the ground. Created()
 * loads the land, lifts the children by the height under them and notes the places they take;
 * Build() hands those places to a LandBuilder, then adds ripples if there are rivers. The builder
 * collects ground, props, scattered models and shadows in surfaces, which make their meshes only
 * in Finish(). Props come before scattering, because scattering reads the list of taken places
 * that both children and props fill.
 */
#include "engine/land/landscape.h"

#include "engine/device/window.h"
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "engine/draw/model.h"
#include "engine/land/carving.h"
#include "engine/land/land_mesh.h"
#include "engine/land/motion.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Landscape, Component, (land))

float Landscape::HeightAt(Vec3 point) const { return SurfaceAt(*mLand, {point.x, point.z}); }

// The side of a square of ground that is drawn at once. A wide land is seen from afar, where small ones would only add
// draw calls.
static float SquareOf(const Land& land) { return std::max(36.0f, land.area.Width() / 3); }

namespace {

// Puts the ground, the props and what grows onto the meshes of a landscape.
class LandBuilder {
 public:
  // The members rely on their order: both surfaces need mSun, and mShadowFaces keeps a reference
  // to mShadows. The sun is turned by the view of the land, so that shadows and painted light
  // agree with it.
  LandBuilder(const Land& land, Object& object)
      : mLand(land),
        mObject(object),
        mSun(FromEuler({0, land.view, 0}) * glm::normalize(Light::Current().towardsSun)),
        mGround(Landscape::inLayers ? Object::Make("Ground", &object) : object, mSun, SquareOf(land)),
        mShadows(object, mSun, 2 * SquareOf(land)),
        mShadowFaces(mShadows) {
    // A shadow is longer away from the sun.
    const Vec2 away = -glm::normalize(Vec2(mSun.x, mSun.z));
    // Only the half of the rim that points away from the sun is stretched: straight away from it
    // the radius grows to 1.7, at right angles and towards the sun it stays 1.
    for (size_t i = 0; i < ShadowSides; ++i) {
      const float angle = float(i) / ShadowSides * glm::two_pi<float>();
      const Vec2 out{std::cos(angle), std::sin(angle)};
      mShadowRim[i] = out + away * std::max(0.0f, glm::dot(out, away)) * 0.7f;
    }
  }

  // Fills everything first and finishes last, since a finished surface has already made its
  // meshes. Rows must be put before anything is scattered, or plants would grow inside the props.
  void Build(std::vector<Vec3> taken) {
    mTaken = std::move(taken);
    CutLand(mLand, mSun, mGround);
    for (const Land::Prop& prop : mLand.props) PutRow(prop);
    for (const Land::Scatter& rule : mLand.scatter) Scatter(rule);
    for (auto& [name, layer] : mLayers) layer.Finish();
    mGround.Finish();
    mShadows.Add(std::move(mShadowFaces));
    mShadows.Finish();
  }

 private:
  static constexpr size_t ShadowSides = 10;

  void AddShadow(Vec3 foot, float radius);
  Surface& SurfaceFor(const ModelData& model);
  void Put(const ModelData& model, Vec2 at, float turn, float scale, float lift, Colour tint);
  void PutRow(const Land::Prop& prop);
  void Scatter(const Land::Scatter& rule);
  bool Grows(const Land::Scatter& rule, Vec2 at) const;

  const Land& mLand;
  Object& mObject;
  const Vec3 mSun;
  // The surfaces hold pointers to these carvings until Finish(), so they have to live as long as
  // the builder.
  Carvings mCarvings;
  Surface mGround, mShadows;
  Surface::Faces mShadowFaces;
  std::map<std::string, Surface> mLayers;
  std::array<Vec2, ShadowSides> mShadowRim;  // the rim of a shadow with the radius 1
  std::vector<Vec3> mTaken;
};

}  // namespace

// A child's own y is kept as an offset: one at y 2 ends 2 above the ground. A place in mTaken is
// x, z and a radius, the model's reach times the child's scale along x; children without a loaded
// model take no room.
void Landscape::Created() {
  mLand = Land::Load(land);
  Carvings carvings;
  for (const auto& child : GetObject().Children()) {
    const Vec3 at = child->Position();
    child->SetPosition(at + Vec3(0, HeightAt(at), 0));
    const Model* model = child->Get<Model>();
    if (model && model->Data())
      mTaken.emplace_back(at.x, at.z, carvings.Of(*model->Data(), 1).reach * child->Scale().x);
  }
  if (Window::IsOpen() || inLayers) Build();
}

// The window may open after Created(), so this asks again each time; Build() returns at once when
// the meshes exist.
void Landscape::Update() {
  if (Window::IsOpen()) Build();
}

void Landscape::Build() {
  // The flag is set before the work begins. A second run would double the meshes, and without the
  // taken places, which are moved out below.
  if (std::exchange(mIsBuilt, true)) return;
  LandBuilder(*mLand, GetObject()).Build(std::move(mTaken));
  if (!mLand->rivers.empty()) AddRipples();
}

// Adds strokes of light on the water, in two groups that drift against each other.
void Landscape::AddRipples() const {
  constexpr float gap = 3.6f;
  const Rect& area = mLand->ripples;
  // `across` is `along` turned by a quarter about the vertical, so both lie flat and follow the
  // view of the land.
  const Vec3 along = FromEuler({0, mLand->view, 0}) * Vec3(1, 0, 0), across{-along.z, 0, along.x};
  const Colour colour = Lerp(mLand->water[1], mLand->shore, 0.35f);
  for (const int shoal : {0, 1}) {
    Object& object = Object::Make("ripples", &GetObject());
    Mesh& mesh = object.Add<Mesh>();
    mesh.material.shader = "Mesh/Painted";
    for (int z = int(area.bottom / gap); z < int(area.top / gap); ++z)
      for (int x = int(area.left / gap); x < int(area.right / gap); ++x) {
        // The two groups draw from separate numbers, 90 to 94 and 98 to 102, so their strokes do
        // not coincide.
        const auto chance = [&](int number) { return Chance(x, z, 90 + shoal * 8 + number); };
        const Vec2 at = (Vec2(x, z) + Vec2(chance(0), chance(1))) * gap;
        // About 45 per cent of the squares may have a stroke, and only where FromWater() gives
        // -2.2 or less, which keeps strokes and their drift off the banks.
        if (chance(2) > 0.45f || mLand->FromWater(at, 0) > -2.2f) continue;
        const Vec3 middle{at.x, SurfaceAt(*mLand, at) + 0.03f, at.y}, length = along * Lerp(0.5f, 1.7f, chance(3)),
                                                                      width = across * Lerp(0.07f, 0.16f, chance(4));
        const int first = int(mesh.vertices.size());
        // The four corners make a narrow diamond, pointed at both ends, that the two triangles
        // below share.
        for (const Vec3 corner : {-length, width, length, -width}) mesh.vertices.push_back(middle + corner);
        mesh.colours.insert(mesh.colours.end(), 4, colour);
        mesh.triangles.insert(mesh.triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
      }
    // One group starts out along the view's x axis, the other against it, and their periods of 11
    // and 8 seconds differ, so the pattern takes long to repeat.
    Sway& sway = object.Add<Sway>();
    sway.by = along * (shoal ? 1.1f : -0.8f);
    sway.seconds = Vec3(shoal ? 11.0f : 8.0f);
  }
}

// A soft dark spot on the ground.
void LandBuilder::AddShadow(Vec3 foot, float radius) {
  constexpr Colour Dark{0.1f, 0.14f, 0.25f, 0.5f};
  const Vec2 away = -glm::normalize(Vec2(mSun.x, mSun.z));
  // The spot moves half its radius away from the sun. Its height is divided by the radius first
  // because the bracket is multiplied by it again: a radius of 2 gives 0.03 / 2 * 1 = 0.015 above
  // the foot, the same as any radius from 0.1 up.
  const Vec3 centre = foot + Vec3(away.x, 0.03f / std::max(radius, 0.1f), away.y) * (radius * 0.5f);
  // The centre, ten corners of the rim, and the first of them again to close the ring. Alpha falls
  // from 0.5 in the centre to 0 at the rim, which makes the soft edge.
  std::array<Surface::Corner, ShadowSides + 2> fan{{{centre, Dark}}};
  for (size_t i = 0; i <= ShadowSides; ++i) {
    const Vec2 out = mShadowRim[i % ShadowSides] * radius;
    fan[i + 1] = {centre + Vec3(out.x, 0, out.y), Dark.WithAlpha(0)};
  }
  mShadowFaces.AddFan(fan, {0, 1, 0});
}

// In layers, each model name gets a surface of its own at first use. Surfaces cannot be copied, so
// the map builds them in place, and references to them stay valid while it grows.
Surface& LandBuilder::SurfaceFor(const ModelData& model) {
  if (!Landscape::inLayers) return mGround;
  if (!mLayers.contains(model.name))
    mLayers.try_emplace(model.name, Object::Make(model.name, &mObject), mSun, SquareOf(mLand));
  return mLayers.at(model.name);
}

void LandBuilder::Put(const ModelData& model, Vec2 at, float turn, float scale, float lift, Colour tint) {
  const Vec3 foot{at.x, SurfaceAt(mLand, at) + lift, at.y};
  SurfaceFor(model).Add({&mCarvings.Of(model, scale), foot, turn, scale, tint});
  if (model.shadow > 0) AddShadow(foot, model.shadow * scale);
}

// A single place gets one model. Otherwise each stretch between two places is divided evenly, with
// a model in the middle of each piece and its x axis along the stretch. Rows do not look at
// mTaken, they only add to it.
void LandBuilder::PutRow(const Land::Prop& prop) {
  const auto model = ModelData::Load(prop.model);
  const float reach = mCarvings.Of(*model, 1).reach * prop.scale;
  const auto put = [&](Vec2 at, float turn) {
    Put(*model, at, turn + prop.turn, prop.scale, prop.lift, Colour());
    mTaken.emplace_back(at.x, at.y, reach);
  };
  if (prop.places.size() == 1) put(prop.places[0], 0);
  for (size_t i = 0; i + 1 < prop.places.size(); ++i) {
    const Vec2 from = prop.places[i], way = prop.places[i + 1] - from;
    // The 0.1 lets a stretch be slightly too long before it gets another model: with a gap of 3, a
    // length of 9.2 gives 3 models, a length of 10 gives 4. Even the shortest stretch gets one.
    const int count = std::max(1, int(std::ceil(glm::length(way) / prop.gap - 0.1f)));
    for (int n = 0; n < count; ++n)
      put(from + way * ((float(n) + 0.5f) / float(count)), glm::degrees(std::atan2(-way.y, way.x)));
  }
}

bool LandBuilder::Grows(const Land::Scatter& rule, Vec2 at) const {
  const float shore = mLand.FromWater(at, std::min(rule.shore.y + 1, Land::Far));
  if (shore < rule.shore.x || shore > rule.shore.y || mLand.FromRoad(at, rule.road) < rule.road) return false;
  // Whole layers are compared, not heights. The four points at the distance `edge` must lie in the
  // same layer as the middle, so nothing grows across a step between layers.
  const auto layer = [&](Vec2 point) { return float(Floor(mLand.LevelAt(point))); };
  const float here = layer(at);
  if (here < rule.layers.x || here > rule.layers.y) return false;
  return std::ranges::all_of(std::array{Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)},
                             [&](Vec2 side) { return layer(at + side * rule.edge) == here; });
}

// Tries one place in each square of a grid; the noise makes clumps and clearings.
void LandBuilder::Scatter(const Land::Scatter& rule) {
  std::vector<std::shared_ptr<const ModelData>> models;
  for (const std::string& name : rule.models) models.push_back(ModelData::Load(name));
  const Rect area = rule.area.value_or(mLand.area);
  const auto square = [&](float edge) { return int(std::floor(edge / rule.gap)); };
  for (int z = square(area.bottom); z < square(area.top); ++z)
    for (int x = square(area.left); x < square(area.right); ++x) {
      // Each rule has 16 numbers for each seed and uses 0 to 7 of them. Another use needs a free
      // number, or it would be tied to an existing one.
      const auto chance = [&](int number) { return Chance(x, z, rule.seed * 16 + number); };
      // The place stays between 0.05 and 0.95 of its square, so neighbours are never closer than a
      // tenth of the gap.
      const Vec2 at = (Vec2(x, z) + 0.5f + (Vec2(chance(0), chance(1)) - 0.5f) * 0.9f) * rule.gap;
      // Noise of 0.5 and a chance of 0.4 give 0.35 + 0.12 = 0.47, which grows at a share of 0.5.
      // The costlier questions about water, road and layers come only after that.
      if (Noise(at / (rule.gap * 3), rule.seed) * 0.7f + chance(2) * 0.3f > rule.share || !Grows(rule, at)) continue;
      const ModelData& model = *models[size_t(chance(3) * float(models.size()))];
      const float size = Lerp(rule.scale.x, rule.scale.y, chance(4)), room = model.shadow * size * 0.4f;
      // The first two numbers of a taken place are its position, the third its radius. Scattered
      // models are not added to the list, so they may stand close to each other.
      const auto covers = [&](Vec3 taken) { return glm::length(Vec2(taken) - at) < taken.z + room; };
      if (std::ranges::any_of(mTaken, covers)) continue;
      const float light = Lerp(0.92f, 1.08f, chance(5));
      Put(model, at, chance(6) * 360, size, 0, {light, light, Lerp(0.9f, 1.05f, chance(7)), 1});
    }
}

}  // namespace engine
