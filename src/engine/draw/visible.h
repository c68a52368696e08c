// The components that cameras see in the world. Each draws itself into the view of every camera that draws its layer.
#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/figures.h"

namespace engine {

class Mesh;
class Visible;

// What the widgets above an object do to the figures, particles and world sprites on it.
struct InterfacePlace {
  int64_t order = 0;
  float alpha = 1;
  bool grey = false;
  Vec3 shift{0};             // in the world
  std::optional<Rect> clip;  // in the world
};

// One camera's picture while it is put together.
struct SceneView {
  const Camera& camera;
  Vec3 eye, forward;
  Vec3 towardsSun;      // in the world
  Vec2 halfView;        // half the width and height that is seen at distance 1, or everywhere without perspective
  float pixelsPerUnit;  // pixels of a world unit, at the same distance
  FigureBatch& figures;
  Canvas& flat;                      // flat drawings, which objects in front hide
  Canvas& above;                     // flat drawings over everything
  std::vector<const Mesh*>& meshes;  // solid ones

  float Distance(Vec3 point) const { return glm::dot(point - eye, forward); }
  bool Sees(Vec3 middle, float radius) const;
  float PixelsAt(Vec3 point) const;  // in a world unit there

  // Adds a flat drawing. Drawings are ordered by their sorting order, equal ones from far to near. In the interface a
  // drawing stands among the widgets, and fades, shifts and is clipped with those above it.
  void Add(const Visible& visible, const Drawing& drawing, const Mat4& world, Colour tint);
  // The same for a component that makes its own GL calls. `draw` has to apply alpha, grey and shift.
  void Add(const Visible& visible, std::function<void(const InterfacePlace&)> draw);
  // Whether objects that stand in front hide it.
  bool InDepth(const Visible& visible) const;

 private:
  InterfacePlace PlaceOf(const Visible& visible) const;
};

class Visible : public Component {
 public:
  // Higher is drawn later. What has an order above 0 is seen through everything that stands before it.
  int sortingOrder = 0;

  virtual void Draw(SceneView& view) = 0;

  void Shown() final;
  void Hidden() final;
  static std::span<Visible* const> All();  // that are active and enabled

 private:
  size_t mIndex = 0;
};

}  // namespace engine
