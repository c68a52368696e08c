// A row of a list that expands and collapses. A Table around it moves the other rows along.
#pragma once
#include "engine/widgets/widget.h"

namespace ui {

class UIExpaneItem : public engine::Component {
 public:
  int FIELD(miniWidth, 0);  // the collapsed height, in interface units

  // Toggles. The row grows by the distance of its widget's bottom anchor, plus 20 units.
  void Expand();

 private:
  bool mIsExpand = false;
  float mExpandedHeight = 0;
  engine::Tween mTween;
};

}  // namespace ui
