// What cameras see in the world. Each kind of it puts itself into the view of every camera that draws its layer.
#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/figures.h"

namespace engine {

class Mesh;
class Visible;

// One camera's picture while it is put together.
struct SceneView {
  const Camera& camera;
  Vec3 eye, forward;
  Vec3 towardsSun;      // in the world
  Vec2 halfView;        // half the width and height that is seen at distance 1, or everywhere without perspective
  float pixelsPerUnit;  // the same way
  FigureBatch& figures;
  Canvas& flat;                      // hidden by what stands before it
  Canvas& above;                     // always seen
  std::vector<const Mesh*>& meshes;  // solid ones

  float Distance(Vec3 point) const { return glm::dot(point - eye, forward); }
  bool Sees(Vec3 middle, float radius) const;
  float PixelsAt(Vec3 point) const;  // in a world unit there

  // Where something flat belongs: the canvas, and the place in its order. The sorting order counts first, then what is
  // farther away. In the interface it stands among the widgets.
  std::pair<Canvas&, int64_t> PlaceOf(const Visible& visible, Vec3 point) const;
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
