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
  // The last entry takes the place of this one: views sort what they draw anyway.
  List()[mIndex] = List().back();
  List()[mIndex]->mIndex = mIndex;
  List().pop_back();
}

bool SceneView::Sees(Vec3 middle, float radius) const {
  const Vec3 seen = glm::conjugate(camera.GetObject().WorldRotation()) * (middle - eye);
  if (!camera.perspective) return std::abs(seen.x) < halfView.x + radius && std::abs(seen.y) < halfView.y + radius;
  // The limit is a little wider than exact, since the sides of the view lean outwards.
  const Vec2 limit = halfView * (seen.z + radius) + radius * 1.2f;
  return seen.z > -radius && std::abs(seen.x) < limit.x && std::abs(seen.y) < limit.y;
}

float SceneView::PixelsAt(Vec3 point) const {
  return camera.perspective ? pixelsPerUnit / std::max(Distance(point), camera.nearPlane) : pixelsPerUnit;
}

bool SceneView::InDepth(const Visible& visible) const { return !camera.drawsInterface && visible.sortingOrder <= 0; }

InterfacePlace SceneView::PlaceOf(const Visible& visible) const {
  const Object& object = visible.GetObject();
  if (!camera.drawsInterface) {
    const float distance = std::clamp(Distance(object.WorldPosition()), -1e6f, 1e6f);
    return {.order = (int64_t(visible.sortingOrder) << 32) - int64_t(distance * 1000)};
  }
  InterfacePlace place = Renderer::interfacePlace ? Renderer::interfacePlace(object) : InterfacePlace();
  place.order += visible.sortingOrder;
  return place;
}

void SceneView::Add(const Visible& visible, const Drawing& drawing, const Mat4& world, Colour tint) {
  const InterfacePlace place = PlaceOf(visible);
  Canvas& canvas = InDepth(visible) ? flat : above;
  Mat4 shifted = world;
  shifted[3] += Vec4(place.shift, 0);
  if (place.clip) canvas.PushClip(Mat4(1), *place.clip);
  canvas.Add(drawing, shifted, {place.order, tint.WithAlpha(tint.a * place.alpha), place.grey ? 1.f : 0.f});
  if (place.clip) canvas.PopClip();
}

// Limits drawing to a rectangle of the world, in a view straight from the front.
static void Scissor(Rect clip, Vec2 eye, float pixelsPerUnit, Vec2 halfView) {
  const Vec2 corner = eye - halfView;
  const glm::ivec2 low = glm::round((Vec2(clip.left, clip.bottom) - corner) * pixelsPerUnit);
  const glm::ivec2 size = glm::round(glm::max(Vec2(clip.Width(), clip.Height()), Vec2(0)) * pixelsPerUnit);
  glEnable(GL_SCISSOR_TEST);
  glScissor(low.x, low.y, size.x, size.y);
}

void SceneView::Add(const Visible& visible, std::function<void(const InterfacePlace&)> draw) {
  const InterfacePlace place = PlaceOf(visible);
  if (place.alpha <= 0) return;
  const auto clipped = [this, place, draw = std::move(draw)] {
    if (place.clip) Scissor(*place.clip, eye, pixelsPerUnit, halfView);
    draw(place);
    glDisable(GL_SCISSOR_TEST);
  };
  (InDepth(visible) ? flat : above).Add(clipped, place.order);
}

}  // namespace engine
