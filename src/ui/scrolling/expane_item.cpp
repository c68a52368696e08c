#include "ui/scrolling/expane_item.h"

namespace ui {

COMPONENT(ui::UIExpaneItem, engine::Component, (), (Expand))

void UIExpaneItem::Expand() {
  const engine::Ref<engine::Widget> widget = Get<engine::Widget>();
  const float height = widget->Size().y;
  mIsExpand = !mIsExpand;
  // A row that is still collapsing keeps its target, or quick taps would make it ever higher.
  if (mIsExpand && !mTween.Playing()) mExpandedHeight = widget->anchor.bottom.value_or(0) + height + 20;
  mTween.Kill();
  mTween = CountTo(this, height, mIsExpand ? mExpandedHeight : float(miniWidth), 0.4f,
                   [widget](float now) { widget->SetHeight(now); });
}

}  // namespace ui
