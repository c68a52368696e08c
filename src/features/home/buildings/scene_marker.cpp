/*
 * Projects points of the home scene onto the HUD in each frame, and fades the widgets there as
 * they come near panels or remarks. SceneMarkers::LateUpdate() first collects the places of both
 * in its own space; then each marker moves, scales and has GiveWay() compare its parts with these
 * lists. If the parent ran after its markers, they would fade by the places of the frame before.
 * IsFree() and WayOverRemarks() read the same lists.
 */
#include "features/home/buildings/scene_marker.h"

#include "engine/draw/camera.h"
#include "engine/scene/type.h"
#include "engine/widgets/interface.h"
#include "features/home/camera/home_camera_handler.h"
#include "ui/ui_helper.h"

namespace features {

COMPONENT(features::SceneMarker, engine::Component)
COMPONENT(features::SceneMarkers, engine::Component)

float SceneMarker::ScaleAt(float distance, float usualDistance) {
  // With a usual distance of 82, a camera at 41 gives 2, cut to 1.5, and one at 164 gives 0.5,
  // raised to 0.8.
  return std::clamp(usualDistance / distance, 0.8f, 1.5f);
}

engine::Vec2 SceneMarker::PlaceAfter(engine::Vec3 way) const {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || !target) return engine::Vec2(GetObject().Position());
  const engine::Vec3 place =
      ui::UIHelper::ConvertWorldPositionToUICameraWorldPosition(*camera, target->WorldPosition() + offset + way);
  // The projected point is in world space, while a widget's position counts from its parent; the
  // inverse of the parent's matrix converts it.
  return engine::Vec2(glm::inverse(GetObject().Parent()->World()) * engine::Vec4(place, 1));
}

void SceneMarker::LateUpdate() {
  const HomeCameraHandler* handler = HomeCameraHandler::Find();
  if (!engine::Camera::Main() || !handler || !target) return;
  engine::Object& widget = GetObject();
  // Position and scale come before GiveWay(), which measures the widget where it now stands.
  widget.SetPosition({PlaceAfter(engine::Vec3(0)), 0});
  if (zooms) widget.SetScale({engine::Vec2(ScaleAt(handler->Distance(), handler->endCutDistance)), 1});
  if (const auto* all = widget.Parent()->Get<SceneMarkers>()) all->GiveWay(*this);
}

// The distance between two rectangles, along the axis on which they are further apart; below 0 they overlap.
static float Gap(const engine::Rect& a, const engine::Rect& b) {
  // Rectangles 3 apart sideways and 4 apart in height give 4, not the diagonal 5. If they are 3
  // apart sideways but share the same height, the result is 3.
  const float across = std::max(a.left - b.right, b.left - a.right),
              upright = std::max(a.bottom - b.top, b.bottom - a.top);
  return std::max(across, upright);
}

void SceneMarkers::LateUpdate() {
  mPanels.clear();
  for (const auto& panel : panels)
    if (panel->Active()) mPanels.push_back({BoundsBelow(*panel, &GetObject()), 1});
  mRemarks.clear();
  // Speakers that are gone leave null references, which the loop below would follow.
  std::erase_if(remarks, [](const auto& remark) { return !remark; });
  for (const auto& remark : remarks)
    if (remark->Running()) mRemarks.push_back({BoundsBelow(remark->GetObject(), &GetObject()), remark->SeenAlpha()});
}

bool SceneMarkers::IsFree(const engine::Rect& place) const {
  // The overlap keeps the full size only if the place lies wholly inside the safe area. Merely
  // touching a panel already counts as not free.
  const engine::Rect shown = Overlap(place, engine::Interface::Root()->SafeArea());
  return shown.Width() == place.Width() && shown.Height() == place.Height() &&
         std::ranges::all_of(mPanels, [&](const Taken& panel) { return Gap(panel.place, place) > 0; }) &&
         (!campaignSign || Gap(BoundsBelow(*campaignSign, &GetObject()), place) > 0);
}

float SceneMarkers::WayOverRemarks(const engine::Rect& place) const {
  float way = 0;
  // A remark with its top at 50 and a place with its bottom at 30 give a way of 20. Edges that
  // only touch need none.
  for (const Taken& remark : mRemarks)
    if (Gap(place, remark.place) < 0) way = std::max(way, remark.place.top - place.bottom);
  return way;
}

std::vector<engine::Rect> SceneMarkers::SeenPlaces(engine::Object& below) const {
  std::vector<engine::Rect> places;
  if (!below.Active()) return places;
  for (engine::Widget* part : below.AllBelow<engine::Widget>())
    if (part->SeenAlpha() > 0 && part->Shape()) places.push_back(BoundsBelow(part->GetObject(), &GetObject()));
  return places;
}

void SceneMarkers::GiveWay(SceneMarker& marker) const {
  // Interface units. Speakers walk slowly, and a sign must not stay half faded beside one.
  constexpr float WayToPanels = 12, WayToRemarks = 3;
  auto* widget = marker.Get<engine::Widget>();
  if (!widget) widget = &marker.GetObject().Add<engine::Widget>();
  widget->alpha = 1;  // or nothing of it would be seen below
  const std::vector<engine::Rect> places = SeenPlaces(marker.GetObject());
  float alpha = 1;
  // The nearest obstacle decides, as the least value is kept. At a gap of 3 from a panel with a
  // way of 12, alpha is 1 - (1 - 0.25) = 0.25; from 12 on it stays 1. An obstacle that is itself
  // half faded takes away at most half.
  const auto yield = [&](const std::vector<Taken>& taken, float way) {
    for (const Taken& one : taken)
      for (const engine::Rect& place : places)
        alpha = std::min(alpha, 1 - one.alpha * (1 - std::clamp(Gap(place, one.place) / way, 0.0f, 1.0f)));
  };
  yield(mPanels, WayToPanels);
  if (marker.isSign) yield(mRemarks, WayToRemarks);
  widget->alpha = alpha;
}

}  // namespace features
