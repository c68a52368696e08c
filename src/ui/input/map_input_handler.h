// Pans with one finger or the mouse, pinches with two, zooms with the wheel. The input handlers of the home base, the
// battle and its preparation derive from it and add what a tap does.
//
// A derived handler with gestures of its own overrides OnDragStart() to set `_currentOperator`, and OnDrag() to pass
// the drag straight to that operator. A release is first told to the operator, and then ends its gesture.
#pragma once
#include "ui/input/map_operators.h"

namespace ui {

class MapInputHandler : public IInputOperatorHandler {
 public:
  explicit MapInputHandler(SpringBack springBack = SpringBack::Always);

  void OnPressDown(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnDrag(int fingerId, engine::Vec2 screenPos, engine::Vec2 deltaPos, int touchCount) override;
  void OnPressUp(int fingerId, engine::Vec2 screenPos, int touchCount) override;
  void OnScroll(float delta) override { ScrollZoom(delta); }
  void Update() override { _currentOperator->Update(); }
  void Forget() override;

 protected:
  // Each makes its gesture the current one.
  void Rest(engine::Vec2 speed = {0, 0});  // map units a second
  void Pan(int fingerId, engine::Vec2 screenPos);
  void Pinch(int fingerId);  // with the first other finger

  // The current operator if it is a T, else null.
  template <class T>
  T* CurrentAs() const {
    return dynamic_cast<T*>(_currentOperator.get());
  }

 private:
  void ReplaceZoomFinger(int lifted);

  SpringBack mSpringBack;
};

}  // namespace ui
