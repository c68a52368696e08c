// Asks for more rows when the player drags a list up beyond a distance and lets go, or brings it to its end with the
// wheel or the bar. Its screen keeps it as a member.
#pragma once
#include <optional>

#include "engine/widgets/scroll_view.h"

namespace ui {

class DragToLoad : public engine::Referable {
 public:
  // Replaces the scroll view's handlers of both. Nothing loads before SetDistance().
  DragToLoad(engine::ScrollView& scroll, engine::Callback<> onLoad);

  // In interface units, from where the list stood when this object was made.
  void SetDistance(float distance) { mDistance = distance; }

 private:
  void OnDragFinished();

  engine::Ref<engine::ScrollView> mScroll;
  engine::Callback<> mOnLoad;
  float mInitialY;
  std::optional<float> mDistance;
};

}  // namespace ui
