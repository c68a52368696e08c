/*
 * Listens to two signals of a scroll view, the end of a drag and the arrival at the end, and
 * ignores both until a distance is set.
 */
#include "ui/scrolling/drag_to_load.h"

namespace ui {

DragToLoad::DragToLoad(engine::ScrollView& scroll, engine::Callback<> onLoad)
    : mScroll(&scroll), mOnLoad(std::move(onLoad)), mInitialY(scroll.Offset().y) {
  scroll.dragFinished.Set(this, &DragToLoad::OnDragFinished);
  scroll.reachedEnd.Set(this, [this] {
    if (mDistance) mOnLoad();
  });
}

void DragToLoad::OnDragFinished() {
  // From a start of 10 with a distance of 50, letting go at 61 loads and at 60 does not.
  if (mDistance && mScroll->Offset().y - mInitialY > *mDistance) mOnLoad();
}

}  // namespace ui
