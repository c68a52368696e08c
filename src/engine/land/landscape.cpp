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

// A soft dark spot on the ground, longer away from the sun.
static void AddShadow(Surface& shadows, Vec3 foot, float radius, Vec3 sun) {
  const Vec2 away = -glm::normalize(Vec2(sun.x, sun.z));
  constexpr int around = 10;
  const Vec3 centre = foot + Vec3(away.x, 0.03f / std::max(radius, 0.1f), away.y) * (radius * 0.5f);
  const int middle = shadows.Add(centre, {0.1f, 0.14f, 0.25f, 0.5f});
  for (int i = 0; i < around; ++i) {
    const float angle = float(i) / around * glm::two_pi<float>();
    const Vec2 out = Vec2(std::cos(angle), std::sin(angle)) * radius;
    const Vec2 reach = out + away * std::max(0.0f, glm::dot(out, away)) * 0.7f;
    shadows.Add(centre + Vec3(reach.x, 0, reach.y), {0.1f, 0.14f, 0.25f, 0});
  }
  for (int i = 0; i < around; ++i)
    shadows.AddTriangle(middle, middle + 1 + i, middle + 1 + (i + 1) % around, {0, 1, 0});
}

// How far a model reaches from its middle, over the ground.
static float Reach(const ModelData& model) {
  Surface whole;
  Carve(model, Mat4(1), Colour(), whole);
  float reach = 0;
  for (const Vec3 vertex : whole.vertices) reach = std::max(reach, glm::length(Vec2(vertex.x, vertex.z)));
  return reach;
}

void Landscape::Created() {
  mLand = Land::Load(land);
  for (const auto& child : GetObject().Children()) {
    const Vec3 at = child->Position();
    child->SetPosition(at + Vec3(0, HeightAt(at), 0));
    const Model* model = child->Get<Model>();
    if (model && model->Data()) mTaken.emplace_back(at.x, at.z, Reach(*model->Data()) * child->Scale().x);
  }
  if (Window::IsOpen() || inLayers) Build();
}

void Landscape::Update() {
  if (Window::IsOpen()) Build();
}

void Landscape::Build() {
  if (std::exchange(mIsBuilt, true)) return;
  mSun = FromEuler({0, mLand->view, 0}) * glm::normalize(Light::Current().towardsSun);
  CutLand(*mLand, mSun, mGround);
  for (const Land::Prop& prop : mLand->props) PutRow(prop);
  for (const Land::Scatter& rule : mLand->scatter) Scatter(rule);
  if (!mLand->rivers.empty()) AddRipples();
  for (const auto& [name, faces] : std::exchange(mLayers, {}))
    faces.Build(Object::Make(name, &GetObject()), mSun, SquareOf(*mLand));
  std::exchange(mGround, {})
      .Build(inLayers ? Object::Make("Ground", &GetObject()) : GetObject(), mSun, SquareOf(*mLand));
  std::exchange(mShadows, {}).Build(GetObject(), mSun, 2 * SquareOf(*mLand));
}

// Strokes of light, in two shoals that drift against each other.
void Landscape::AddRipples() const {
  constexpr float gap = 3.6f;
  const Rect& area = mLand->ripples;
  const Vec3 along = FromEuler({0, mLand->view, 0}) * Vec3(1, 0, 0), across{-along.z, 0, along.x};
  const Colour colour = Lerp(mLand->water[1], mLand->shore, 0.35f);
  for (const int shoal : {0, 1}) {
    Object& object = Object::Make("ripples", &GetObject());
    Mesh& mesh = object.Add<Mesh>();
    mesh.material.shader = "Mesh/Painted";
    for (int z = int(area.bottom / gap); z < int(area.top / gap); ++z)
      for (int x = int(area.left / gap); x < int(area.right / gap); ++x) {
        const auto chance = [&](int number) { return Chance(x, z, 90 + shoal * 8 + number); };
        const Vec2 at = (Vec2(x, z) + Vec2(chance(0), chance(1))) * gap;
        if (chance(2) > 0.45f || mLand->FromWater(at) > -2.2f) continue;
        const Vec3 middle{at.x, SurfaceAt(*mLand, at) + 0.03f, at.y}, length = along * Lerp(0.5f, 1.7f, chance(3)),
                                                                      width = across * Lerp(0.07f, 0.16f, chance(4));
        const int first = int(mesh.vertices.size());
        for (const Vec3 corner : {-length, width, length, -width}) mesh.vertices.push_back(middle + corner);
        mesh.colours.insert(mesh.colours.end(), 4, colour);
        mesh.triangles.insert(mesh.triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
      }
    Sway& sway = object.Add<Sway>();
    sway.by = along * (shoal ? 1.1f : -0.8f);
    sway.seconds = Vec3(shoal ? 11.0f : 8.0f);
  }
}

void Landscape::Put(const ModelData& model, Vec2 at, float turn, float scale, float lift, Colour tint) {
  const Vec3 foot{at.x, SurfaceAt(*mLand, at) + lift, at.y};
  Carve(model, Placed(foot, FromEuler({0, turn, 0}), Vec3(scale)), tint, inLayers ? mLayers[model.name] : mGround);
  if (model.shadow > 0) AddShadow(mShadows, foot, model.shadow * scale, mSun);
}

void Landscape::PutRow(const Land::Prop& prop) {
  const auto model = ModelData::Load(prop.model);
  const float reach = Reach(*model) * prop.scale;
  const auto put = [&](Vec2 at, float turn) {
    Put(*model, at, turn + prop.turn, prop.scale, prop.lift, Colour());
    mTaken.emplace_back(at.x, at.y, reach);
  };
  if (prop.places.size() == 1) put(prop.places[0], 0);
  for (size_t i = 0; i + 1 < prop.places.size(); ++i) {
    const Vec2 from = prop.places[i], way = prop.places[i + 1] - from;
    const int count = std::max(1, int(std::ceil(glm::length(way) / prop.gap - 0.1f)));
    for (int n = 0; n < count; ++n)
      put(from + way * ((float(n) + 0.5f) / float(count)), glm::degrees(std::atan2(-way.y, way.x)));
  }
}

bool Landscape::Grows(const Land::Scatter& rule, Vec2 at) const {
  const auto layer = [&](Vec2 point) { return std::floor(mLand->LevelAt(point)); };
  const float here = layer(at), shore = mLand->FromWater(at);
  if (here < rule.layers.x || here > rule.layers.y || shore < rule.shore.x || shore > rule.shore.y) return false;
  if (mLand->FromRoad(at) < rule.road) return false;
  return std::ranges::all_of(std::array{Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)},
                             [&](Vec2 side) { return layer(at + side * rule.edge) == here; });
}

// One place in each square of a grid; the noise makes clumps and clearings.
void Landscape::Scatter(const Land::Scatter& rule) {
  std::vector<std::shared_ptr<const ModelData>> models;
  for (const std::string& name : rule.models) models.push_back(ModelData::Load(name));
  const Rect area = rule.area.value_or(mLand->area);
  const auto square = [&](float edge) { return int(std::floor(edge / rule.gap)); };
  for (int z = square(area.bottom); z < square(area.top); ++z)
    for (int x = square(area.left); x < square(area.right); ++x) {
      const auto chance = [&](int number) { return Chance(x, z, rule.seed * 16 + number); };
      const Vec2 at = (Vec2(x, z) + 0.5f + (Vec2(chance(0), chance(1)) - 0.5f) * 0.9f) * rule.gap;
      if (Noise(at / (rule.gap * 3), rule.seed) * 0.7f + chance(2) * 0.3f > rule.share || !Grows(rule, at)) continue;
      const ModelData& model = *models[size_t(chance(3) * float(models.size()))];
      const float size = Lerp(rule.scale.x, rule.scale.y, chance(4)), room = model.shadow * size * 0.4f;
      const auto covers = [&](Vec3 taken) { return glm::length(Vec2(taken) - at) < taken.z + room; };
      if (std::ranges::any_of(mTaken, covers)) continue;
      const float light = Lerp(0.92f, 1.08f, chance(5));
      Put(model, at, chance(6) * 360, size, 0, {light, light, Lerp(0.9f, 1.05f, chance(7)), 1});
    }
}

}  // namespace engine
