/*
 * Keeps one operator for the gesture under way and swaps it as fingers come and go: rest, a pan
 * with one, a pinch with two, and back. A press or drag reaches the operator after the swap, a
 * release before it, so the gesture that ends still hears of its release.
 */
#include "ui/input/map_input_handler.h"

namespace ui {

using engine::Touch;
using engine::Vec2;

// The finger that came down first, apart from these; null when there is none.
static const Touch* FirstTouchBut(std::initializer_list<int> excluded) {
  for (const Touch& touch : engine::Input::Touches())
    if (std::ranges::find(excluded, touch.id) == excluded.end()) return &touch;
  return nullptr;
}

MapInputHandler::MapInputHandler(SpringBack springBack) : mSpringBack(springBack) { Rest(); }

void MapInputHandler::Rest(Vec2 speed) { _currentOperator = std::make_unique<EmptyOperator>(mSpringBack, speed); }

void MapInputHandler::Pan(int fingerId, Vec2 screenPos) {
  _currentOperator = std::make_unique<MapMoveOperator>(fingerId, screenPos);
}

void MapInputHandler::Pinch(int fingerId) {
  if (const Touch* other = FirstTouchBut({fingerId}))
    _currentOperator = std::make_unique<MapZoomAndMoveOperator>(fingerId, other->id);
}

void MapInputHandler::Forget() {
  // Only a pan or a pinch is dropped; a glide or a derived handler's own operator stays.
  if (CurrentAs<MapMoveOperator>() || CurrentAs<MapZoomAndMoveOperator>()) Rest();
}

void MapInputHandler::OnPressDown(int fingerId, Vec2, int touchCount) {
  // A release goes unheard while input is switched off, and its gesture must not go on with the next finger.
  if (touchCount == 1) Rest();
  if (const auto* pan = CurrentAs<MapMoveOperator>(); pan && touchCount == 2)
    _currentOperator = std::make_unique<MapZoomAndMoveOperator>(pan->operatorFingerId, fingerId);
  _currentOperator->OnPressDown(fingerId);
}

void MapInputHandler::OnDrag(int fingerId, Vec2 screenPos, Vec2 deltaPos, int touchCount) {
  // From rest, a gesture begins with the first drag, so a press alone moves nothing.
  if (CurrentAs<EmptyOperator>()) {
    if (touchCount == 1) Pan(fingerId, screenPos);
    if (touchCount == 2) Pinch(fingerId);
  }
  _currentOperator->OnDrag(fingerId, deltaPos);
}

void MapInputHandler::OnPressUp(int fingerId, Vec2, int touchCount) {
  _currentOperator->OnPressUp(fingerId);
  // `touchCount` still includes the lifted finger: above 2, at least two stay for a pinch; at 2,
  // the one left pans on from where it is.
  if (touchCount > 2) return ReplaceZoomFinger(fingerId);
  if (const Touch* other = FirstTouchBut({fingerId}); other && touchCount == 2) return Pan(other->id, other->position);
  auto* pan = CurrentAs<MapMoveOperator>();
  // Throw() is evaluated before Rest() replaces the operator that `pan` points to.
  Rest(pan ? pan->Throw() : Vec2(0));
}

void MapInputHandler::ReplaceZoomFinger(int lifted) {
  const auto* pinch = CurrentAs<MapZoomAndMoveOperator>();
  if (!pinch) return;
  const Touch* spare = FirstTouchBut({pinch->zoomFinger1, pinch->zoomFinger2, lifted});
  // In a pinch of fingers 1 and 2 with 3 to spare, lifting 1 leaves 3 and 2. The new operator
  // measures their distance afresh, so the zoom does not jump.
  const auto replaced = [&](int finger) { return finger == lifted && spare ? spare->id : finger; };
  _currentOperator =
      std::make_unique<MapZoomAndMoveOperator>(replaced(pinch->zoomFinger1), replaced(pinch->zoomFinger2));
}

}  // namespace ui
