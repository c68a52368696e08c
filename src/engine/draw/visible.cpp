#include "engine/draw/visible.h"

#include "engine/draw/renderer.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Visible, Component, (sortingOrder))

// Never destroyed: what is seen may outlive it at the program's end.
static std::vector<Visible*>& List() {
  static auto& list = *new std::vector<Visible*>;
  return list;
}

std::span<Visible* const> Visible::All() { return List(); }

void Visible::Shown() {
  mIndex = List().size();
  List().push_back(this);
}

void Visible::Hidden() {
  // The last one takes its place: views sort what they draw anyway.
  List()[mIndex] = List().back();
  List()[mIndex]->mIndex = mIndex;
  List().pop_back();
}

bool SceneView::Sees(Vec3 middle, float radius) const {
  const Vec3 seen = glm::conjugate(camera.GetObject().WorldRotation()) * (middle - eye);
  if (!camera.perspective) return std::abs(seen.x) < halfView.x + radius && std::abs(seen.y) < halfView.y + radius;
  // A little more than exact, since the sides of the view lean outwards.
  const Vec2 limit = halfView * (seen.z + radius) + radius * 1.2f;
  return seen.z > -radius && std::abs(seen.x) < limit.x && std::abs(seen.y) < limit.y;
}

float SceneView::PixelsAt(Vec3 point) const {
  return camera.perspective ? pixelsPerUnit / std::max(Distance(point), camera.nearPlane) : pixelsPerUnit;
}

std::pair<Canvas&, int64_t> SceneView::PlaceOf(const Visible& visible, Vec3 point) const {
  const int order = visible.sortingOrder;
  if (camera.drawsInterface)
    return {above, Renderer::interfaceOrder ? Renderer::interfaceOrder(visible.GetObject()) + order : order};
  const float near = std::clamp(Distance(point), -1e6f, 1e6f);
  return {order > 0 ? above : flat, (int64_t(order) << 32) - int64_t(near * 1000)};
}

}  // namespace engine
